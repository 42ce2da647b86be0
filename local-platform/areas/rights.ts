import type { Privileges } from '../../src/app/core/constants/privileges';
import { Refusal } from '../server/route';
import { isInPatientGroup, readablePatient } from '../world/patient-access';
import { isPatient, type Person } from '../world/people';
import type { World } from '../world/world';

// The checks that several areas begin with. Each throws the refusal of the real servers.

/** Partners count as staff here. */
export function requireStaff(user: Person, message = 'Only staff can do this.'): void {
  if (isInPatientGroup(user)) throw new Refusal(403, message);
}

export function requirePrivilege(
  user: Person,
  privilege: Privileges,
  message = 'You are not allowed to do this.',
): void {
  if (!user.privileges.includes(privilege)) throw new Refusal(403, message);
}

/** One who is not the user's to see is refused like one who does not exist. */
export function requirePatient(world: World, user: Person, id: unknown): Person {
  const patient = readablePatient(world, user, id);
  if (!patient || !isPatient(patient)) throw new Refusal(404, 'There is no such patient.');
  return patient;
}
