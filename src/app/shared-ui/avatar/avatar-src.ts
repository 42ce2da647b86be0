/*
 * Picks the address of an avatar in a fixed order: the icon of the thread's category, then the
 * person's own picture, then a default for patients or clinicians.
 */
import { environment } from '../../../environments/environment';
import { ChatThreadType } from '../../core/constants/chat-enumerations';
import { DefaultAvatar, UserTypeId } from '../../core/constants/enumerations';
import { isPresent } from '../../core/helpers/blank';

export interface AvatarChoice {
  /** A URL, a file name in the avatar folder, or one of the words "clinician" and "patient". */
  avatar?: string | null;
  /** A `ChatThreadType`. */
  messageCategory?: string | null;
  /** A `UserTypeId`; it decides for people without a picture. */
  userType?: number | string | null;
  /**
   * Counts as true when left out, and then `avatar` is returned untouched.
   */
  hasFullAvatarUrl?: boolean;
  /**
   * Has an effect only with `hasFullAvatarUrl: false`: "a.png" then becomes "thumbs/a.png" in the
   * avatar folder.
   */
  thumbnail?: boolean;
}

const categoryIcons = new Map<unknown, string>([
  [ChatThreadType.BROADCAST, DefaultAvatar.BROADCAST],
  [ChatThreadType.MASKED, DefaultAvatar.MASKED],
  [ChatThreadType.PDG, DefaultAvatar.PDG],
  [ChatThreadType.MESSAGE_GROUP, DefaultAvatar.MESSAGE_GROUP],
]);

const patientTypes: readonly number[] = [UserTypeId.patient, UserTypeId.alternateContact];

export function getAvatarSrc(choice: AvatarChoice): string {
  const { avatar, messageCategory, userType, hasFullAvatarUrl = true, thumbnail } = choice;
  const icon = categoryIcons.get(messageCategory);
  // A category without an entry in the map falls through to the person's picture.
  if (icon) return icon;
  const folder = `${environment.apiBasePath}/avatars/`;
  if (isPresent(avatar) && avatar !== 'patient' && avatar !== 'clinician') {
    return hasFullAvatarUrl ? avatar : `${folder}${thumbnail ? 'thumbs/' : ''}${avatar}`;
  }
  // A word in `avatar` beats the user type. Otherwise "4" is turned into 4 before the lookup, and
  // a missing type becomes NaN, which matches nothing and gives the clinician.
  const isPatient = isPresent(avatar)
    ? avatar === 'patient'
    : patientTypes.includes(Number(userType));
  return folder + (isPatient ? DefaultAvatar.PATIENT : DefaultAvatar.CLINICIAN);
}
