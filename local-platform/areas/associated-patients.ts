/*
 * Answers the list of patients that something can be associated with. The shared user search finds
 * the people, a filter on the role name narrows them, and only the people of the asked page are
 * turned into rows. Paging has to come after that filter, or pages would come out short.
 */
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../src/app/core/constants/app-constants';
import type { AssociatedPatientRow } from '../../src/app/core/people/tagged-user-search';
import type { Area } from '../area';
import { emailOf } from '../world/mailbox';
import { phoneOf, type Person } from '../world/people';
import { displayName } from '../world/user-record';
import type { World } from '../world/world';
import { findUsers, pageOf, userRow } from './user-search';

export const associatedPatients: Area = {
  routes: [
    {
      method: 'GET',
      endpoint: ApiEndpoints.getAssociatedPatients,
      answer: ({ user, query }, { world }) =>
        pageOf(findPatients(world, user, query), query).map((one) => patientRow(world, one)),
    },
  ],
};

/** A form or a document can be about a patient without an account too, but never about a caregiver. */
export function findPatients(
  world: World,
  user: Person,
  { siteIds, searchKeyword }: Record<string, string | undefined>,
): Person[] {
  // The search takes its fields as text, as a query would send them, hence the id as a string.
  const roleId = String(AppConstants.patientGroupId);
  return findUsers(world, user, {
    roleId,
    needVirtualPatients: 'true',
    siteIds,
    searchKeyword,
  }).filter(({ roleName }) => roleName === AppConstants.roleName.patient);
}

/**
 * Builds on the common user row, whose fields come first so that the later ones can replace them.
 * Each alternate contact repeats the patient's name, date of birth and IdentityValue. Without a
 * date of birth, formattedDisplayName is the name alone, with no dash.
 */
function patientRow(world: World, patient: Person): AssociatedPatientRow {
  const row = userRow(world, patient);
  return {
    ...row,
    // This list has the flag as text.
    passwordStatus: String(row.passwordStatus),
    patientId: patient.id,
    // Documents are filled in from these.
    email: emailOf(patient),
    gender: patient.gender,
    ...phoneOf(patient),
    alternateContacts: row.alternateContacts?.map((contact) => ({
      ...contact,
      id: contact.userId,
      patientDisplayName: row.displayname,
      patientDob: row.dob,
      patientMrn: row.IdentityValue,
    })),
    patientAssociation: true,
    siteId: patient.siteIds[0],
    sitename: row.siteName ?? '',
    formattedDisplayName: [displayName(patient), patient.dateOfBirth].filter(Boolean).join(' - '),
  };
}
