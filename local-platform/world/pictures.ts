import { AppConstants } from '../../src/app/core/constants/app-constants';
import { DefaultAvatar } from '../../src/app/core/constants/enumerations';
import { ServerPaths } from '../../src/app/core/constants/server-paths';
import type { Person } from './people';
import type { World } from './world';

const isInPatientGroup = ({ group }: Person) => group === AppConstants.patientGroupId;

/** Of a person's own picture, or else of the default one of their kind. */
export function pictureUrls({ links }: World, person: Person) {
  const { avatar } = person;
  const standard = isInPatientGroup(person) ? DefaultAvatar.PATIENT : DefaultAvatar.CLINICIAN;
  const urlOf = (name: string) => links.to('api', ServerPaths.profilePicPath + name);
  return {
    profileImageUrl: urlOf(avatar ?? standard),
    profileImageThumbUrl: urlOf(avatar ? `${AppConstants.profileThumbUrl}/${avatar}` : standard),
  };
}

/** As chats name it: the URL of an own picture, or the word for a default one. */
export function avatarOf(world: World, person: Person): string {
  if (person.avatar) return pictureUrls(world, person).profileImageThumbUrl;
  return isInPatientGroup(person) ? 'patient' : 'clinician';
}
