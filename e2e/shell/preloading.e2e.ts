/*
 * Compares what the browser fetches with what the build holds, to show that preloading brings the
 * areas of the app but not its heavy libraries. Built files are recognised by words in their code,
 * and the requests of the page are then matched with them by file name. The second test takes the
 * calendar's library, which is fetched after a sign-in, and tells fetching from running by the
 * styles that running adds.
 */
import { readFileSync, readdirSync } from 'node:fs';
import { basename, join } from 'node:path';
import { appBuild } from '../../scripts/folders.mjs';
import { preloadAreas } from '../support/preloading';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';

/** Words that only the code of each has. */
const heavy = {
  calendar: 'calendar-more in-row',
  'PDF reader': 'InvalidPDFException',
  'emoji table': 'grinning face with big eyes',
  'identity client': 'okta-auth-js/',
};
const pages = ['app-chat-page', 'app-create-visit', 'app-field-box', 'app-appointment-booking'];

/**
 * Finds the built scripts by content. An empty result fails at once: if a library's words had left
 * the build, the check that it was not fetched would pass without having looked at anything.
 */
function filesWith(words: string): string[] {
  const folder = join(appBuild, 'browser');
  const files = readdirSync(folder).filter(
    (name) => /^(main|chunk)-.*js$/.test(name) && readFileSync(join(folder, name)).includes(words),
  );
  expect(files, words).not.toEqual([]);
  return files;
}

test('preloading brings every area, and none of the heavy libraries', async ({ page }) => {
  const fetched: string[] = [];
  page.on('request', (request) => fetched.push(new URL(request.url()).pathname));
  const hasFetched = (words: string) =>
    filesWith(words).some((name) => fetched.some((path) => basename(path) === name));
  await preloadAreas(page);
  await page.addInitScript(() => {
    // The service worker is registered when preloading has ended.
    navigator.serviceWorker.register = () => {
      document.body.dataset['preloaded'] = 'true';
      // The promise never settles, so no worker is registered that could add requests of its own.
      return new Promise(() => undefined);
    };
  });
  await page.goto('/login');
  await expect(page.locator('body')).toHaveAttribute('data-preloaded', { timeout: 90_000 });

  // Comparing filtered lists with an empty one makes a failure name the areas or libraries
  // concerned.
  expect(pages.filter((name) => !hasFetched(name))).toEqual([]);
  expect(Object.entries(heavy).filter(([, words]) => hasFetched(words))).toEqual([]);
  expect(fetched.filter((path) => /^\/(assets\/(okta|pdf)\/|worker-)/.test(path))).toEqual([]);
});

test("after a sign-in the calendar's library is fetched, but not run", async ({
  page,
  platform,
}) => {
  const [file] = filesWith(heavy.calendar);
  // Waiting begins before the sign-in, because the file may be fetched before that returns.
  const fetched = page.waitForEvent('requestfinished', (request) => request.url().endsWith(file));
  await openSignedIn(page, platform, 'scheduler', '/schedule-center/visits/create-visit');
  await fetched;
  // Running it adds its styles.
  const styles = () => page.locator('head style').allTextContents();
  await page.evaluate(() => new Promise((idle) => requestIdleCallback(idle)));
  expect((await styles()).join()).not.toContain('.fc-classic');

  // Running the file by hand is the counter-check: the class appears now, so its absence above did
  // mean that the code had not run.
  await page.evaluate(async (url) => void (await import(url)), `/${file}`);
  expect((await styles()).join()).toContain('.fc-classic');
});
