import { anotherPage } from '../../e2e/chat-room/room-page.ts';
import { openSignedIn } from '../../e2e/support/session.ts';
import { skipStartStacks } from '../../e2e/support/start-stacks.ts';
import { dataInMemory } from '../../e2e/whole/heap.ts';
import { slowly } from './slow-browser.mjs';

// What all parts of the bench share.

/** A hard fling, in pixels a second. */
const flingSpeed = 5000;
/** The app begins to preload three seconds after its start, and pauses for less than this. */
const preloadPauseMs = 3500;
/** Then it does once, in idle moments, what would else slow a first opening. */
const warmUpMs = 5000;

export const phone = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true };

export const median = (values) => percentile(values, 50);

export function percentile(values, percent) {
  const sorted = values.toSorted((a, b) => a - b);
  return sorted[Math.min(sorted.length - 1, Math.floor((sorted.length * percent) / 100))];
}

const rounded = (value, unit) => `${+value.toFixed(value < 100 ? 1 : 0)} ${unit}`.trim();

/** A line of the report without a goal. */
export const figure = (name, value, unit = 'ms') => ({ name, figure: rounded(value, unit) });

export const atMost = (name, value, limit, unit = 'ms') => ({
  ...figure(name, value, unit),
  goal: `at most ${rounded(limit, unit)}`,
  isMet: value <= limit,
});

/** @param {{ times: number, of: number, called: string }} goal a multiple of another figure */
export const ratio = (name, value, { times, of, called }, unit = 'ms') => ({
  name,
  figure: `${rounded(value, unit)} = ${(value / of).toFixed(2)} x`,
  goal: `at most ${times} x ${called} (${rounded(of, unit)})`,
  isMet: value <= times * of,
});

/**
 * @typedef {object} Timing what people wait for
 * @property {string} name
 * @property {() => Promise<() => Promise<{ page: Page, time: number }>>} prepare opens a page, and
 * gives what is then to be timed
 * @property {number} [emptyStarts] the goal, in starts of the empty app
 * @typedef {import('@playwright/test').Page} Page
 */

/** As many pages as can wait side by side. */
const pagesAtOnce = 12;

/**
 * Times each build in turn, so that whatever else slows the machine slows them all.
 * @param {Timing[][]} builds the same timings for each build
 * @returns {Promise<number[][][]>} for each timing, the times of each build
 */
export async function takeTimes(builds, rounds) {
  const times = builds[0].map(() => builds.map(() => []));
  const turns = [];
  for (let round = 0; round < rounds; round++)
    for (const place of times.keys())
      for (const build of builds.keys())
        turns.push({ build: (build + round) % builds.length, place });
  while (turns.length > 0) {
    const next = turns.splice(0, pagesAtOnce);
    const measures = await Promise.all(
      next.map(({ build, place }) => builds[build][place].prepare()),
    );
    for (const [turn, { build, place }] of next.entries()) {
      const { page, time } = await slowly(measures[turn]);
      await page?.context().close();
      times[place][build].push(time);
    }
  }
  return times;
}

/** The visit of somebody who was never there before, until `seen` can be used. */
export async function coldVisit(browser, url, seen) {
  const page = await browser.newPage({ viewport: phone.viewport });
  const session = await page.context().newCDPSession(page);
  let bytes = 0;
  session.on('Network.loadingFinished', ({ encodedDataLength }) => (bytes += encodedDataLength));
  await session.send('Network.enable');
  await skipStartStacks(page);
  await page.addInitScript(watchForPage);
  await page.goto(url, { waitUntil: 'commit' });
  const time = await page.evaluate((selector) => pageIsUsable(selector), seen);
  return { page, time, bytes };
}

/** Tells from then on whether the page has stopped fetching code. */
export function watchPreloading(page) {
  let lastFetch = Date.now();
  page.on('request', (request) => {
    if (request.resourceType() === 'script') lastFetch = Date.now();
  });
  return { hasEnded: () => Date.now() - lastFetch > preloadPauseMs };
}

/** A phone on which somebody has looked at `path` while the app preloaded its other pages. */
export async function signedInPage({ browser, platform }, account, path) {
  const page = await anotherPage(browser, platform, phone);
  await page.addInitScript(watchForPage);
  await openSignedIn(page, platform, account, path);
  const preloading = watchPreloading(page);
  while (!preloading.hasEnded()) await page.waitForTimeout(100);
  // Pages that wait share the slow browser, so what they do ahead of time has to be over.
  await page.waitForTimeout(warmUpMs);
  return page;
}

/** From a tap until `seen` can be used, and nothing that matches `awaited` is still to come. */
export function timeTap(page, tapped, seen, awaited) {
  return page.evaluate(
    async ([button, ...signs]) => {
      const begin = startOpening();
      document.querySelector(button).click();
      return (await pageIsUsable(...signs)) - begin;
    },
    [tapped, seen, awaited],
  );
}

/** What the page holds on to once it has come to rest. */
export async function holdings(page) {
  await page.waitForTimeout(1000);
  const session = await page.context().newCDPSession(page);
  // The first collection only frees what holds the rest.
  for (let turn = 0; turn < 3; turn++) await session.send('HeapProfiler.collectGarbage');
  const { usedSize } = await session.send('Runtime.getHeapUsage');
  const { nodes, jsEventListeners } = await session.send('Memory.getDOMCounters');
  const data = (await dataInMemory(page)) / 1e6;
  return { heap: usedSize / 1e6, data, nodes, listeners: jsEventListeners };
}

/** The lines that compare two `holdings`: flat means within a tenth. */
export function stayFlat(occasion, after, before, called) {
  const goal = (name) => ({ times: 1.1, of: before[name], called });
  return [
    ratio(`heap after ${occasion}`, after.heap, goal('heap'), 'MB'),
    ratio('  of it, all but compiled code', after.data, goal('data'), 'MB'),
    ratio(`DOM nodes after ${occasion}`, after.nodes, goal('nodes'), ''),
    ratio(`listeners after ${occasion}`, after.listeners, goal('listeners'), ''),
  ];
}

/** The same element with the same styles, in the `main` of a page without any script. */
export async function staticCopy(page, selector, mainStyle) {
  const body = await page.locator(selector).evaluate((element, style) => {
    const head = [...document.querySelectorAll('style, link[rel=stylesheet], meta, base')];
    const markup = head.map(({ outerHTML }) => outerHTML).join('');
    return `<!doctype html><head>${markup}</head><main style="height:100vh;${style}">${element.outerHTML}`;
  }, mainStyle);
  const still = await page.context().newPage();
  await still.route('**/still', (route) => route.fulfill({ body, contentType: 'text/html' }));
  await still.goto(new URL('/still', page.url()).href);
  return still;
}

/**
 * Scrolls a box for some seconds, and looks at each frame.
 * @param {1 | -1} direction down or up
 */
export function fling(scroller, direction) {
  return scroller.evaluate(
    async (box, pixelsPerMs) => {
      const frames = [];
      let framesAtEnd = 0;
      await new Promise(requestAnimationFrame);
      let last = performance.now();
      for (const end = last + 4000; last < end;) {
        await new Promise(requestAnimationFrame);
        const now = performance.now();
        frames.push(now - last);
        box.scrollTop += pixelsPerMs * (now - last);
        last = now;
        if (Math.abs(box.scrollTop) + box.clientHeight >= box.scrollHeight - 1) framesAtEnd++;
      }
      if (box.scrollTop === 0) throw new Error('The list did not scroll.');
      return { frames, framesAtEnd };
    },
    (direction * flingSpeed) / 1000,
  );
}

/** In the page, before anything else: tells when a page can be seen and touched. */
function watchForPage() {
  // Chance would decide which opening has to clear what was left before it, for a tenth of its time.
  globalThis.startOpening = () => {
    globalThis.gc({ type: 'minor' });
    return performance.now();
  };
  globalThis.pageIsUsable = async (seen, awaited = 'none') => {
    for (const timeout = performance.now() + 60_000; ;) {
      await new Promise(requestAnimationFrame);
      if (performance.now() > timeout) throw new Error(`${seen} did not come.`);
      const element = document.querySelector(seen);
      if (!element?.checkVisibility({ opacityProperty: true })) continue;
      const { x, y, width, height } = element.getBoundingClientRect();
      const top = document.elementFromPoint(x + width / 2, y + height / 2);
      if (element.contains(top) && !document.querySelector(awaited)) break;
    }
    // The frame is on the screen when the next task runs.
    await new Promise((drawn) => setTimeout(drawn));
    return performance.now();
  };
}
