import { AppConstants } from '../../src/app/core/constants/app-constants';
import { actsFor, isRetired, type Person } from './people';
import type { World } from './world';

/** Patients and those who look after them, as against staff and partners. */
export function isInPatientGroup(person: Person): boolean {
  return person.group === AppConstants.patientGroupId;
}

/** Staff and partners read the records of their sites; a patient their own, a caregiver their patients'. */
export function mayReadPatient(user: Person, patient: Person): boolean {
  if (!isInPatientGroup(patient)) return false;
  if (isRetired(user)) return false;
  return isInPatientGroup(user)
    ? user.id === patient.id || actsFor(user, patient)
    : patient.siteIds.some((id) => user.siteIds.includes(id));
}

/** Nobody for a patient who is not the user's to see, just as for one who does not exist. */
export function readablePatient(world: World, user: Person, id: unknown): Person | undefined {
  return world.people.find((one) => one.id === Number(id) && mayReadPatient(user, one));
}
