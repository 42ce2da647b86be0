import { AppConstants } from '../../core/constants/app-constants';
import type { AlternateContact } from '../contacts/alternate-contact.records';
import type { PatientRecord, WireNumber } from '../search/patient-search.records';

export interface UserTag {
  tagId: number;
  tagName: string;
}

/** The patient, as the contact's form needs them. */
export interface PatientNewInfo {
  userid: WireNumber;
  firstname: string;
  lastname: string;
  username?: string;
  dob?: string | null;
  countryCode?: string;
  countryIsoCode?: string;
  registrationType: number;
  grp: number;
  mrn?: string | null;
  siteIds?: string;
  siteId?: string;
  /** Tag ids, joined by commas: a save must keep them, also when their names didn't load. */
  userTags?: string | null;
  /** What is to be done: `AppConstants.regAlternate`, `editAlternate` or `userCaregiver`. */
  type?: string;
  alternateContacts?: readonly SelectedContact[];
  selectedAlternateContact?: SelectedContact;
}

export interface VirtualPatientData {
  patientFirstName: string;
  patientLastName: string;
  tenantId: WireNumber;
  identityValue?: string | null;
}

export type SelectedContact = AlternateContact & Partial<VirtualPatientData>;

/** All that pages hand on about one patient. It is replaced whole, so no two patients mix. */
export interface PatientContext {
  patientNewInfo: PatientNewInfo;
  virtualPatientdata: VirtualPatientData;
  selectedTag: readonly UserTag[];
}

/** @param tenantId the signed-in user's */
export function patientContextOf(
  patient: Omit<PatientRecord, 'tenantid' | 'displayname'>,
  tenantId: WireNumber,
): PatientContext {
  const { userid, firstname, lastname, dob, mrn, siteIds } = patient;
  return {
    patientNewInfo: {
      userid,
      firstname,
      lastname,
      username: patient.email,
      dob,
      countryCode: patient.country_code,
      countryIsoCode: patient.countryIsoCode,
      registrationType: Number(AppConstants.duplicateUserRegType.userCenter),
      grp: AppConstants.patientGroupId,
      mrn,
      siteIds,
      siteId: siteIds,
      userTags: patient.userTags,
    },
    virtualPatientdata: {
      patientFirstName: firstname,
      patientLastName: lastname,
      tenantId,
      identityValue: mrn,
    },
    selectedTag: [],
  };
}
