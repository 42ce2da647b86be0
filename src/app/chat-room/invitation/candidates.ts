/*
 * Brings roles, users and contacts into one common shape for choosing, and turns the chosen ones
 * into the fields of an invitation. The label is for display only; what is sent are ids, names
 * and, for contacts, the patient they belong to.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { isPresent } from '../../core/helpers/blank';
import type { Id } from '../../core/helpers/ids';
import type { UserRow } from '../../core/people/user-row';
import {
  ContactRow,
  getAssociateContactDisplayname,
  getPatientDisplayName,
} from '../../core/ui/display-names';
import type { TextService } from '../../core/ui/text-service';
import type { RoleRecord } from './invitation.records';

export type InviteTab = 'groups' | 'staff' | 'patients' | 'associateContacts';

/** A person or a role that can be invited. */
export interface Candidate {
  id: Id;
  name: string;
  /** Tells people of one name apart. */
  label: string;
  /** The patient for whom a contact is invited. */
  associatedId?: Id;
}

export type ContactRecord = ContactRow & { userId: Id; patientId?: Id };

export function roleCandidate({ RoleID, RoleName: name }: RoleRecord): Candidate {
  return { id: RoleID, name: name ?? '', label: name ?? '' };
}

export function userCandidate(texts: Pick<TextService, 'translate'>, row: UserRow): Candidate {
  const { displayname: name, caregiver_displayname: patient } = row;
  // The first case that fits wins: a patient, then a row with a caregiver name, then name and role
  // joined as "Name - Role", or the name alone if there is no role.
  const label =
    Number(row.roleId) === AppConstants.patientGroupId
      ? getPatientDisplayName(texts, row, AppConstants.patientValue)!.trim()
      : isPresent(patient)
        ? `${patient} (${name})`
        : [name, row.role].filter(isPresent).join(' - ');
  const agencies = isPresent(row.naTags) ? `\u00a0(${row.naTagNames})` : '';
  return { ...person(row.userId, name, row['patientId'] as Id), label: label + agencies };
}

export function contactCandidate(row: ContactRecord): Candidate {
  const name = `${row.firstName} ${row.lastName}`;
  const label = getAssociateContactDisplayname(row, false) ?? name;
  return { ...person(row.userId, name, row.patientId), label };
}

/** The fields by which the server learns whom to invite; each tab has its own. */
export function invitedFields(tab: InviteTab, chosen: readonly Candidate[]) {
  if (tab === 'groups') return { inviteRoles: JSON.stringify(chosen.map(({ id }) => id)) };
  // Only the first patient is sent, and the choice must not be empty, or reading its name throws.
  if (tab === 'patients') return { userName: chosen[0].name, userId: chosen[0].id };
  // `JSON.stringify` omits an `associatedId` that is undefined.
  const people = chosen.map(({ id, name, associatedId }) => ({ id, name, associatedId }));
  return { multipleInvite: JSON.stringify(people) };
}

function person(id: Id, name: string, patientId: Id | undefined) {
  // Compared as numbers, since one id may be a string: patient "12" for id 12 is the same person
  // and sets nothing, while patient 12 for id 5 becomes the `associatedId`.
  const isForAnother = isPresent(patientId) && Number(patientId) !== Number(id);
  return { id, name, ...(isForAnother && { associatedId: patientId }) };
}
