import type {
  AbstractControl,
  FormArray,
  FormGroup,
  ValidationErrors,
  ValidatorFn,
} from '@angular/forms';
import { isBlank } from './blank';
import { type DateInput, readLocalWallTime } from './read-date';

/** For a group of check boxes: at least so many of them must be ticked. */
export function requireCheckboxesChecked(minimum = 1): ValidatorFn {
  return (group: AbstractControl): ValidationErrors | null => {
    // Not the group's own value, which leaves out disabled boxes.
    const { controls } = group as FormGroup | FormArray;
    const checked = Object.values(controls).filter(({ value }) => value === true).length;
    return checked < minimum ? { requireCheckboxToBeChecked: true } : null;
  };
}

/** Limits are days: with today as the limit, today is allowed whatever the hour. */
const dayOf = (value: DateInput) => Math.floor(readLocalWallTime(value) / 86_400_000);

export function minDateValidator(limit: DateInput): ValidatorFn {
  return ({ value }) =>
    !isBlank(value) && dayOf(value as DateInput) < dayOf(limit) ? { minDate: { value } } : null;
}

export function maxDateValidator(limit: DateInput): ValidatorFn {
  return ({ value }) =>
    !isBlank(value) && dayOf(value as DateInput) > dayOf(limit) ? { maxDate: { value } } : null;
}
