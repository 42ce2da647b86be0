import { FormArray, FormControl } from '@angular/forms';
import { afterEach, expect, it, vi } from 'vitest';
import { maxDateValidator, minDateValidator, requireCheckboxesChecked } from './validators';

afterEach(() => vi.unstubAllEnvs());

it('counts the boxes that are ticked, disabled ones too', () => {
  const boxes = (...values: unknown[]) =>
    new FormArray(values.map((value) => new FormControl(value)));
  const error = { requireCheckboxToBeChecked: true };
  expect(requireCheckboxesChecked()(boxes(false, true))).toBeNull();
  expect(requireCheckboxesChecked()(boxes(false, 'true', 1))).toEqual(error);
  expect(requireCheckboxesChecked(2)(boxes(true, false))).toEqual(error);
  const disabled = boxes(true, false);
  disabled.at(0).disable();
  expect(requireCheckboxesChecked()(disabled)).toBeNull();
});

it.each([
  ['2024-07-01', null, null],
  ['2024-06-30', { minDate: { value: '2024-06-30' } }, null],
  ['07/02/2024', null, { maxDate: { value: '07/02/2024' } }],
  ['', null, null],
  [null, null, null],
])('holds %s against a day as limit', (value, tooEarly, tooLate) => {
  vi.stubEnv('TZ', 'America/New_York');
  const limit = new Date('2024-07-01T22:00:00-04:00');
  const control = new FormControl(value);
  expect(minDateValidator(limit)(control)).toEqual(tooEarly);
  expect(maxDateValidator(limit)(control)).toEqual(tooLate);
});
