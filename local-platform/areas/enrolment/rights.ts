/*
 * Decides whom a user may add or invite, and to which sites. Requests name many user types, and
 * `kindOfType` folds them into the three kinds that privileges are kept for; `requireRight` then
 * checks the privilege for that kind. `kindOfPerson` gives the same three kinds for an existing
 * record, so that the two can be compared. Whatever is not allowed is thrown as a refusal, so
 * callers should check before they change the world.
 */
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import type { InviteTab } from '../../../src/app/user-enrolment/enrolment.records';
import { tabPrivileges } from '../../../src/app/core/constants/invite-tabs';
import { idsIn } from '../../server/incoming';
import { Refusal } from '../../server/route';
import { isInPatientGroup } from '../../world/patient-access';
import { type Person } from '../../world/people';
import { isOn } from '../../world/user-record';
import type { World } from '../../world/world';
import { requirePrivilege } from '../rights';

const kinds = new Map<unknown, InviteTab>([
  ['patient', 'patient'],
  [AppConstants.userCaregiver, 'patient'],
  [AppConstants.userAlternateContact, 'patient'],
  ['staff', 'staff'],
  ['partner', 'partner'],
  [AppConstants.delegateeUserType, 'partner'],
]);

/** Patients and contacts come with the partners' role id, so the user type alone decides. */
export function kindOfType(userType: unknown): InviteTab {
  // The match is exact, so "Patient" or a missing type is refused with 422 instead of falling back
  // to some kind.
  const kind = kinds.get(userType);
  if (!kind) throw new Refusal(422, 'There is no such kind of user.');
  return kind;
}

export function kindOfPerson(person: Person): InviteTab {
  // The patient group is tested first; whoever is in neither that nor the partner group counts as
  // staff.
  if (isInPatientGroup(person)) return 'patient';
  return person.group === AppConstants.partnerGroupId ? 'partner' : 'staff';
}

export function requireRight(user: Person, action: 'add' | 'invite', kind: InviteTab): void {
  requirePrivilege(user, tabPrivileges[action][kind], `You may not ${action} this kind of user.`);
}

export function requireAnyRight(user: Person, action: 'add' | 'invite'): void {
  if (!Object.values(tabPrivileges[action]).some((one) => user.privileges.includes(one))) {
    throw new Refusal(403, `You may not ${action} users.`);
  }
}

/** Users give out their own sites only; a person keeps the others that they are sent with. */
export function allowedSites(
  world: World,
  user: Person,
  sent: unknown,
  had: number[] = [],
): number[] {
  // A clinic without sites sends none, or its own id.
  if (!isOn(world, ConfigKeys.enableMultiSite)) return had.length > 0 ? had : [...user.siteIds];
  const ids = idsIn(sent);
  if (ids.length === 0) throw new Refusal(422, 'Name a site.');
  // One forbidden site refuses the whole list. If a user with sites 1 and 2 edits somebody who had
  // 2 and 3, then 1 and 3 pass, but 1 and 4 do not.
  if (!ids.every((id) => user.siteIds.includes(id) || had.includes(id))) {
    throw new Refusal(403, 'You may not add people to this site.');
  }
  return ids;
}
