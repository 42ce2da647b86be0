import { addForm } from '../../local-platform/areas/forms/entries.ts';
import { linkPatientId } from '../../local-platform/areas/links/demo-links.ts';
import { itemLink } from '../../local-platform/areas/links/mail-link.ts';
import {
  atMost,
  coldVisit,
  figure,
  median,
  ofEmptyStart,
  ratio,
  timeTap,
  watchPreloading,
} from './measure.mjs';
import { slowly } from './slow-browser.mjs';

// How long people wait for their first pages, from an empty cache.

/** Single starts differ by a third. */
const rounds = 17;
/** People need some seconds to type a password, in which the app begins to preload. */
const typingTimeMs = 5000;
/** A task that takes longer than this can be felt. */
const longTaskMs = 50;

/** @param {import('./main.mjs').Bench} bench */
export async function measureStart({ browser, platform, startEmptyApp }) {
  const { username, password } = platform.account('nurse');
  const [empty, sizes, starts, signIns] = [[], [], [], []];
  const signIn = async (page) => {
    await page.waitForTimeout(typingTimeMs);
    await page.fill('#username', username);
    await page.press('#username', 'Enter');
    await page.fill('#password', password);
    return timeTap(page, '#signin', 'nav .tile', '.awaited');
  };
  for (let round = 0; round < rounds; round++) {
    empty.push(await startEmptyApp());
    await slowly(async () => {
      const { page, start, bytes } = await coldVisit(browser, platform.url, '#username');
      sizes.push(bytes / 1000);
      starts.push(start);
      // A sign-in takes long, so only every other round has one.
      if (round % 2 === 0) signIns.push(await signIn(page));
      await page.context().close();
    });
  }
  return [
    figure('first load of the empty app, compressed', empty[0].bytes / 1000, 'kB'),
    atMost('first load of the login page, compressed', median(sizes), 230, 'kB'),
    ratio('cold start to a usable login page', median(starts), ofEmptyStart(2.2, empty)),
    ratio('sign-in to a drawn home page', median(signIns), ofEmptyStart(0.65, empty)),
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
  const name = `longest wait of ${all.length} keystrokes during preloading`;
  return [atMost(name, Math.max(...all), longTaskMs)];
}

/** @param {import('./main.mjs').Bench} bench */
export async function measureLink({ browser, platform: { world, url } }) {
  const { id } = addForm(world, { recipientId: linkPatientId });
  const link = itemLink(world, world.person(linkPatientId), { flow: 'forms', itemId: id });
  const coldStart = async (...visit) => {
    const { page, start } = await slowly(() => coldVisit(browser, ...visit));
    await page.context().close();
    return start;
  };
  const [logins, links] = [[], []];
  for (let round = 0; round < rounds; round++) {
    logins.push(await coldStart(url, '#username'));
    // Each visit has a code sent, and nobody gets that many.
    world.codesAskedFor.clear();
    links.push(await coldStart(link, 'app-otp-input input'));
  }
  const goal = { times: 1.5, of: median(logins), called: "the login page's start" };
  return [ratio('cold link to a usable code field', median(links), goal)];
}
