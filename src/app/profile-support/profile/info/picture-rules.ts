import { environment } from '../../../../environments/environment';
import { AppConstants } from '../../../core/constants/app-constants';
import { ServerPaths } from '../../../core/constants/server-paths';

const { profilePic, profileThumbUrl, patientImage, otherUserImage } = AppConstants;

/** The reply is "NAME_NUMBER". Errors and the answer to an ended session come as text too. */
export function uploadedName(reply: string): string | undefined {
  const [name] = reply.trim().split('_');
  return /^[a-z\d][a-z\d.-]*\.[a-z][a-z\d]+$/i.test(name) ? name : undefined;
}

/** The fields of the user's record for a picture's file name; an empty one is the default picture. */
export function pictureFields(avatar: string, isPatient: boolean) {
  const folder = environment.apiServer + ServerPaths.profilePicPath;
  const standard = `${profilePic}-${isPatient ? patientImage : otherUserImage}.png`;
  return {
    avatar,
    profileImageUrl: folder + (avatar || standard),
    profileImageThumbUrl: folder + (avatar ? `${profileThumbUrl}/${avatar}` : standard),
  };
}
