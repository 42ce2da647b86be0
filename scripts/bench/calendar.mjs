import { addMinutes } from '../../local-platform/areas/visits/series.ts';
import { addVisit } from '../../local-platform/areas/visits/visits.ts';
import { median, ratio, signedInPage } from './measure.mjs';
import { slowly } from './slow-browser.mjs';

// A month of visits in other zones than the calendar's.

const rounds = 5;
const zones = ['America/Chicago', 'America/Denver', 'America/Los_Angeles'];

/** @param {import('./main.mjs').Bench} bench */
export async function measureCalendar(bench) {
  bench.platform.world.visits = [];
  const [few, many] = [[], []];
  const pages = await Promise.all(Array.from({ length: 2 * rounds }, () => calendarPage(bench)));
  for (let round = 0; round < rounds; round++) {
    few.push(await drawNextMonth(pages.pop(), bench.platform, 300));
    many.push(await drawNextMonth(pages.pop(), bench.platform, 1500));
  }
  const goal = { times: 2, of: median(few), called: 'one of 300' };
  return [ratio('a month of 1,500 visits is drawn', median(many), goal)];
}

/** Preloading has ended, or its pieces would fall into some of the drawings. */
async function calendarPage(bench) {
  const page = await signedInPage(bench, 'nurse', '/schedule-center/visits');
  await page.locator('#timezone').selectOption('America/New_York');
  return page;
}

/** From the list's last byte to the first frame that shows its entries. */
async function drawNextMonth(page, platform, count) {
  const now = new Date();
  const second = new Date(Date.UTC(now.getUTCFullYear(), now.getUTCMonth() + 1, 2, 6));
  platform.world.visits = [];
  for (let place = 0; place < count; place++) {
    const minutes = (place % 26) * 1440 + ((place * 7) % 600);
    const start = addMinutes(second.toISOString().slice(0, 16), minutes);
    addVisit(platform.world, { start, timeZone: zones[place % zones.length] });
  }
  await page.locator('app-calendar .next').click({ trial: true });
  const draw = async () => {
    performance.clearResourceTimings();
    document.querySelector('app-calendar .next').click();
    while (!document.querySelector('.calendar-more')) await new Promise(requestAnimationFrame);
    await new Promise((drawn) => setTimeout(drawn));
    const list = performance
      .getEntriesByType('resource')
      .findLast(({ name }) => name.includes('/visits?'));
    return performance.now() - list.responseEnd;
  };
  const time = await slowly(() => page.evaluate(draw));
  await page.context().close();
  return time;
}
