/*
 * Checks with Playwright what a link makes the browser fetch before the visitor is verified, and
 * what happens when a script is lost. The first test reads just the build folder and opens no
 * page; the others load real links and hold back or abort scripts by route. chunksOf finds the
 * scripts by a component's tag, and the results are compared with the requested paths, so both
 * sides must be bare file names.
 */
import { readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { chunksOf } from '../../scripts/early-requests.mjs';
import { RoutePaths } from '../../src/app/core/constants/route-paths';
import { codesSent, dateField, expect, linkTo, test } from './link-steps';

const verificationCode = (build: string): string[] =>
  chunksOf(join(build, 'browser'), 'app-verify-appless');

// By the build's imports: in a browser the preloading of all areas would race with the test.
test('the verification page waits for no page that a link leads to', ({ build }) => {
  const needed = verificationCode(build);
  // An empty list would pass the loop below without proving anything.
  expect(needed.length).toBeGreaterThan(1);
  for (const page of [
    'appless-home',
    'messages',
    'chat-page',
    'view-forms',
    'view-document-page',
    'download',
    'user-consent',
  ]) {
    const [defining] = chunksOf(join(build, 'browser'), `app-${page}`);
    expect(defining, page).toBeDefined();
    expect(needed, page).not.toContain(defining);
  }
});

test("a link's code and texts come beside the app's own, and only once", async ({
  page,
  platform,
  build,
}) => {
  const fetched: string[] = [];
  page.on('request', (request) => fetched.push(basename(new URL(request.url()).pathname)));
  let arrive = () => {};
  const arrived = new Promise<void>((resolve) => (arrive = resolve));
  // The main script stays pending until arrive() runs, so whatever is requested meanwhile was not
  // asked for by the app.
  await page.route('**/main-*.js', (route) => arrived.then(() => route.continue()));
  const early = [...verificationCode(build), 'en.json'].sort();
  const fetchedOfThese = () => fetched.filter((name) => early.includes(name)).sort();

  await page.goto(linkTo(platform, RoutePaths.applessURLPathForm), { waitUntil: 'commit' });
  await expect.poll(fetchedOfThese).toEqual(early);
  arrive();
  await expect(dateField(page)).toBeVisible();
  // A second fetch after the start would put a name twice into the sorted list.
  expect(fetchedOfThese()).toEqual(early);
});

for (const path of [RoutePaths.applessURLPathDoc, RoutePaths.appLess]) {
  test(`${path} sends no code when what follows the check is lost`, async ({
    page,
    platform,
    build,
  }) => {
    await page.route('**/chunk-*.js', (route) => {
      // The chunk to lose is found by its content, so this identifier has to survive in the built
      // code.
      const code = readFileSync(join(build, 'browser', basename(route.request().url())));
      return code.includes('handleDirectFormNavigation') ? route.abort() : route.continue();
    });
    await page.goto(linkTo(platform, path));
    await expect(page.locator('main .notice')).toContainText('technical difficulties');
    expect(codesSent(platform)).toEqual([]);
  });
}
