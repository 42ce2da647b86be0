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
  patientDisplayName,
  patientDOB,
  caregiver_dob,
}: Pick<
  FormWorklistItem,
  'formName' | 'patientDisplayName' | 'patientDOB' | 'caregiver_dob'
>): string {
  const born = formatCalendarDay(caregiver_dob || patientDOB);
  const parts = [plainText(formName), patientDisplayName.trim(), born];
  return parts.filter(Boolean).join(' – ');
}
