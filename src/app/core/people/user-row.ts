import { AppConstants } from '../constants/app-constants';
import type { PatientRow } from '../ui/display-names';
import type { RecipientRecord } from './recipients';

export const usersPerPage = AppConstants.offset;

/** Somebody who may act for a patient. */
export interface AlternateContactRow extends RecipientRecord {
  contactId: number | string;
  patientId: number | string;
  displayName: string;
  relation?: string | null;
  tenantRoleId?: number | string;
}

/** A person as the user search lists one. For a caregiver, `caregiver_…` describe the patient. */
export interface UserRow extends RecipientRecord, PatientRow {
  displayname: string;
  firstname?: string;
  lastname?: string;
  roleId: number | string;
  /** The name of the role. */
  role?: string;
  /** The ids of the person's nursing agencies, joined by commas, and their names. */
  naTags?: string | null;
  naTagNames?: string | null;
  tenantId?: number | string;
  tenantName?: string;
  siteName?: string | null;
  alternateContacts?: readonly AlternateContactRow[] | null;
  /** With `includePDGInfo`: the room of the patient's discussion group. */
  chatRoomId?: number | string | null;
  allowMultiThreadChat?: number | string | boolean;
  isParticipant?: number | string | boolean;
}
