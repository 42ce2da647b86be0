// What the picker fields say of a chosen person. `mrn` is the label of the record number.
import { AppConstants } from '../../core/constants/app-constants';
import { isTrueValue } from '../../core/helpers/blank';
import { formatCalendarDay } from '../../core/helpers/dates';
import type { ChosenContact, ChosenPerson, CreatedPatientDetails } from '../records';

export function statusText(isVirtual: boolean): string {
  return `(${isVirtual ? AppConstants.showVirtualUser : AppConstants.enrolledUser})`;
}

export function contactText(contact: ChosenContact, mrn: string): string {
  const { patientDisplayName = '', displayName = '', relation, patientMrn } = contact;
  const names = `${patientDisplayName}(${displayName}${relation ? `-${relation}` : ''})`;
  const number = patientMrn ? `[${mrn}: ${patientMrn}]` : '';
  const status = statusText(!isTrueValue(contact.password));
  return `${names}-${formatCalendarDay(contact.patientDob)} ${number} ${status}`;
}

/** Of a patient whom the add-patient screen found to exist already. */
export function foundPatientText(patient: ChosenPerson, mrn: string): string {
  const born = formatCalendarDay(patient.dob);
  return [
    patient.displayname,
    born && `- ${born}`,
    patient.IdentityValue && `[${mrn}: ${patient.IdentityValue}]`,
    statusText(!isTrueValue(patient.passwordStatus)),
  ]
    .filter(Boolean)
    .join(' ');
}

/** @param siteName only where there are several sites */
export function createdPatientText(
  name: string,
  details: CreatedPatientDetails,
  mrn: string,
  siteName?: string,
): string {
  return [
    `${name} - ${formatCalendarDay(details.dob)}`,
    details.mrn ? `[ ${mrn}: ${details.mrn} ]` : '',
    statusText(!isTrueValue(details.passwordStatus)),
    siteName === undefined ? '' : ` - ${siteName}`,
  ].join('');
}
