/*
 * Holds the empty details, the rules for them, and the way back from a stored patient to form
 * values. The shape of the empty details is also the type that the schema and the conversion work
 * with, so a new field starts there.
 */
import { pattern, required, schema, validate } from '@angular/forms/signals';
import { AppConstants } from '../../core/constants/app-constants';
import { maxDateValidator } from '../../core/helpers/validators';
import { birthDateRule, phoneRule } from '../../shared-ui/field/field-rules';
import type { PatientInfo } from '../booking.records';

export const noDetails = {
  firstName: '',
  lastName: '',
  dateOfBirth: '',
  email: '',
  phoneNumber: '',
};

/**
 * The default date stands for "not given" and becomes an empty field again, so the visitor never
 * sees a birth date that they didn't enter. The country is left out, as the form keeps it
 * elsewhere.
 */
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
    // One letter of any script, or an underscore, is enough anywhere in the name: "李" passes and
    // "123" does not. The u flag is what makes \p{L} work.
    pattern(name, /[\p{L}_]/u, { message });
  }

  const email = { message: 'ERROR_MESSAGES.INVALID_EMAIL' };
  required(path.email, email);
  pattern(path.email, /^[^\s@]+@[^\s@]+\.[^\s@]+$/, email);

  birthDateRule(path.dateOfBirth);
  validate(path.dateOfBirth, maxDateValidator(new Date()));
  phoneRule(path.phoneNumber, 'ERROR_MESSAGES.INVALID_PHONE_NUMBER');
});
