/*
 * Tests the test setup itself. Each entry of the list sends one request from inside a page, and
 * its test is expected to fail, since the platform fixture compares the recorded violations with
 * an empty list after the body.
 */
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { setDeviceTime } from './device-time';
import { expect, test } from './test';

const violations: [what: string, send: (api: string) => unknown][] = [
  ["an instruction of the app's to itself", (api) => fetch(api, { headers: { loader: '1' } })],
  ['a token in a wrong header', (api) => fetch(api, { headers: { authorizationtoken: 'abc' } })],
  ['an unknown token', (api) => fetch(api, { headers: { 'Authentication-Token': 'abc' } })],
  ['a cookie', () => ((document.cookie = 'a=b; path=/'), fetch('/'))],
];
for (const [what, send] of violations) {
  test(`a test fails when its page sends ${what}`, async ({ page, platform }) => {
    await page.goto('/assets/i18n/en.json');
    // Comes before `test.fail()`, so that a violation by merely opening the file counts as a real
    // failure.
    expect(platform.violations).toEqual([]);
    test.fail();
    // The browser refuses some of them by itself, after it has asked the server.
    const api = `http://api.localhost:${platform.port}/clinic/vorabel/v4/${ApiEndpoints.messageFormCount}`;
    await page.evaluate(send, api).catch(() => undefined);
  });
}

test('a test sets the zone and the clock of its device', async ({ page }) => {
  await setDeviceTime(page, { timeZone: 'Pacific/Auckland', now: '2027-01-01T20:00:00Z' });
  await page.goto('/assets/i18n/en.json');
  // Auckland is 13 hours ahead of UTC in January, so 20:00 on the 1st is 9:00 on the 2nd.
  expect(await page.evaluate(() => [new Date().getDate(), new Date().getHours()])).toEqual([2, 9]);
});
