import { addForm } from '../../local-platform/areas/forms/entries.ts';
import { linkPatientId } from '../../local-platform/areas/links/demo-links.ts';
import { itemLink } from '../../local-platform/areas/links/mail-link.ts';
import { atMost, coldVisit, figure, timeTap, watchPreloading } from './measure.mjs';
import { slowly } from './slow-browser.mjs';

// How long people wait for their first pages, from an empty cache.

/** People need some seconds to type a password, in which the app begins to preload. */
const typingTimeMs = 5000;

/** @param {import('./main.mjs').Bench} bench */
export function startTimes({ browser, platform }) {
  const { url, world } = platform;
  const { username, password } = platform.account('nurse');
  const { id } = addForm(world, { recipientId: linkPatientId });
  const link = itemLink(world, world.person(linkPatientId), { flow: 'forms', itemId: id });
  const openLogin = () => coldVisit(browser, url, '#username');
  const signIn = async () => {
    const { page } = await openLogin();
    await page.waitForTimeout(typingTimeMs);
    await page.fill('#username', username);
    await page.press('#username', 'Enter');
    await page.fill('#password', password);
    return { page, time: await timeTap(page, '#signin', 'nav .tile', '.awaited') };
  };
  const openLink = () => {
    // Each visit has a code sent, and nobody gets that many.
    world.codesAskedFor.clear();
    return coldVisit(browser, link, 'app-otp-input input');
  };
  return Object.entries({
    'cold start to a usable login page': openLogin,
    'sign-in to a drawn home page': signIn,
    'cold link to a usable code field': openLink,
  }).map(([name, measure]) => ({ name, prepare: async () => measure }));
}

/** @param {import('./main.mjs').Bench} bench */
export async function measureSizes({ browser, platform, startEmptyApp }) {
  const empty = await startEmptyApp();
  const login = await coldVisit(browser, platform.url, '#username');
  await Promise.all([empty, login].map(({ page }) => page.context().close()));
  return [
    figure('first load of the empty app, compressed', empty.bytes / 1000, 'kB'),
    atMost('first load of the login page, compressed', login.bytes / 1000, 230, 'kB'),
  ];
}

/**
 * Somebody types on the login page until all is preloaded: a few keys, a pause for thought in which
 * the app goes on, and a few keys again.
 * @param {import('./main.mjs').Bench} bench
 */
export async function measurePreloading({ browser, platform }) {
  const { page } = await slowly(() => coldVisit(browser, platform.url, '#username'));
  const preloading = watchPreloading(page);
  const waits = await page.evaluateHandle(() => {
    const all = [];
    addEventListener('keydown', ({ timeStamp }) => all.push(performance.now() - timeStamp), true);
    return all;
  });
  await page.focus('#username');
  await slowly(async () => {
    do {
      await page.keyboard.type('ruth', { delay: 120 });
      await page.waitForTimeout(2000);
    } while (!preloading.hasEnded());
  });
  const all = await waits.jsonValue();
  await page.context().close();
  return [figure(`longest wait of ${all.length} keystrokes during preloading`, Math.max(...all))];
}
