/*
 * Builds the texts of a search row without Angular, as the translation comes in as a function.
 * `describePatient` picks the lines by the kind of user, and its helper joins a label to a value
 * only if there is one. Empty lines are dropped at the end, so gaps in the record leave no blank
 * lines.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { isPresent, isTrueValue } from '../../core/helpers/blank';
import type { DatePattern } from '../../core/helpers/date-patterns';
import { formatCalendarDay, formatDate } from '../../core/helpers/dates';
import type { PatientRecord, WireNumber } from './patient-search.records';

const { dateFormat, realUser, virtualUser } = AppConstants;

export type Translate = (key: string) => string;

/** An instant in the device's zone; empty when there is none. */
export function formatInstant(text: string | null | undefined, format: DatePattern): string {
  return isPresent(text) ? formatDate(text, format) : '';
}

/**
 * `Date` counts in milliseconds, hence the factor of 1000. Null, 0 and text that isn't a number
 * all give an empty text, so 0 means no time and not 1970.
 */
export function formatSeconds(seconds: WireNumber | null | undefined, format: DatePattern): string {
  return Number(seconds) ? formatDate(new Date(Number(seconds) * 1000), format) : '';
}

/** What a row of the search shows beside and below the name. */
export function describePatient(
  patient: PatientRecord,
  translate: Translate,
): { born: string; lines: string[] } {
  if (patient.user !== realUser && patient.user !== virtualUser) return { born: '', lines: [] };

  const labelled = (key: string, value?: string | null) =>
    isPresent(value) ? `${translate(key)} ${value}` : '';
  // `IdentityValue` is used only when `mrn` isn't present.
  const mrn = labelled('LABELS.MRN', [patient.mrn, patient.IdentityValue].find(isPresent));
  const kind = isTrueValue(patient.isCaregiver) ? 'GENERAL.CAREGIVER' : 'GENERAL.ENROLLED_PATIENT';
  // Without a site only the translated kind remains, and `trim` removes the space after it.
  const lines =
    patient.user === realUser
      ? [
          `${translate(kind)} ${labelled('LABELS.IN', patient.siteName || patient.site_name)}`.trim(),
          mrn,
          labelled(
            'LABELS.LAST_LOGGED_IN',
            formatSeconds(patient.last_login, dateFormat.mmddhmaComma),
          ) || translate('LABELS.NOT_LOGGED_IN'),
        ]
      : [
          labelled('LABELS.VIRTUAL_PATIENT_IN', patient.tenantName),
          mrn,
          labelled('LABELS.CREATED_ON', formatInstant(patient.created_at, dateFormat.mmmddhma)),
        ];
  return { born: formatCalendarDay(patient.dob, dateFormat.mmddyy), lines: lines.filter(Boolean) };
}
