/*
 * Times how long the calendar takes to show a month full of visits, with 300 and with 1,500 of
 * them. The page is opened and set to New York time in prepare, outside the measurement. The timed
 * part then swaps the platform's visits for new ones in the following month and pages the calendar
 * on to it.
 */
import { addMinutes } from '../../local-platform/areas/visits/series.ts';
import { addVisit } from '../../local-platform/areas/visits/visits.ts';
import { signedInPage } from './measure.mjs';

// A month of visits in other zones than the calendar's.

const zones = ['America/Chicago', 'America/Denver', 'America/Los_Angeles'];

/** @param {import('./main.mjs').Bench} bench */
export function calendarTimes(bench) {
  return [300, 1500].map((count) => ({
    name: `a month of ${count} visits is drawn`,
    prepare: async () => {
      const page = await signedInPage(bench, 'nurse', '/schedule-center/visits');
      await page.locator('#timezone').selectOption('America/New_York');
      return async () => ({ page, time: await drawNextMonth(page, bench.platform, count) });
    },
  }));
}

/** From the list's last byte to the first frame that shows its entries. */
async function drawNextMonth(page, platform, count) {
  const now = new Date();
  const second = new Date(Date.UTC(now.getUTCFullYear(), now.getUTCMonth() + 1, 2, 6));
  platform.world.visits = [];
  for (let place = 0; place < count; place++) {
    // Spreads the starts over 26 days and the ten hours from 06:00: place 27 gives 1440 + 189
    // minutes, which is 09:09 on the 3rd.
    const minutes = (place % 26) * 1440 + ((place * 7) % 600);
    const start = addMinutes(second.toISOString().slice(0, 16), minutes);
    addVisit(platform.world, { start, timeZone: zones[place % zones.length] });
  }
  await page.locator('app-calendar .next').click({ trial: true });
  return page.evaluate(async () => {
    // With the earlier entries gone, findLast can only pick a request recorded from here on.
    performance.clearResourceTimings();
    document.querySelector('app-calendar .next').click();
    while (!document.querySelector('.calendar-more')) await new Promise(requestAnimationFrame);
    await new Promise((drawn) => setTimeout(drawn));
    const list = performance
      .getEntriesByType('resource')
      .findLast(({ name }) => name.includes('/visits?'));
    return performance.now() - list.responseEnd;
  });
}
