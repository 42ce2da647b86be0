/*
 * Turns patient and document records into rows of a label key and a value. `demographicFacts`
 * merges the patient's own fields with the first entry of `externalInfo`, and the settings decide
 * which rows remain. Days are read in different ways: a birthday is a calendar day, whereas the
 * start of care is the UTC day of an instant. Dates that can't be read become empty texts.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { formatWallTime } from '../../core/helpers/date-patterns';
import { formatCalendarDay, formatDate } from '../../core/helpers/dates';
import { readInstant } from '../../core/helpers/read-date';
import { validateEmail } from '../../core/helpers/validate-email';
import { Fact } from '../../shared-ui/fact-list/fact-list-component';
import { PatientActivityDetails } from '../shared/patient-record';
import type { PatientDocumentRow } from './hub-client';

type Patient = Partial<PatientActivityDetails>;

export interface DemographicSettings {
  /** The clinic keeps demographics in an outside system. */
  isExternal: boolean;
  isMultiPartMRNEnabled: boolean;
  translate: (key: string) => string;
}

const { mdy } = AppConstants.dateFormat;

/**
 * Only the exact capitals match; "m", an empty text and everything else give the dash.
 */
export function genderLabel(gender: string): string {
  if (gender === 'M') return 'LABELS.MALE';
  return gender === 'F' ? 'LABELS.FEMALE' : '-';
}

/** Patients without an e-mail address are given a made-up one, with "unknown" in it. */
export function cleanEmail({ externalInfo, emails }: Patient): string {
  // The presence of the outside record decides, not that of its e-mail: a record without one gives
  // an empty text, even if the patient has an address of their own.
  const external = externalInfo?.[0];
  const email = (external ? external.patientEmail : emails?.[0]?.value) ?? '';
  return !email.includes('unknown') && validateEmail(email) ? email : '';
}

/**
 * Where an outside value is joined to the patient's own by `||`, an empty text falls through as
 * well: an outside mobile of "" and an own one of "1" show "1".
 */
export function demographicFacts(patient: Patient, settings: DemographicSettings): Fact[] {
  const { isExternal, isMultiPartMRNEnabled, translate } = settings;
  const external = patient.externalInfo?.[0];
  // Having no account says nothing about a patient's care.
  const isVirtual = !external && patient.status === translate('GENERAL.VIRTUAL_USER');
  // With an outside record, even an empty one, the virtual status is kept unless `patientStatus`
  // replaces it.
  const status = isVirtual ? translate('GENERAL.ACTIVE') : patient.status;
  // A row is shown unless its third element is false. Rows without a value stay in the list,
  // except for the gender, which needs one.
  const rows: [label: string, value: Fact['value'], isShown?: boolean][] = [
    ['LABELS.FIRST_NAME', patient.firstName],
    ['LABELS.LAST_NAME', patient.lastName],
    ['LABELS.DATE_OF_BIRTH', formatCalendarDay(patient.dateOfBirth)],
    ['LABELS.GENDER', patient.gender, !!patient.gender],
    ['LABELS.MRN', patient.patientIdentity?.IdentityValue],
    ['LABELS.START_OF_CARE', utcDay(external?.patientRefStartDate), isExternal],
    ['LABELS.WORK_PHONE', external?.patientWorkPhone, isExternal],
    ['LABELS.HOME_PHONE', external?.patientHomePhone, isExternal],
    ['LABELS.CELL_PHONE', external?.mobile || patient.mobile],
    ['LABELS.EMAIL', cleanEmail(patient)],
    ['LABELS.STREET_ADDRESS', external?.patientAddress || patient.address, isExternal],
    ['LABELS.STATUS', external?.patientStatus || status],
    ['LABELS.CITY', external?.patientCity || patient.city, isExternal],
    ['LABELS.SITE_TEAM_COMPANY', external?.patientSite, isExternal],
    ['LABELS.STATE', external?.patientState || patient.state, isExternal],
    ['LABELS.ZIP', external?.patientZip || patient.zip, isExternal],
    ['LABELS.COMMENTS', patient.comments?.[0]?.comment, !isExternal],
    ['LABELS.EXTERNAL_USER_IDENTIFIER', patient.patientIdentity?.guId, isMultiPartMRNEnabled],
  ];
  return rows.filter(([, , isShown = true]) => isShown).map(([label, value]) => ({ label, value }));
}

/**
 * `readInstant` gives NaN for a missing or unreadable time, which is caught here before it reaches
 * the formatter.
 */
export function modifiedDay({ modifiedAt }: PatientDocumentRow): string {
  return Number.isNaN(readInstant(modifiedAt ?? '')) ? '' : formatDate(modifiedAt, mdy);
}

export function documentFacts(document: PatientDocumentRow): Fact[] {
  return [
    { label: 'LABELS.DESC', value: document.description },
    { label: 'LABELS.FILE_NAME', value: document.fileName },
    { label: 'LABELS.CATEGORY', value: document.docCategory },
    { label: 'LABELS.SOURCE', value: document.docSource },
    { label: 'LABELS.LAST_MODIFIED', value: modifiedDay(document) },
  ];
}

/**
 * Takes the day in UTC: 20:30 on 31 December at -05:00 is 01:30 on 1 January. A date without an
 * offset is read in the default zone, so it keeps its day.
 */
function utcDay(date: string | null | undefined): string {
  const instant = readInstant(date ?? '', AppConstants.timezoneDefault);
  return Number.isNaN(instant) ? '' : formatWallTime(instant, mdy);
}
