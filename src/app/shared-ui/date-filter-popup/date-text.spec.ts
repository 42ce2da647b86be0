/*
 * Checks that date texts survive reading and writing, and how half-typed ones are masked.
 */
import { maskDate, readDay, writeDay } from './date-text';

// "02/30/2024" has the right shape, so only its missing day makes it invalid.
it.each([
  ['12/01/2023', '12/01/2023'],
  ['02/30/2024', 'Invalid date'],
  ['12/01/20', 'Invalid date'],
  ['', 'Invalid date'],
])('reads %j as %s', (text, expected) => {
  expect(writeDay(readDay(text))).toBe(expected);
});

it.each([
  ['12', '12'],
  ['120', '12/0'],
  ['12/', '12'],
  ['1/', '01'],
  ['1/5/2024', '01/05/2024'],
  ['12/01/20234', '12/01/2023'],
  ['soon', ''],
])('shows %j as %j while it is typed', (typed, expected) => {
  expect(maskDate(typed)).toBe(expected);
});
