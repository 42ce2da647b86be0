/*
 * Checks conversions between wall times and instants against fixed results. The device's zone and
 * the current time are set before each test and put back afterwards, so the cases with a blank
 * date or zone have fixed answers too. The tables cover the days when clocks change, texts that
 * bring their own zone, and input that gives no date.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import {
  convertBetweenZones,
  convertToUtc,
  convertUtcToZone,
  isBeforeInZone,
  zonedDateTimeToUtc,
} from './zones';

const NEW_YORK = 'America/New_York';
const FULL = 'YYYY-MM-DD HH:mm:ss';

beforeEach(() => {
  // A device whose own clocks must not show in any result.
  vi.stubEnv('TZ', 'Australia/Sydney');
  // The blank dates below rest on this moment: it is 23:05:09 on 30 June in New York and 13:05:09
  // on 1 July on the device.
  vi.useFakeTimers({ now: new Date('2024-07-01T03:05:09Z') });
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

describe('to UTC', () => {
  // The offsets a day before and a day after are both tried. For 02:00 on 3 November the earlier
  // one (-4) gives 06:00Z, when New York shows 01:00, so the later one (-5) counts: 07:00Z. For
  // the skipped 02:30 in March neither fits, and the earlier one (-5) gives 07:30Z, which is 03:30
  // there.
  it.each([
    ['2024-01-05', '19:30', NEW_YORK, '2024-01-06T00:30:00Z'],
    ['2024-07-05', '19:30:15', NEW_YORK, '2024-07-05T23:30:15Z'],
    ['2024-07-05', '', NEW_YORK, '2024-07-05T04:00:00Z'],
    ['2024-03-10', '01:59', NEW_YORK, '2024-03-10T06:59:00Z'],
    ['2024-03-10', '02:30', NEW_YORK, '2024-03-10T07:30:00Z'], // Skipped in spring: an hour later.
    ['2024-03-10', '03:00', NEW_YORK, '2024-03-10T07:00:00Z'],
    ['2024-11-03', '01:30', NEW_YORK, '2024-11-03T05:30:00Z'], // Repeated in autumn: the first one.
    ['2024-11-03', '02:00', NEW_YORK, '2024-11-03T07:00:00Z'],
    ['2024-01-05', '00:00', 'Asia/Kolkata', '2024-01-04T18:30:00Z'],
    ['2024-01-05', '12:00', 'America/St_Johns', '2024-01-05T15:30:00Z'],
    ['2024-10-06', '02:10', 'Australia/Lord_Howe', '2024-10-05T15:40:00Z'], // A half-hour change.
    ['2024-01-05T12:00:00Z', '', NEW_YORK, '2024-01-05T12:00:00Z'],
    ['', '', NEW_YORK, '2024-07-01T03:05:09Z'],
    ['2024-01-05', '12:00', 'Mars/Base', 'Invalid date'],
    ['2024-01-05', '12:00', '', undefined],
  ])('%s %s in %s', (date, time, zone, expected) => {
    expect(convertToUtc(date, time, zone)).toBe(expected);
  });

  it('also gives a format or a record', () => {
    expect(convertToUtc('2024-01-05', '19:30', NEW_YORK, '', 'MM/DD HH:mm')).toBe('01/06 00:30');
    expect(convertToUtc('2024-01-05', '19:30', NEW_YORK, 'object')).toEqual({
      date: '2024-01-06',
      time: '00:30:00',
    });
    expect(zonedDateTimeToUtc('01/05/2024', '19:30:00', NEW_YORK)).toEqual(
      new Date('2024-01-06T00:30:00Z'),
    );
    expect(zonedDateTimeToUtc('01/05/2024', '02:30 PM', NEW_YORK)).toEqual(
      new Date('2024-01-05T19:30:00Z'),
    );
    // A time is required here, whereas convertToUtc reads a date without one as midnight.
    expect(zonedDateTimeToUtc('01/05/2024', '', NEW_YORK)).toBeUndefined();
  });
});

// With a blank date or zone the answer is the current time in a fixed 12-hour format, whatever
// format is passed: 13:05:09 in Sydney appears as 01:05:09.
it.each([
  ['2024-07-01', '03:00:00', NEW_YORK, '2024-06-30 23:00:00'],
  ['2024-07-01T03:00:00Z', '', 'Asia/Kolkata', '2024-07-01 08:30:00'],
  ['2024-07-01 04:00:00', '', NEW_YORK, '2024-07-01 00:00:00'],
  ['', '', NEW_YORK, '06/30/2024 11:05:09'],
  ['2024-07-01', '03:00:00', '', '07/01/2024 01:05:09'],
])('UTC %s %s is shown in "%s" as %s', (date, time, zone, expected) => {
  expect(convertUtcToZone(date, time, zone, FULL)).toBe(expected);
});

// A blank date is invalid here and doesn't mean now. In the London row summer time has begun that
// same night, so 09:00:30 is 08:00:30 in UTC and 04:00:30 in New York.
it.each([
  ['2024-01-05', '20:00', NEW_YORK, 'Asia/Kolkata', '2024-01-06 06:30:00'],
  ['2024-03-31', '09:00:30', 'Europe/London', NEW_YORK, '2024-03-31 04:00:30'],
  ['2024-01-05', '02:30 PM', NEW_YORK, 'UTC', '2024-01-05 19:30:00'],
  ['2024-01-05', '02:30 or so', NEW_YORK, 'UTC', 'Invalid date'],
  ['', '10:05', NEW_YORK, 'UTC', 'Invalid date'],
])('%s %s goes from %s to %s', (date, time, from, to, expected) => {
  expect(convertBetweenZones(date, time, from, to, FULL)).toBe(expected);
});

// Both texts are turned into UTC before they are compared, and a blank second one becomes the set
// time: 23:00 in New York is 03:00 in UTC, before 03:05:09. Without a zone neither can be
// converted, which gives false.
it.each([
  // It is 23:05 on 30 June in New York.
  ['2024-06-30 23:00:00', '', NEW_YORK, true],
  ['2024-06-30 23:10:00', '', NEW_YORK, false],
  ['2024-07-01 08:30:00', '', 'Asia/Kolkata', true],
  ['2024-07-01 08:40:00', '', 'Asia/Kolkata', false],
  ['2024-10-05 16:10:00', '2024-10-05 16:40:00', 'UTC', true],
  ['2024-10-05 16:40:00', '2024-10-05 16:10:00', 'UTC', false],
  ['2024-06-30 23:00:00', '', '', false],
])('%s is before "%s" in %s: %s', (a, b, zone, expected) => {
  expect(isBeforeInZone(a, b, zone)).toBe(expected);
});
