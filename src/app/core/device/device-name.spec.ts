/*
 * Runs `deviceName` over sample user agents, some of which name several browsers, so the order of
 * its patterns is tested too.
 */
import { deviceName } from './device-name';

/**
 * Rows for different browsers share this part, so it must not decide the name.
 */
const webkit = 'AppleWebKit/537.36 (KHTML, like Gecko)';

it.each([
  [`Mozilla/5.0 (iPhone; CPU iPhone OS 17_0 like Mac OS X) ${webkit} Mobile/15E148`, 'iPhone'],
  [
    `Mozilla/5.0 (Linux; Android 14; Pixel 8) ${webkit} Chrome/126.0 Mobile Safari/537.36`,
    'Android',
  ],
  [`Mozilla/5.0 (Windows NT 10.0) ${webkit} Chrome/126.0 Safari/537.36 Edg/126.0`, 'Edge'],
  [`Mozilla/5.0 (Macintosh) ${webkit} Chrome/126.0 Safari/537.36`, 'Chrome'],
  [`Mozilla/5.0 (Macintosh) ${webkit} Version/17.0 Safari/605.1.15`, 'Safari'],
  ['curl/8.5', 'Unknown'],
])('finds in %s the name %s', (userAgent, name) => {
  expect(deviceName(userAgent)).toBe(name);
});
