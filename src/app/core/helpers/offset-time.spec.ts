/*
 * Moves times of day to the device's zone and back, with the device's offset given in minutes
 * except in the last test.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { convertTimeByOffset } from './offset-time';

afterEach(() => vi.unstubAllEnvs());

// In the first row 330 minutes are 5 whole hours and a half, so 9:00 moves by 5 + 4 hours and 30
// minutes to 18:30.
it.each([
  ['9:0', true, -4, 0, 330, '18:30'],
  ['9:0', true, -4, 0, -240, '09:00'],
  ['1:15', true, -4, 0, -420, '22:15'],
  ['23:45', true, -4, 0, 330, '09:15'],
  ['0:15', true, -3, 0, -210, '23:45'],
  ['9:0', true, -4, 5.5, -420, '18:30'],
  ['18:30', false, -4, 0, 330, '09:00'],
  ['23:45', false, -3, 0, -210, '00:15'],
])(
  'moves %s (to device: %s) between %s and %s/%s: %s',
  (time, to, zone, target, local, expected) => {
    expect(convertTimeByOffset(time, to, zone, target, local)).toBe(expected);
  },
);

it("takes the device's own offset when none is given", () => {
  vi.stubEnv('TZ', 'Asia/Kolkata');
  expect(convertTimeByOffset('9:0', true, -4)).toBe('18:30');
});
