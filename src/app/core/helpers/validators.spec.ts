/*
 * Calls the rules with a bare object whose value() gives the tested value, so no form is needed;
 * null as the result means that the value passes.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { maxDateValidator, minDateValidator, requireCheckboxesChecked } from './validators';

afterEach(() => vi.unstubAllEnvs());

const field = <Value>(value: Value) => ({ value: () => value });

it('counts the boxes that are ticked', () => {
  const error = { kind: 'requireCheckboxToBeChecked' };
  expect(requireCheckboxesChecked()(field([false, true]))).toBeNull();
  // Only a real true counts, so the text and the number leave 0 boxes ticked where 1 is needed.
  expect(requireCheckboxesChecked()(field([false, 'true', 1]))).toEqual(error);
  expect(requireCheckboxesChecked(2)(field({ sms: true, email: false }))).toEqual(error);
});

it.each([
  ['2024-07-01', null, null],
  ['2024-06-30', { kind: 'minDate' }, null],
  ['07/02/2024', null, { kind: 'maxDate' }],
  ['', null, null],
  [null, null, null],
])('holds %s against a day as limit', (value, tooEarly, tooLate) => {
  vi.stubEnv('TZ', 'America/New_York');
  // This is already 2 July in UTC; the limit falls on 1 July only by the device's clock, set
  // above.
  const limit = new Date('2024-07-01T22:00:00-04:00');
  const control = field(value);
  expect(minDateValidator(limit)(control)).toEqual(tooEarly);
  expect(maxDateValidator(limit)(control)).toEqual(tooLate);
});
