/*
 * Checks which texts become a picker value: dates gain a time, times stay, unreadable texts give
 * undefined.
 */
import { toPickerValue } from './picker-value';

it.each([
  ['1984-03-10', '1984-03-10T00:00:00'],
  ['03/10/1984', '1984-03-10T00:00:00'],
  ['2024-03-10 13:30', '2024-03-10T13:30:00'],
  ['13:30', '13:30'],
  ['soon', undefined],
  ['', undefined],
  [null, undefined],
])('hands %j to the picker', (text, expected) => {
  expect(toPickerValue(text)).toBe(expected);
});
