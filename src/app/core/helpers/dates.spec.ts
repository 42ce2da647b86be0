/*
 * Checks how dates are read, written, rewritten, compared and made into periods, on a device whose
 * zone and clock are fixed before each test. The day is the last of a long month, three weeks
 * after clocks went forward in New York, so shorter months and the changed offset both show in the
 * results. Most expectations are text, because a wrong zone then shows as a wrong day or hour.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import {
  formatCalendarDay,
  formatDate,
  formatDateAndTime,
  getLastDaysRange,
  isBefore,
  reformatDate,
  toIsoDateTime,
} from './dates';
import { getFilterDateRange } from './filter-date-range';

const FULL = 'YYYY-MM-DD HH:mm:ss';

beforeEach(() => {
  // West of Greenwich, where a date read as midnight in UTC falls on the day before.
  vi.stubEnv('TZ', 'America/New_York');
  // In New York this is 12:05:09 on 31 March, already in summer time. Whatever falls back on the
  // present gets this moment.
  vi.useFakeTimers({ now: new Date('2024-03-31T16:05:09Z') });
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

describe('reading dates', () => {
  // A text with a zone is an instant: 00:10 at +05:30 is 18:40 UTC on the day before, and 13:40 in
  // New York's winter. A text without one keeps its hour, even one that the local clock skips.
  // undefined brings in formatDate's default, the present, while null does not.
  it.each([
    ['2024-01-05', '2024-01-05 00:00:00'],
    ['2024-1-5', '2024-01-05 00:00:00'],
    ['20240105', '2024-01-05 00:00:00'],
    ['01/05/2024', '2024-01-05 00:00:00'],
    ['01/05/2024 12:30 AM', '2024-01-05 00:30:00'],
    ['2024-01-05 12:30 PM', '2024-01-05 12:30:00'],
    ['2024-01-05T23:10:11.5', '2024-01-05 23:10:11'],
    ['2024-01-05T23:10:11.123Z', '2024-01-05 18:10:11'],
    ['2024-01-05T00:10:00+05:30', '2024-01-04 13:40:00'],
    ['Jan 5, 2024', '2024-01-05 00:00:00'],
    ['Fri, 05 Jan 2024 03:00:00 GMT', '2024-01-04 22:00:00'],
    ['2024-03-10 02:30:00', '2024-03-10 02:30:00'], // The hour that the spring change skips here.
    [Date.UTC(2024, 6, 1), '2024-06-30 20:00:00'],
    [undefined, '2024-03-31 12:05:09'],
    [null, 'Invalid date'],
    ['', 'Invalid date'],
    ['2024-02-30', 'Invalid date'],
    ['2024-01-05 25:00', 'Invalid date'],
    ['Room 12', 'Invalid date'],
    ['Mary 12 2024', 'Invalid date'],
    ['May, room 12', 'Invalid date'],
    [new Date(NaN), 'Invalid date'],
  ])('%j', (value, expected) => {
    expect(formatDate(value, FULL)).toBe(expected);
  });
});

describe('writing dates', () => {
  // Seven past midnight shows the twelve-hour rule: 0 % 12 is 0, which is written as 12. The Z in
  // brackets is plain text, so the hour before it is not converted.
  it.each([
    ['MM/DD/YY hh:mm A', '03/02/24 12:07 AM'],
    ['dddd, MMMM Do YYYY', 'Saturday, March 2nd 2024'],
    ['ddd, MMM D', 'Sat, Mar 2'],
    ['h:mm a', '12:07 am'],
    ['H:mm', '0:07'],
    ['YYYY-MM-DDTHH:mm:ss[Z]', '2024-03-02T00:07:08Z'],
  ] as const)('%s', (format, expected) => {
    expect(formatDate('2024-03-02T00:07:08', format)).toBe(expected);
  });

  it('takes no pattern of another dialect', () => {
    // @ts-expect-error -- the compiler is the check: at run time it gives nonsense.
    expect(formatDate('2024-03-07', 'MM/dd/yyyy')).not.toBe('03/07/2024');
  });
});

describe('rewriting texts', () => {
  // A time alone takes today's date, and a short year above 68 belongs to the 1900s, so 99 is
  // 1999. Leftovers are refused: YYYY takes four digits of 20245 and the 5 remains, and "PM" meets
  // the token for seconds, which wants digits.
  it.each([
    ['12:15 AM', 'hh:mm A', 'HH:mm', '00:15'],
    ['1:05 pm', 'hh:mm A', 'HH:mm', '13:05'],
    ['9:05', 'HH:mm:ss', 'h:mm A', '9:05 AM'],
    ['31.12.2024', 'DD/MM/YYYY', 'YYYY-MM-DD', '2024-12-31'],
    ['Sept 9 99', 'MMM D YY', 'YYYY-MM-DD', '1999-09-09'],
    ['14:30', 'HH:mm', 'MM/DD HH:mm', '03/31 14:30'],
    ['12/31/2024', 'DD/MM/YYYY', 'YYYY-MM-DD', 'Invalid date'],
    ['soon', 'DD/MM/YYYY', 'YYYY-MM-DD', 'Invalid date'],
    ['Room 12', 'MM/DD/YYYY', 'YYYY-MM-DD', 'Invalid date'],
    ['02:30 PM', 'HH:mm:ss', 'HH:mm', 'Invalid date'],
    ['01/05/20245', 'MM/DD/YYYY', 'YYYY-MM-DD', 'Invalid date'],
    ['2024-01-05T09:10:11Z', 'YYYY-MM-DDTHH:mm:ss[Z]', 'MM/DD HH:mm', '01/05 09:10'],
    ['Saturday, March 2nd 2024', 'dddd, MMMM Do YYYY', 'YYYY-MM-DD', '2024-03-02'],
  ] as const)('%s from %s to %s', (text, from, to, expected) => {
    expect(reformatDate(text, from, to)).toBe(expected);
  });
});

// The zone must not move a birth date: 23:00 at -11:00 is already 8 March in New York, yet the
// written day, the 7th, stands.
it.each([
  ['1950-03-07T00:00:00Z', '03/07/1950'],
  ['1950-03-07T23:00:00-11:00', '03/07/1950'],
  ['03/07/1950', '03/07/1950'],
  ['Mar 7, 1950', '03/07/1950'],
  ['0000-00-00', ''],
  ['1950-02-30T00:00:00Z', ''],
  [' ', ''],
  [undefined, ''],
])('the calendar day of %j is "%s"', (value, expected) => {
  expect(formatCalendarDay(value)).toBe(expected);
});

const january = { from: '01/05/2024', to: '01/31/2024' };

// In these rows only option 2 follows the given range, and it gives two empty texts when one end
// is blank. Full times are instants: midnight on 1 March is 05:00 UTC, but 23:59 on 31 March is
// 03:59 UTC, an hour less apart from it.
it.each([
  // The month begins in winter time and ends in summer time.
  [undefined, undefined, false, '2024-03-01T05:00:00Z', '2024-04-01T03:59:00Z'],
  [3, january, true, '2024-01-01', '2024-03-31'],
  ['4', null, true, '2023-09-30', '2024-03-31'],
  [2, january, false, '2024-01-05T05:00:00Z', '2024-02-01T04:59:00Z'],
  [2, { ...january, to: '' }, false, '', ''],
  [0, january, false, '', ''],
])('the period of filter option %j', (option, range, dateOnly, startDate, endDate) => {
  expect(getFilterDateRange(option, range, dateOnly)).toEqual({ startDate, endDate });
});

it('joins dates and times', () => {
  expect(formatDateAndTime('2024-03-10', undefined, FULL)).toBe('2024-03-10 00:00:00');
  expect(formatDateAndTime('2024-03-10', '2:30 PM', FULL)).toBe('2024-03-10 14:30:00');
  expect(toIsoDateTime('2024-03-10', '02:30')).toBe('2024-03-10T02:30Z');
  // A blank time gives the present in real UTC, unlike the line above, where the Z follows an
  // unconverted wall time.
  expect(toIsoDateTime('2024-03-10', '')).toBe('2024-03-31T16:05:09.000Z');
});

// Without arguments it goes back 30 days, from 31 March to 1 March. Months end on the last day
// there is: six months back is 30 September.
it.each([
  [undefined, undefined, '2024-03-01'],
  [1, 'months', '2024-02-29'],
  [6, 'months', '2023-09-30'],
  [2, 'weeks', '2024-03-17'],
  [1, 'years', '2023-03-31'],
] as const)('goes back %s %s to %s', (count, unit, expected) => {
  expect(getLastDaysRange('YYYY-MM-DD', count, unit)).toEqual({
    previousMonthDate: expected,
    todaysDate: '2024-03-31',
  });
});

// As soon as one side has a zone, both are compared as instants: midnight UTC on 5 January is
// 19:00 on the 4th here, before the local 5th begins. An empty text is NaN, which is before
// nothing.
it.each([
  ['2024-01-05', '2024-01-06', true],
  ['2024-01-05', '2024-01-05', false],
  ['01/10/2024', '2024-01-09', false],
  ['2024-03-10 02:45', '2024-03-10 03:15', true], // Another zone's times on the day clocks change here.
  ['2024-01-05T00:00:00Z', '2024-01-05', true],
  ['', '2024-01-05', false],
])('%s before %s: %s', (a, b, expected) => {
  expect(isBefore(a, b)).toBe(expected);
});
