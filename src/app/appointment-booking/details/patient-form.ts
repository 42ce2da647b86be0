import { minLength, pattern, required, schema } from '@angular/forms/signals';
import { AppConstants } from '../../core/constants/app-constants';
import type { PatientInfo } from '../booking.records';

export const noDetails = {
  firstName: '',
  lastName: '',
  dateOfBirth: '',
  email: '',
  phoneNumber: '',
};

export function detailsOf({ dob, ...patient }: PatientInfo): typeof noDetails {
  const { firstName, lastName, email, phoneNumber } = patient;
  const dateOfBirth = dob === AppConstants.defaultDateOfBirth ? '' : dob;
  return { firstName, lastName, dateOfBirth, email, phoneNumber };
}

export const patientSchema = schema<typeof noDetails>((path) => {
  const names = [
    [path.firstName, 'ERROR_MESSAGES.INVALID_FIRST_NAME'],
    [path.lastName, 'ERROR_MESSAGES.INVALID_LAST_NAME'],
  ] as const;
  for (const [name, message] of names) {
    required(name, { message });
    pattern(name, /[\p{L}_]/u, { message });
  }

  const email = { message: 'ERROR_MESSAGES.INVALID_EMAIL' };
  required(path.email, email);
  pattern(path.email, /^[^\s@]+@[^\s@]+\.[^\s@]+$/, email);

  const phone = { message: 'ERROR_MESSAGES.INVALID_PHONE_NUMBER' };
  // By `maxLength` the browser would cut "(212) 555-0177" before the field has cleaned it.
  pattern(path.phoneNumber, /^[0-9]{0,12}$/, phone);
  minLength(path.phoneNumber, 7, phone);
});
