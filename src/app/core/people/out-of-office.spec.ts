/*
 * Pins the zone and the clock to a summer noon, then compares what getOutOfOfficeStatus says about
 * periods before, around and after it, and about records that are blank or ended.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { getOutOfOfficeStatus } from './out-of-office';

beforeEach(() => {
  // The periods carry no offset, so the zone decides which instant they mean; at -04:00 the clock
  // below reads 12:00 there.
  vi.stubEnv('TZ', 'America/New_York');
  vi.useFakeTimers({ now: new Date('2024-07-01T12:00:00-04:00') });
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

const HOUR = 3_600_000;

// Both ends belong to the period: from 12:00 to 12:00 the status is true, yet both times are null
// because neither moment is still ahead. A blank end leaves that side open.
it.each([
  ['2024-07-01 11:00:00', '2024-07-01 13:00:00', true, null, HOUR],
  ['2024-07-01 12:00:00', '2024-07-01 12:00:00', true, null, null],
  ['2024-07-01 13:00:00', '2024-07-01 14:00:00', false, HOUR, 2 * HOUR],
  ['2024-07-01 10:00:00', '2024-07-01 11:00:00', false, null, null],
  ['2024-07-01 13:00:00', '', false, HOUR, null],
  ['', '2024-07-01 13:00:00', true, null, HOUR],
  ['', '2024-07-01 11:00:00', false, null, null],
  [undefined, undefined, true, null, null],
])('from %s to %s: %s', (startDateTime, endDateTime, status, toStart, toEnd) => {
  expect(getOutOfOfficeStatus({ startDateTime, endDateTime })).toMatchObject({
    status,
    timeToStartOutOfOfficeInfo: toStart,
    timeToEndOutOfOfficeInfo: toEnd,
  });
});

it('shows the message and colour of an absence, and nothing once it has ended', () => {
  expect(getOutOfOfficeStatus({ isOutOfOffice: true, message: 'Back soon' })).toMatchObject({
    message: 'Back soon',
    color: '#f9081a',
  });
  expect(getOutOfOfficeStatus({ isOutOfOffice: false, message: ' ' })).toMatchObject({
    message: 'LABELS.OUT_OF_OFFICE',
    color: '#818080',
  });
  expect(getOutOfOfficeStatus({ isOutOfOffice: true, endDatePassed: true })).toEqual({
    status: false,
  });
  for (const nothing of [null, {}]) {
    expect(getOutOfOfficeStatus(nothing)).toEqual({ status: false });
  }
});
