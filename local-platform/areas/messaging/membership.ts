// Who belongs in a chat today. Nothing tells a chat that its patient has moved, that a colleague has a
// new role, that a contact was removed or a visit handed over. So this is worked out from the records
// each time, and nothing can be missed.
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { isInPatientGroup } from '../../world/patient-access';
import { isOutsider, type Person } from '../../world/people';
import { isOn } from '../../world/user-record';
import type { World } from '../../world/world';
import { latestHalf, type Visit } from '../visits/visits';
import type { Room } from './rooms';

type Belonging = Pick<Room, 'siteIds' | 'patientId' | 'admissionId' | 'visit'>;

/** Where the room belongs; without any site, every filter lets it pass. A patient's moves with her. */
export function sitesOf(
  world: World,
  { siteIds, patientId, admissionId, visit }: Belonging,
): number[] {
  if (!patientId) return siteIds;
  const admission =
    isOn(world, ConfigKeys.enableMultiAdmissions) &&
    world.admissions.find(({ id }) => id === admissionId);
  const own = admission ? [admission.siteId] : world.person(patientId).siteIds;
  return [...new Set([...own, ...(visit?.siteId ? [visit.siteId] : [])])];
}

export function isAtSites(sites: readonly number[], siteIds: readonly number[]): boolean {
  return !sites.length || sites.some((id) => siteIds.includes(id));
}

export function isStaff({ group }: Person): boolean {
  return group === AppConstants.staffGroupId;
}

/** Whoever writes to somebody who has left the clinic must see that nobody reads it. */
export function hasLeft(person: Person): boolean {
  return !isInPatientGroup(person) && person.account === 'disabled';
}

/** Whether somebody who is invited by name may come, and stay. Other patients may be guests. */
export function mayBeIn(world: World, room: Belonging, person: Person): boolean {
  const { patientId } = room;
  if (hasLeft(person)) return false;
  if (!patientId) return true;
  return isInPatientGroup(person)
    ? !isOutsider(person, { id: patientId })
    : isAtSites(sitesOf(world, room), person.siteIds);
}

/** Whether somebody has one of the room's roles, and at its sites. */
export function holdsRole(world: World, room: Room, person: Person): boolean {
  return (
    room.roleIds.includes(person.roleId) &&
    isStaff(person) &&
    person.account === 'active' &&
    isAtSites(sitesOf(world, room), person.siteIds)
  );
}

/** Whether it's their visit: in a series that was handed over, that of whoever has it by now. */
export function hasVisit(world: World, visit: Visit, userId: number): boolean {
  return latestHalf(world, visit).staffIds.includes(userId);
}

/**
 * Who reads what is written about a visit. While nobody has it, that is the colleague who planned it,
 * if the patient is still at a site of theirs.
 */
export function readersOf(world: World, asked: Visit): number[] {
  const visit = latestHalf(world, asked);
  const staff = visit.staffIds.filter((id) => !hasLeft(world.person(id)));
  if (staff.length) return staff;
  const planner = world.person(visit.createdBy);
  const about = { siteIds: [], patientId: visit.patientId, visit };
  return !isInPatientGroup(planner) && mayBeIn(world, about, planner) ? [planner.id] : [];
}

/** Who is in the room without having been invited by name: a test that looks only once whose visit it is. */
export function comesByItself(world: World, room: Room): (person: Person) => boolean {
  const { visit, patientId } = room;
  const readers = visit && visit.patientId === patientId ? readersOf(world, visit) : [];
  return (person) => readers.includes(person.id) || holdsRole(world, room, person);
}
