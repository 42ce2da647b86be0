import { demoAccounts } from '../../local-platform/world/people.ts';

// How long people wait for a page, from an empty cache and on a slow processor.

const slowdown = 4;
/** People need some seconds to type a password, in which the app fetches its other areas. */
const typingTime = 5000;

const rounds = 5;

export const coldStart = 'cold start to a usable login page, ms';

/** What the figures are taken from: the app itself, and one of the same kit without content. */
const visits = {
  app: {
    firstPage: '#username',
    secondPage: 'nav .tile',
    /** Still to come on a page that is half drawn. */
    awaited: '.awaited',
    async prepare(page, platform) {
      const { username, password } = platform.world.person(demoAccounts.nurse);
      await page.fill('#username', username);
      await page.press('#username', 'Enter');
      await page.fill('#password', password);
    },
    goOn: '#signin',
  },
  emptyApp: {
    firstPage: 'a',
    secondPage: 'p',
    awaited: 'none',
    prepare: () => undefined,
    goOn: 'a',
  },
};

/**
 * @param {import('@playwright/test').Browser} browser
 * @param {import('../../local-platform/start.ts').RunningPlatform} app
 * @param {import('../../local-platform/start.ts').RunningPlatform} emptyApp
 */
export async function comparePages(browser, app, emptyApp) {
  const figures = { app: [], emptyApp: [] };
  // In turns, so that whatever else slows the machine slows both.
  for (let round = 0; round < rounds; round++) {
    figures.emptyApp.push(await visit(browser, emptyApp, visits.emptyApp));
    figures.app.push(await visit(browser, app, visits.app));
  }
  const row = (of, unit) => {
    const [own, empty] = [figures.app, figures.emptyApp].map((all) => median(all.map(of)) / unit);
    return {
      app: Math.round(own),
      'empty app': Math.round(empty),
      ratio: +(own / empty).toFixed(2),
    };
  };
  return {
    'first load, compressed, kB': row(({ bytes }) => bytes, 1000),
    [coldStart]: row(({ start }) => start, 1),
    'sign-in to a drawn home page, ms': row(({ next }) => next, 1),
    'memory of the page, MB': row(({ memory }) => memory, 1e6),
  };
}

export function median(values) {
  return values.toSorted((a, b) => a - b)[values.length >> 1];
}

/** One visit of somebody who was never there before. */
async function visit(browser, platform, app) {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 } });
  const page = await context.newPage();
  const session = await context.newCDPSession(page);
  let received = 0;
  session.on('Network.loadingFinished', ({ encodedDataLength }) => (received += encodedDataLength));
  await session.send('Network.enable');
  await session.send('Emulation.setCPUThrottlingRate', { rate: slowdown });

  await page.addInitScript(watchForPage);
  await page.goto(platform.url, { waitUntil: 'commit' });
  const start = await page.evaluate(([seen]) => pageIsUsable(seen, 'none'), [app.firstPage]);
  const bytes = received;

  await page.waitForTimeout(typingTime);
  await app.prepare(page, platform);
  const next = await page.evaluate(
    async ({ goOn, secondPage, awaited }) => {
      const pressed = performance.now();
      document.querySelector(goOn).click();
      return (await pageIsUsable(secondPage, awaited)) - pressed;
    },
    { goOn: app.goOn, secondPage: app.secondPage, awaited: app.awaited },
  );

  await page.waitForTimeout(1000);
  await session.send('HeapProfiler.collectGarbage');
  const heap = await session.send('Runtime.getHeapUsage');
  await context.close();
  return { bytes, start, next, memory: heap.usedSize + heap.embedderHeapUsedSize };
}

/** In the page, before anything else: tells when a page can be seen and touched. */
export function watchForPage() {
  globalThis.pageIsUsable = async (seen, awaited) => {
    for (;;) {
      await new Promise(requestAnimationFrame);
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
