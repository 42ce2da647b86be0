/*
 * Builds the single lines that name patients, recipients and contacts, from rows whose fields
 * differ by source. `getPatientDisplayName` chooses a builder by the kind of row, while the other
 * exported functions each take one shape of row. They keep no state: translations come in through
 * `texts`, and small helpers write record numbers and full names. An unknown kind or role gives
 * undefined instead of a name, so callers need an answer for that. Some lines keep the blanks of
 * missing parts and others drop them.
 */
import { setActivityDescription } from '../helpers/fill-template';
import { AppConstants } from '../constants/app-constants';
import { isPresent, isTrueValue } from '../helpers/blank';
import { formatCalendarDay } from '../helpers/dates';
import type { TextService } from './text-service';

/**
 * Only `translate` is needed, so a plain object can take the service's place.
 */
type Texts = Pick<TextService, 'translate'>;
type Value = string | number | null | undefined;

/** A row of the form, document and patient lists. */
export interface PatientRow {
  displayname?: string;
  dob?: Value;
  IdentityValue?: Value;
  /**
   * Decides whether the caregiver's date of birth and record number are used; the caregiver's name
   * is shown without it.
   */
  caregiver_userid?: Value;
  caregiver_displayname?: string | null;
  caregiver_dob?: Value;
  caregiverIdentityValue?: Value;
}

/** A found recipient. */
export interface RecipientRow {
  displayName?: string;
  dateOfBirth?: Value;
  role?: Value;
  careGiver?: { displayName?: string; dob?: Value } | null;
  patientIdentity?: { IdentityValue?: Value } | null;
}

export interface ContactRow {
  roleName?: string;
  displayName?: string;
  firstName?: string;
  lastName?: string;
  relation?: string | null;
  patientDisplayName?: string;
  patientFirstName?: string;
  patientLastName?: string;
  /**
   * Already formatted: it goes into the line as it is, unlike `dob` elsewhere.
   */
  patientDobFormatted?: string;
  patientMrn?: Value;
}

export interface LabelledPatient {
  displayname?: string;
  dob?: Value;
  IdentityValue?: Value;
  /** True for people who can sign in. */
  passwordStatus?: unknown;
  sitename?: string | null;
}

const { patientValue, roleName, displayNamePatientCaregiverFormat } = AppConstants;

/** One line that tells patients of the same name apart: names, date of birth and record number. */
export function getPatientDisplayName(
  texts: Texts,
  row: PatientRow | RecipientRow,
  kind: string,
  format?: string,
): string | undefined {
  // Only `kind` tells the two row types apart. With the wrong one the names are read from fields
  // that the row lacks, and come out empty.
  if (kind === patientValue) return patientName(texts, row as PatientRow, format);
  if (kind === 'recipient') return recipientName(texts, row as RecipientRow);
  return undefined;
}

function patientName(texts: Texts, row: PatientRow, format: string | undefined): string {
  const { displayname = '', caregiver_displayname: caregiver } = row;
  // With patient A and caregiver B this gives 'B (A)', and 'A (B)' only in the patient-first
  // format.
  const names = isPresent(caregiver)
    ? format === displayNamePatientCaregiverFormat
      ? `${displayname} (${caregiver})`
      : `${caregiver} (${displayname})`
    : displayname;

  const isCaregiver = isPresent(row.caregiver_userid);
  // Date and number fall back to the patient's separately, each where the caregiver's is missing.
  const birth = isCaregiver && isPresent(row.caregiver_dob) ? row.caregiver_dob : row.dob;
  const identity =
    isCaregiver && isPresent(row.caregiverIdentityValue)
      ? row.caregiverIdentityValue
      : row.IdentityValue;
  const born = formatCalendarDay(birth);
  // Empty parts keep their separators: a lone 'A' ends in two blanks.
  return [names, born && `- ${born}`, recordNumber(texts, identity)].join(' ');
}

function recipientName(texts: Texts, row: RecipientRow): string {
  const { displayName = '', careGiver } = row;
  const names = careGiver?.displayName ? `${careGiver.displayName} (${displayName})` : displayName;
  // `Number` lets '3' and 3 match alike; an undefined role becomes NaN and matches nothing.
  const isPatient = Number(row.role) === AppConstants.roleId.patient;
  // The recipient's own date comes first here, the caregiver's only in its absence.
  const born = formatCalendarDay([row.dateOfBirth, careGiver?.dob].find(isPresent));
  const identity = row.patientIdentity?.IdentityValue;
  // Each part brings its own leading blank, so a missing one leaves none behind.
  return (
    names +
    (isPatient && born ? ` - ${born}` : '') +
    (isPresent(identity) ? ` ${recordNumber(texts, identity)}` : '')
  );
}

/** Names a patient or somebody who writes for one; `hasDisplayName` says which name the row has. */
export function getAssociateContactDisplayname(
  contact: ContactRow,
  hasDisplayName: boolean,
): string | undefined {
  const own = hasDisplayName
    ? (contact.displayName ?? '')
    : fullName(contact.firstName, contact.lastName);
  if (contact.roleName === roleName.patient) return `${own} (${roleName.patient})`;
  if (contact.roleName !== roleName.alternateContact) return undefined;
  // `||` also passes over an empty display name and goes on to the first and last name.
  const patient =
    contact.patientDisplayName || fullName(contact.patientFirstName, contact.patientLastName);
  return `${patient} (${own}${contact.relation ? `, ${contact.relation}` : ''})`;
}

/** Names a patient in the chat room's lists. What is missing leaves its blanks in the line. */
export function generateLabel(texts: Texts, user: LabelledPatient): string {
  const { displayname: displayName, dob, IdentityValue: identity, sitename: site } = user;
  const isEnrolled = isTrueValue(user.passwordStatus);
  // The template in `AppConstants.userLabel` sets the order and the blanks, so these keys have to
  // match its placeholders.
  return setActivityDescription(
    {
      displayName,
      dob: formatCalendarDay(dob),
      identityValue: isPresent(identity) ? `${texts.translate('GENERAL.MRN')}: [${identity}]` : '',
      userType: `(${texts.translate(isEnrolled ? 'GENERAL.ENROLLED' : 'GENERAL.VIRTUAL')})`,
      siteName: isPresent(site) ? `- ${site}` : '',
    },
    AppConstants.userLabel,
  );
}

export function getAlternateContactDisplayName(texts: Texts, contact: ContactRow): string {
  const { displayName, relation, patientDobFormatted } = contact;
  // Missing parts are filtered out before joining, so 'Pat', 'Al' and number 7 give 'Pat (Al)
  // [MRN: 7]'. A relation is told only together with a display name.
  return [
    contact.patientDisplayName,
    displayName && `(${displayName}${relation ? ` - ${relation}` : ''})`,
    patientDobFormatted && `- ${patientDobFormatted}`,
    recordNumber(texts, contact.patientMrn),
  ]
    .filter(isPresent)
    .join(' ');
}

/**
 * Empty for a missing number, so callers can join or filter the result without a check.
 */
function recordNumber(texts: Texts, value: Value): string {
  return isPresent(value) ? `[${texts.translate('GENERAL.MRN')}: ${value}]` : '';
}

/**
 * `trim` removes the blank that a missing half leaves: only 'Lee' gives 'Lee', and neither gives
 * an empty string. The defaults cover undefined, not null.
 */
function fullName(first = '', last = ''): string {
  return `${first} ${last}`.trim();
}
