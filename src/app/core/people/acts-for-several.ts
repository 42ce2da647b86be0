import { AppConstants } from '../constants/app-constants';
import type { UserData } from '../state/user-data';

/**
 * Whoever acts for several patients has to read each time for whom. The session of a link doesn't
 * know how many they are.
 */
export function mayActForSeveral(user: UserData | undefined): boolean {
  const isInPatientGroup = Number(user?.group) === AppConstants.patientGroupId;
  if (!isInPatientGroup || user?.roleName === AppConstants.userPatient) return false;
  const lists = [user?.alternate_contact_patient, user?.associated_user];
  return lists.find((list) => list?.length)?.length !== 1;
}
