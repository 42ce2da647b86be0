/*
 * Builds the title and the labelled rows of a details page for a patient, a caregiver or an
 * alternate contact. isContact picks the branch: the name rows are shared, and patientRows or
 * contactRows adds the rest. A builder puts false where a row does not apply, and detailsRows
 * filters those out. A missing value becomes an empty text instead, so its row stays with a blank
 * value.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { isPresent, isTrueValue } from '../../core/helpers/blank';
import { formatCalendarDay } from '../../core/helpers/dates';
import { Translate, formatInstant, formatSeconds } from '../search/patient-row';
import type { PatientRecord, WireNumber } from '../search/patient-search.records';
import type { Fact } from '../../shared-ui/fact-list/fact-list-component';
import { ContactDetails, isContact } from './details-rules';

const { dateFormat } = AppConstants;

/** A translation key and its value; false for a row that is left out. */
type Row = [label: string, value: string | null | undefined] | false;

export function detailsTitle(person: PatientRecord | ContactDetails): string {
  if (isContact(person)) return 'LABELS.ALTERNATE_CONTACT_DETAILS';
  return isTrueValue(person.isCaregiver) ? 'LABELS.CAREGIVER_DETAILS' : 'LABELS.PATIENT_DETAILS';
}

export function detailsRows(
  person: PatientRecord | ContactDetails,
  isMultiSite: boolean,
  translate: Translate,
): Fact[] {
  const rows: Row[] = [
    ['LABELS.FIRST_NAME', person.firstname],
    ['LABELS.LAST_NAME', person.lastname],
    ...(isContact(person)
      ? contactRows(person, translate)
      : patientRows(person, isMultiSite, translate)),
  ];
  return rows
    .filter((row) => row !== false)
    .map(([label, value]) => ({ label, value: value ?? '' }));
}

function patientRows(patient: PatientRecord, isMultiSite: boolean, translate: Translate): Row[] {
  // Anyone whose user field is not realUser is treated as virtual: the email row is left out and
  // the last login says so.
  const isEnrolled = patient.user === AppConstants.realUser;
  const isPatient = !isTrueValue(patient.isCaregiver);
  // The fallback uses || because a login time that formats to an empty text must also read as not
  // logged in, which ?? would let through.
  const lastLogin = isEnrolled
    ? formatSeconds(patient.last_login, dateFormat.mmmddhma) || translate('LABELS.NOT_LOGGED_IN')
    : translate('LABELS.VIRTUAL_USER');
  // The date of birth is left out for caregivers and relatives, the MRN for caregivers alone. The
  // last row is the site or the branch, never both.
  return [
    isEnrolled && ['LABELS.EMAIL', patient.username],
    isPatient &&
      !isTrueValue(patient.isRelative) && [
        'LABELS.DOB',
        formatCalendarDay(patient.dob, dateFormat.mmDDYYY),
      ],
    isPatient && ['LABELS.MRN', patient.mrn],
    ['LABELS.MOBILE', phoneNumber(patient)],
    ['LABELS.SOURCE', textOf(AppConstants.regType, patient.registration_type)],
    ['LABELS.CREATED_ON', formatSeconds(patient.createdOn, dateFormat.mmmddhma)],
    ['LABELS.LAST_LOGIN', lastLogin],
    ['LABELS.STATUS', textOf(AppConstants.userStatus, patient.status)],
    isMultiSite ? ['LABELS.SITE', patient.siteName] : ['LABELS.BRANCH_NAME', patient.tenantName],
  ];
}

function contactRows(contact: ContactDetails, translate: Translate): Row[] {
  // A contact's created_at goes through formatInstant, whereas a patient's createdOn is in
  // seconds, so the two formatters cannot be swapped.
  return [
    ['LABELS.ALTERNATE_CONTACT_ID', contact.ESIValue],
    ['LABELS.MOBILE', phoneNumber(contact)],
    ['LABELS.CREATED_ON', formatInstant(contact.created_at, dateFormat.mmmddhma)],
    ['LABELS.RELATION', contact.relation],
    // The row of a contact does not say when they signed in.
    ['LABELS.LAST_LOGIN', isTrueValue(contact.isVirtual) ? translate('LABELS.VIRTUAL_USER') : ''],
    ['LABELS.STATUS', textOf(AppConstants.userStatus, contact.status)],
  ];
}

function phoneNumber({ country_code: dialCode, mobile }: PatientRecord | ContactDetails): string {
  // A dial code alone gives an empty text, since it is no number to call. Without a dial code,
  // trim removes the space left in front of the number.
  return isPresent(mobile) ? `${dialCode ?? ''} ${mobile}`.trim() : '';
}

function textOf(texts: Readonly<Record<WireNumber, string>>, code?: WireNumber): string {
  // A code without an entry gives an empty text, so the row keeps its label and shows a blank
  // value.
  return texts[code ?? ''] ?? '';
}
