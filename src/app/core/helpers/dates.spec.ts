import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import {
  formatDate,
  formatDateAndTime,
  getLastDaysRange,
  isBefore,
  reformatDate,
  toIsoDateTime,
} from './dates';

const FULL = 'YYYY-MM-DD HH:mm:ss';

beforeEach(() => {
  // West of Greenwich, where a date read as midnight in UTC falls on the day before.
  vi.stubEnv('TZ', 'America/New_York');
  vi.useFakeTimers({ now: new Date('2024-03-31T16:05:09Z') });
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

describe('reading dates', () => {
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
    [new Date(NaN), 'Invalid date'],
  ])('%j', (value, expected) => {
    expect(formatDate(value, FULL)).toBe(expected);
  });
});

describe('writing dates', () => {
  it.each([
    ['MM/DD/YY hh:mm A', '03/02/24 12:07 AM'],
    ['dddd, MMMM Do YYYY', 'Saturday, March 2nd 2024'],
    ['ddd D MMM, h:m a', 'Sat 2 Mar, 12:7 am'],
    ['dd H:mm', 'Sa 0:07'],
    ['YYYY-MM-DDTHH:mm:ssZ', '2024-03-02T00:07:08-05:00'],
    ['[Day] D', 'Day 2'],
  ])('%s', (format, expected) => {
    expect(formatDate('2024-03-02T00:07:08', format)).toBe(expected);
  });
});

describe('rewriting texts', () => {
  it.each([
    ['12:15 AM', 'hh:mm A', 'HH:mm', '00:15'],
    ['1:05 pm', 'hh:mm A', 'HH:mm', '13:05'],
    ['9:05', 'HH:mm:ss', 'h:mm A', '9:05 AM'],
    ['31.12.2024', 'DD/MM/YYYY', 'YYYY-MM-DD', '2024-12-31'],
    ['Sept 9 99', 'MMM D YY', 'YYYY-MM-DD', '1999-09-09'],
    ['14:30', 'HH:mm', 'MM/DD HH:mm', '03/31 14:30'],
    ['12/31/2024', 'DD/MM/YYYY', 'YYYY-MM-DD', 'Invalid date'],
    ['soon', 'DD/MM/YYYY', 'YYYY-MM-DD', 'Invalid date'],
  ])('%s from %s to %s', (text, from, to, expected) => {
    expect(reformatDate(text, from, to)).toBe(expected);
  });
});

it('joins dates and times', () => {
  expect(formatDateAndTime('2024-03-10', undefined, FULL)).toBe('2024-03-10 00:00:00');
  expect(formatDateAndTime('2024-03-10', '2:30 PM', FULL)).toBe('2024-03-10 14:30:00');
  expect(toIsoDateTime('2024-03-10', '02:30')).toBe('2024-03-10T02:30Z');
  expect(toIsoDateTime('2024-03-10', '')).toBe('2024-03-31T16:05:09.000Z');
});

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
