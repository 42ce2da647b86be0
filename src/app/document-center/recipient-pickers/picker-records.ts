import { AppConstants } from '../../core/constants/app-constants';
import type { Id } from '../../core/helpers/ids';
import type { RecipientRecord } from '../../core/people/recipients';
import type { PatientRecord } from '../../patients';

/** The patient whose people may get a copy. */
export interface CopyPatient {
  userid?: Id;
  userId?: Id;
  tenantId?: Id;
}

export interface CopyContact extends RecipientRecord {
  displayName: string;
  roleName?: string;
}

export interface CopyRecipient extends CopyContact {
  isContactable: boolean;
}

/** `data` is an empty list when the patient has nobody. */
export interface CopyContactsAnswer {
  data?: {
    alternateContacts?: readonly CopyContact[] | null;
    patient?: CopyContact | null;
    caregiver?: CopyContact | null;
  } | null;
}

/** Nobody gets a copy. */
type NoCopy = 'SKIP';

interface ChosenForCopy {
  /** The user ids of `selectedStaff`. */
  selectedStaffRoles: Id[];
  selectedStaff: CopyRecipient[];
}

export type DocumentCopyChoice = ChosenForCopy | NoCopy;
export type FormCopyChoice = Id[] | NoCopy;

export interface AddPatientRequest<Form = unknown> {
  page: 'docCenter' | 'formCenter';
  // Of the form center, which gets them back with the patient
  form?: Form;
  tagId?: Id | null;
  formFacing?: string;
}

export interface AddedPatient<Form = unknown> {
  /** The whole record of a patient who was found, the submitted details of a new one. */
  recipient: Partial<PatientRecord> & {
    userid: Id;
    displayname: string;
    createdPatientDetails?: object;
  };
  form?: Form;
  facing?: string;
  tagId?: Id | null;
}

export function copyTitleOf(pageName: string): string {
  return pageName === AppConstants.copyDocumentPageName.documentCenter
    ? 'TITLES.RECIPIENTS_OF_COMPLETED_DOCUMENT'
    : 'TITLES.RECIPIENTS_OF_COMPLETED_FORM';
}

/** Alternate contacts first, then the patient and the caregiver. */
export function copyContactsOf({ data }: CopyContactsAnswer): CopyContact[] {
  const { alternateContacts, patient, caregiver } = data ?? {};
  return [
    ...(alternateContacts ?? []),
    ...(patient?.userId ? [{ ...patient, roleName: AppConstants.patientValue }] : []),
    ...(caregiver?.userId ? [{ ...caregiver, roleName: AppConstants.userCaregiver }] : []),
  ];
}
