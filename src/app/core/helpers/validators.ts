import type { ValidationError } from '@angular/forms/signals';
import { isBlank } from './blank';
import { startOf } from './date-math';
import { type DateInput, readLocalWallTime } from './read-date';

/** A rule for `validate(path, rule)` of a form's schema. */
type Rule<Value> = (field: { value: () => Value }) => ValidationError | null;

/** Like `required`, which takes a space for a text. */
export function requireText(message?: string): Rule<string> {
  return ({ value }) => (value().trim() ? null : { kind: 'required', message });
}

/** For a group of check boxes: at least so many of them must be ticked. */
export function requireCheckboxesChecked(minimum = 1): Rule<object> {
  return ({ value }) => {
    const checked = Object.values(value()).filter((box) => box === true).length;
    return checked < minimum ? { kind: 'requireCheckboxToBeChecked' } : null;
  };
}

/** Limits are days: with today as the limit, today is allowed whatever the hour. */
const dayOf = (value: DateInput) => startOf(readLocalWallTime(value), 'day');

export function minDateValidator(limit: DateInput): Rule<DateInput> {
  return ({ value }) =>
    !isBlank(value()) && dayOf(value()) < dayOf(limit) ? { kind: 'minDate' } : null;
}

export function maxDateValidator(limit: DateInput): Rule<DateInput> {
  return ({ value }) =>
    !isBlank(value()) && dayOf(value()) > dayOf(limit) ? { kind: 'maxDate' } : null;
}
