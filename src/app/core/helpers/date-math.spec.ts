/*
 * Tests the arithmetic on wall times with dates written as text: `wall` reads them into numbers
 * and `shown` writes the results back. An empty text becomes NaN, which must come out as NaN.
 */
import { add, diff, startOf } from './date-math';
import { formatWallTime } from './date-patterns';
import { readDate } from './read-date';

const wall = (text: string) => readDate(text).at;
const shown = (time: number) => formatWallTime(time, 'YYYY-MM-DD HH:mm');

// 31 January 2024 plus a month first overflows to 2 March; the changed day gives that away, and
// day 0 of March is 29 February.
it.each([
  ['2024-03-09 02:30', 1, 'days', '2024-03-10 02:30'],
  ['2024-12-31 23:30', 45, 'minutes', '2025-01-01 00:15'],
  ['2024-01-31 09:00', 1, 'months', '2024-02-29 09:00'],
  ['2026-03-31 00:00', -1, 'months', '2026-02-28 00:00'],
  ['2025-12-15 00:00', 1, 'months', '2026-01-15 00:00'],
  ['2024-02-29 00:00', 1, 'years', '2025-02-28 00:00'],
  ['', 1, 'months', 'Invalid date'],
] as const)('%s plus %i %s', (from, count, unit, expected) => {
  expect(shown(add(wall(from), count, unit))).toBe(expected);
});

// From 31 January, five months end on 30 June, the last day there is. So 30 June counts as 5 and
// 29 June as 4.
it.each([
  ['2024-06-30', '2024-01-31', 'months', 5],
  ['2024-06-29', '2024-01-31', 'months', 4],
  ['2024-03-10', '1994-03-11', 'years', 29],
  ['2024-03-11', '1994-03-11', 'years', 30],
  ['2024-01-01 12:00', '2024-01-03', 'days', -1],
  ['2024-01-01', '2024-01-02', 'weeks', 0],
  ['', '2024-01-02', 'months', NaN],
] as const)('%s after %s in whole %s', (later, earlier, unit, expected) => {
  expect(diff(wall(later), wall(earlier), unit)).toBe(expected);
});

// With Monday (1) as first weekday, a Sunday lies (0 - 1 + 7) % 7 = 6 days into its week, which
// takes 5 March back to 27 February.
it.each([
  ['day', 0, '1950-03-05 00:00'],
  ['week', 0, '1950-03-05 00:00'],
  ['week', 1, '1950-02-27 00:00'],
  ['month', 0, '1950-03-01 00:00'],
  ['year', 0, '1950-01-01 00:00'],
] as const)('the %s of a Sunday begins, with first weekday %i, at %s', (unit, first, expected) => {
  expect(shown(startOf(wall('1950-03-05 18:45'), unit, first))).toBe(expected);
});
