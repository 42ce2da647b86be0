import { SchemaPath, validate } from '@angular/forms/signals';
import { AppConstants } from '../../core/constants/app-constants';
import { calendarDay } from '../../core/helpers/read-date';
import { isPhoneNumber } from './phone-digits';

/** A rule for a form's schema. An empty field keeps to it: whether it may be empty is another rule. */
export function whenFilled(
  path: SchemaPath<string>,
  message: string,
  isValid: (text: string) => boolean,
): void {
  validate(path, ({ value }) =>
    !value() || isValid(value()) ? null : { kind: 'pattern', message },
  );
}

export function phoneRule(path: SchemaPath<string>, message: string): void {
  whenFilled(path, message, isPhoneNumber);
}

export function birthDateRule(path: SchemaPath<string>): void {
  whenFilled(
    path,
    'VALIDATION_MESSAGES.INVALID_DOB',
    (text) =>
      AppConstants.validationPattern.dateOfBirthPattern.test(text) &&
      calendarDay(text) !== undefined,
  );
}
