import { atMost, figure, fling, median, percentile, phone, ratio, staticCopy } from './measure.mjs';
import { slowly } from './slow-browser.mjs';

// A list of 5,000 forms in the gallery.

const rounds = 3;

/** @param {import('./main.mjs').Bench} bench */
export async function measureLists({ browser, galleryUrl }) {
  const [searches, slowFrames, staticFrames] = [[], [], []];
  let gaps = 0;
  for (let round = 0; round < rounds; round++) {
    const context = await browser.newContext(phone);
    const page = await context.newPage();
    await page.goto(`${galleryUrl}/gallery/data-list/5000-rows`);
    await page.locator('#form-0').waitFor();
    for (const text of ['s', 'su', 's', '']) {
      searches.push(await slowly(() => page.evaluate(search, text)));
    }
    const live = await slowly(() => fling(page.locator('ion-content .inner-scroll').first(), 1));
    slowFrames.push(percentile(live.frames, 95));
    gaps += live.framesAtEnd;

    // Of the rows that the fling has passed: a copy of all 5,000 would be slower, and easier to match.
    const still = await staticCopy(page, 'app-data-list', 'overflow-y:auto');
    const { frames } = await slowly(() => fling(still.locator('main'), 1));
    staticFrames.push(percentile(frames, 95));
    await context.close();
  }
  const goal = { times: 2, of: median(staticFrames), called: 'a static page' };
  return [
    figure('keystroke in a search of 5,000 rows', median(searches)),
    ratio('frame while scrolling 5,000 rows, 95th percentile', median(slowFrames), goal),
    atMost('frames in which the rows ran out', gaps, 0, ''),
  ];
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
