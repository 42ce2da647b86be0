// A list of 5,000 forms in the gallery, on a phone whose processor is four times slower than here.

const slowdown = 4;
const rounds = 5;
/** A hard fling, in pixels a second. */
const speed = 5000;

/**
 * @param {import('@playwright/test').Browser} browser
 * @param {string} url of a platform that serves the gallery
 * @returns {Promise<Record<string, number>>} milliseconds, and rows that the user missed
 */
export async function measureLists(browser, url) {
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
  });
  const page = await context.newPage();
  await page.goto(`${url}/gallery/data-list/5000-rows`);
  await page.locator('#form-0').waitFor();
  const session = await context.newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: slowdown });

  const searches = [];
  for (let round = 0; round < rounds; round++) {
    for (const text of ['s', 'su', 's', '']) searches.push(await page.evaluate(search, text));
  }
  const { frames, framesWithGap } = await page.evaluate(fling, speed);
  await context.close();
  return {
    'keystroke in a search of 5,000 rows, median ms': share(searches, 0.5),
    'keystroke, slowest of 20, ms': share(searches, 1),
    'frame while scrolling fast, median ms': share(frames, 0.5),
    'frame while scrolling fast, 95 of 100, ms': share(frames, 0.95),
    'frames with a row missing': framesWithGap,
  };
}

export function share(values, part) {
  const sorted = values.toSorted((a, b) => a - b);
  return Math.round(sorted[Math.min(sorted.length - 1, Math.floor(sorted.length * part))]);
}

/** In the page: from the keystroke until the new rows are on the screen. */
async function search(text) {
  const field = document.querySelector('input');
  const start = performance.now();
  field.value = text;
  field.dispatchEvent(new Event('input'));
  await new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn)));
  const time = performance.now() - start;
  await new Promise((rested) => setTimeout(rested, 200));
  return time;
}

/** In the page: scrolls for some seconds, and looks at each frame. */
async function fling(pixelsPerSecond) {
  const box = await document.querySelector('ion-content').getScrollElement();
  const list = document.querySelector('app-data-list ul');
  const frames = [];
  let framesWithGap = 0;
  let last = performance.now();
  for (const end = last + 4000; last < end;) {
    await new Promise(requestAnimationFrame);
    const now = performance.now();
    frames.push(now - last);
    box.scrollTop += (pixelsPerSecond * (now - last)) / 1000;
    last = now;
    if (list.getBoundingClientRect().bottom < innerHeight) framesWithGap++;
  }
  return { frames, framesWithGap };
}
