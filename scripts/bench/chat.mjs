import { writeThroughCuts } from '../../e2e/chat-room/delivery-run.ts';
import {
  anotherPage,
  enterRoom,
  loadAllPages,
  redrawsWhileTyping,
} from '../../e2e/chat-room/room-page.ts';
import { openSignedIn } from '../../e2e/support/session.ts';
import { addRoom } from '../../local-platform/areas/messaging/builders.ts';
import { demoAccounts } from '../../local-platform/world/people.ts';
import { share } from './lists.mjs';
import { median, watchForPage } from './pages.mjs';

// A chat of 2,000 messages on a phone whose processor is four times slower than here.

const slowdown = 4;
const rounds = 5;
const switches = 30;
/** A hard fling, in pixels a second. */
const speed = 5000;
/** People look at their inbox for a moment, in which the app fetches its other pages. */
const readingTime = 12_000;

const inbox = '/message-center/messages/active';
const lastRow = '.group:last-child app-message-row:last-child';

/**
 * @param {import('@playwright/test').Browser} browser
 * @param {import('../../local-platform/start.ts').RunningPlatform} platform
 * @param {number} emptyStart the empty app's cold start in this run, in milliseconds
 */
export async function measureChat(browser, platform, emptyStart) {
  const [long, other] = [2000, 40].map((length) => addRoom(platform.world, {}, talk(length)));

  const openings = [];
  for (let round = 0; round < rounds; round++) {
    const { page } = await openInbox(browser, platform);
    openings.push(await page.evaluate(open, [long.id, lastRow]));
    await page.context().close();
  }

  const { page, session } = await openInbox(browser, platform);
  const visit = async (count) => {
    for (let turn = 0; turn < count; turn++) {
      await page.evaluate(open, [(turn % 2 ? other : long).id, lastRow]);
      await page.locator('app-chat-page #footer-back').click();
      await page.locator('app-chat-page').waitFor({ state: 'detached' });
    }
    return holdings(page, session);
  };
  // The first visits load and compile code.
  const before = await visit(10);
  const after = await visit(switches);

  await page.evaluate(open, [long.id, lastRow]);
  await session.send('Emulation.setCPUThrottlingRate', { rate: 1 });
  await loadAllPages(page);
  const patient = await anotherPage(browser, platform);
  await enterRoom(patient, platform, 'patient', long);
  await page.locator(`${lastRow} .read`).waitFor();
  const redraws = await redrawsWhileTyping(page, patient);
  await patient.context().close();

  const frames = await scrollFrames(page, session);
  const still = await staticCopy(page);
  const stillFrames = await scrollFrames(still, await still.context().newCDPSession(still));
  await page.context().close();

  const flat = (name) => ({ measured: after[name], goal: `about ${before[name]}` });
  return {
    'tap to the last row of 2,000, first time, ms': {
      measured: Math.round(median(openings)),
      goal: `at most ${Math.round(emptyStart / 2)}`,
    },
    'frame while scrolling all 2,000, 95 of 100, ms': {
      measured: share(frames, 0.95),
      goal: `at most ${2 * share(stillFrames, 0.95)}`,
    },
    'changes to rows while both sides type': { measured: redraws, goal: '0' },
    [`heap after ${switches} room switches, MB`]: flat('heap'),
    'elements after them': flat('nodes'),
    'listeners after them': flat('jsEventListeners'),
  };
}

/** Ends the run with an error when a message is lost, doubled, out of order or left at Sending. */
export async function measureDelivery(browser, platform) {
  const cuts = 100;
  const nurse = await anotherPage(browser, platform);
  const patient = await anotherPage(browser, platform);
  const { messages, resent } = await writeThroughCuts(platform, { nurse, patient }, cuts);
  await Promise.all([nurse, patient].map((page) => page.context().close()));
  return {
    'cut connections': cuts,
    'messages that the server and both screens hold once, in order': messages,
    'sent again after a cut': resent,
  };
}

function talk(length) {
  const texts = [
    'Thank you.',
    'The pump beeps every few minutes since this morning, and the display shows a code.',
    'It says <b>AIR IN LINE</b>.<br>See www.larkfield.org/pump for the steps.',
  ];
  return Array.from({ length }, (_, place) => ({
    fromId: place % 2 ? demoAccounts.nurse : demoAccounts.patient,
    text: texts[place % texts.length],
  }));
}

async function openInbox(browser, platform) {
  const page = await anotherPage(browser, platform, { hasTouch: true, isMobile: true });
  await page.addInitScript(watchForPage);
  await openSignedIn(page, platform, 'nurse', inbox);
  await page.waitForTimeout(readingTime);
  const session = await page.context().newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
  return { page, session };
}

/** In the page: from the tap on a thread until its last row can be seen and touched. */
async function open([roomId, seen]) {
  const thread = document.querySelector(`#goto-chat-page-${roomId}`);
  const tapped = performance.now();
  (thread.querySelector('button') ?? thread).click();
  return (await pageIsUsable(seen, 'none')) - tapped;
}

async function holdings(page, session) {
  await page.waitForTimeout(1000);
  await session.send('HeapProfiler.collectGarbage');
  await session.send('HeapProfiler.collectGarbage');
  const { usedSize } = await session.send('Runtime.getHeapUsage');
  return { heap: +(usedSize / 1e6).toFixed(1), ...(await session.send('Memory.getDOMCounters')) };
}

/** The same rows with the same styles, on a page without any script. */
async function staticCopy(page) {
  const body = await page.evaluate(() => {
    const styles = [...document.querySelectorAll('style, link[rel=stylesheet], meta, base')];
    const parts = [...styles, document.querySelector('app-message-list')];
    const [list, ...head] = parts.map((element) => element.outerHTML).reverse();
    return `<!doctype html><head>${head.reverse().join('')}</head><body style="display:flex">${list}`;
  });
  const still = await page.context().newPage();
  await still.route('**/still', (route) => route.fulfill({ body, contentType: 'text/html' }));
  await still.goto('/still');
  return still;
}

async function scrollFrames(page, session) {
  await page.bringToFront();
  await session.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
  return page.getByRole('log').evaluate(async (list, pixelsPerSecond) => {
    const frames = [];
    await new Promise(requestAnimationFrame);
    let last = performance.now();
    for (const end = last + 4000; last < end;) {
      await new Promise(requestAnimationFrame);
      const now = performance.now();
      frames.push(now - last);
      list.scrollTop -= (pixelsPerSecond * (now - last)) / 1000;
      last = now;
    }
    if (list.scrollTop === 0) throw new Error('The list did not scroll.');
    return frames;
  }, speed);
}
