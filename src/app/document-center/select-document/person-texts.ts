// What the picker fields say of a chosen person. `mrn` is the label of the record number.
import { AppConstants } from '../../core/constants/app-constants';
import { isPresent, isTrueValue } from '../../core/helpers/blank';
import { formatCalendarDay } from '../../core/helpers/dates';
import type { ChosenContact, ChosenPerson, CreatedPatientDetails } from '../records';

export function statusText(isVirtual: boolean): string {
  return `(${isVirtual ? AppConstants.showVirtualUser : AppConstants.enrolledUser})`;
}

export function contactText(contact: ChosenContact, mrn: string): string {
  const { patientDisplayName = '', displayName, relation, patientMrn } = contact;
  const names = `${patientDisplayName} (${[displayName, relation].filter(isPresent).join(' - ')})`;
  return personText(names, contact.patientDob, { mrn, number: patientMrn }, contact.password);
}

/** Of a patient whom the add-patient screen found to exist already. */
export function foundPatientText(patient: ChosenPerson, mrn: string): string {
  const { displayname = '', dob, IdentityValue: number, passwordStatus } = patient;
  return personText(displayname, dob, { mrn, number }, passwordStatus);
}

/** @param siteName only where there are several sites */
export function createdPatientText(
  name: string,
  details: CreatedPatientDetails,
  mrn: string,
  siteName?: string,
): string {
  const text = personText(name, details.dob, { mrn, number: details.mrn }, details.passwordStatus);
  return siteName === undefined ? text : `${text} - ${siteName}`;
}

function personText(
  names: string,
  dob: Parameters<typeof formatCalendarDay>[0],
  identity: { mrn: string; number?: string | number | null },
  password: unknown,
): string {
  const born = formatCalendarDay(dob);
  return [
    names,
    born && `- ${born}`,
    isPresent(identity.number) && `[${identity.mrn}: ${identity.number}]`,
    statusText(!isTrueValue(password)),
  ]
    .filter(Boolean)
    .join(' ');
}
