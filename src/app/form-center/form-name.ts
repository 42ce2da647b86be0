import { AppConstants } from '../core/constants/app-constants';
import { formatCalendarDay } from '../core/helpers/dates';
import { escapeHtml } from '../core/helpers/escape-html';
import { plainText } from '../core/helpers/plain-text';
import type { FormWorklistItem } from './worklist/form-worklist-item';

/** For a message. The servers may keep a form's name with entities, such as "Care &amp; rest". */
export function formNameMarkup(name: string | null | undefined): string {
  return escapeHtml(plainText(name ?? ''));
}

/** Many people get the same form, and some share a name. */
export function formWithPatient({
  formName,
  patientName,
  patientDisplayName = '',
  patientDOB,
  caregiver_dob,
}: Pick<
  FormWorklistItem,
  'formName' | 'patientName' | 'patientDisplayName' | 'patientDOB' | 'caregiver_dob'
>): string {
  // A practitioner's name stands apart from the patient's.
  const isNamed =
    patientName === AppConstants.nullValue || patientDisplayName.includes(patientName ?? '');
  const born = formatCalendarDay(caregiver_dob || patientDOB);
  const parts = [plainText(formName), !isNamed && patientName, patientDisplayName.trim(), born];
  return parts.filter(Boolean).join(' – ');
}
