/*
 * Watches how the app starts: at an unknown address, while its files or texts are late, and with
 * how many bytes. Several tests hold requests at a route until a promise is resolved, look at what
 * is shown meanwhile, and then let them through. The test of the size works from the page's own
 * clock and the timings of the requests instead.
 */
import { join } from 'node:path';
import type { Request } from '@playwright/test';
import { chunksOf } from '../../scripts/early-requests.mjs';
import { openSignedIn } from '../support/session';
import { signIn } from '../support/sign-in';
import { expect, test } from '../support/test';

test('starts at any address of the app and knows its build', async ({ page, request }) => {
  await page.goto('/some/page');
  await expect(page.locator('ion-router-outlet').first()).toBeAttached();
  await expect(page.getByText('Please wait...')).toHaveCount(0);

  const build = await (await request.get('/assets/build-info.json')).json();
  expect(build).toMatchObject({ hash: expect.stringMatching(/^[0-9a-f]{9}$/) });
});

test('shows the loader until the first page has arrived', async ({ page }) => {
  // A placeholder for the compiler. The function given to the promise runs at once, so `arrive` is
  // the real resolver before any request can be held.
  let arrive = () => {};
  const arrived = new Promise<void>((resolve) => (arrive = resolve));
  // The frame of the app and the login page are one file; other pages come in files of their own.
  await page.route('**/chunk-*.js', (route) => arrived.then(() => route.continue()));
  await page.goto('/forgot-password');
  await expect(page.locator('ion-app')).toBeAttached();
  await expect(page.getByText('Please wait...')).toBeVisible();

  arrive();
  await expect(page.getByRole('textbox').first()).toBeVisible();
  await expect(page.getByText('Please wait...')).toHaveCount(0);
});

test('loads little before the user can sign in', async ({ page }) => {
  const finished: Request[] = [];
  page.on('requestfinished', (request) => finished.push(request));
  await page.addInitScript(() => {
    // A look from the test could come late, and count what was fetched meanwhile.
    const watch = new MutationObserver(() => {
      if (!document.querySelector('input')) return;
      // Written to the root element as data-field-at, which the test's locator waits for. It is
      // the time in milliseconds since 1970, as is the start time of a request.
      document.documentElement.dataset['fieldAt'] = String(Date.now());
      watch.disconnect();
    });
    // Watches the whole document from before the app's scripts run, so the first field is noticed
    // wherever it is added.
    watch.observe(document, { childList: true, subtree: true });
  });
  await page.goto('/');
  const root = page.locator('html[data-field-at]');
  // Reading the attribute waits until the element matches, that is until a field has been shown.
  const shownAt = Number(await root.getAttribute('data-field-at'));

  // What is fetched ahead for later pages comes soon after, and doesn't count.
  const loaded = finished.filter((request) => {
    // The end is counted from the start, so the two are added. With a start of 1000 and an end of
    // 40, a request is done at 1040 and doesn't count for a field shown at 1030.
    const { startTime, responseEnd } = request.timing();
    return startTime + responseEnd <= shownAt;
  });
  const sizes = await Promise.all(loaded.map((request) => request.sizes()));
  const total = sizes.reduce((sum, { responseBodySize }) => sum + responseBodySize, 0);
  // The addresses are the message of a failure, so it shows which files made up the sum.
  expect(total, loaded.map((request) => request.url()).join('\n')).toBeLessThan(250_000);
});

test("signs in on the login page's own texts, and shows no area before the rest", async ({
  page,
  platform,
}) => {
  let arrive = () => {};
  const arrived = new Promise<void>((resolve) => (arrive = resolve));
  // Holds the full texts alone; the login page has to manage without them.
  await page.route('**/i18n/en.json', (route) => arrived.then(() => route.continue()));
  const homeCode = page.waitForResponse(async (response) =>
    /chunk-/.test(response.url())
      ? (await response.text()).includes('LABELS.ABOUT_SCHEDULE')
      : false,
  );
  await signIn(page, platform.account('nurse'));
  // Once it has run, nothing but the texts is missing.
  await page.evaluate(async (url) => void (await import(url)), (await homeCode).url());
  await page.evaluate(() => new Promise((idle) => requestIdleCallback(idle)));
  await expect(page).toHaveURL(/login/);
  // Looks for keys shown in place of their texts: 'LABELS.ABOUT_SCHEDULE' would match, ordinary
  // words would not.
  await expect(page.locator('body')).not.toContainText(/[A-Z]{4,}\.[A-Z_]{2,}/);

  arrive();
  await expect(page.getByText('By day, week and month')).toBeVisible();
});

test('a tap on the menu that comes before its code opens it', async ({ page, platform, build }) => {
  let arrive = () => {};
  const arrived = new Promise<void>((resolve) => (arrive = resolve));
  // Takes the file from the build under test, because its name is not fixed.
  const [menuCode] = chunksOf(join(build, 'browser'), 'app-menu');
  await page.route(`**/${menuCode}`, (route) => arrived.then(() => route.continue()));
  await openSignedIn(page, platform, 'nurse');
  // The tap falls while that file is held. The menu has to open from this one tap, as the test
  // makes no other.
  await page.getByRole('button', { name: 'Menu' }).click();
  arrive();
  await expect(page.getByRole('button', { name: 'Sign out' })).toBeInViewport();
});
