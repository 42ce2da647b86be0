import { openSignedIn } from '../../e2e/support/session.ts';
import { addMinutes } from '../../local-platform/areas/visits/series.ts';
import { addVisit } from '../../local-platform/areas/visits/visits.ts';
import { median, ratio, slowDown } from './measure.mjs';

// A month of visits in other zones than the calendar's.

const rounds = 3;
const zones = ['America/Chicago', 'America/Denver', 'America/Los_Angeles'];

/** @param {import('./main.mjs').Bench} bench */
export async function measureCalendar({ browser, platform }) {
  const [few, many] = [[], []];
  for (let round = 0; round < rounds; round++) {
    few.push(await drawNextMonth(browser, platform, 300));
    many.push(await drawNextMonth(browser, platform, 1500));
  }
  const goal = { times: 2, of: median(few), called: 'one of 300' };
  return [ratio('a month of 1,500 visits is drawn', median(many), goal)];
}

/** From the list's last byte to the first frame that shows its entries. */
async function drawNextMonth(browser, platform, count) {
  const now = new Date();
  const second = new Date(Date.UTC(now.getUTCFullYear(), now.getUTCMonth() + 1, 2, 6));
  platform.world.visits = [];
  for (let place = 0; place < count; place++) {
    const minutes = (place % 26) * 1440 + ((place * 7) % 600);
    const start = addMinutes(second.toISOString().slice(0, 16), minutes);
    addVisit(platform.world, { start, timeZone: zones[place % zones.length] });
  }
  const context = await browser.newContext({
    baseURL: platform.url,
    viewport: { width: 390, height: 844 },
    serviceWorkers: 'block',
  });
  const page = await context.newPage();
  await openSignedIn(page, platform, 'nurse', '/schedule-center/visits');
  await page.locator('#timezone').selectOption('America/New_York');
  await page.locator('app-calendar .next').click({ trial: true });
  await page.waitForLoadState('networkidle');
  await slowDown(page);
  const time = await page.evaluate(async () => {
    performance.clearResourceTimings();
    document.querySelector('app-calendar .next').click();
    while (!document.querySelector('.calendar-more')) await new Promise(requestAnimationFrame);
    await new Promise((drawn) => setTimeout(drawn));
    const list = performance
      .getEntriesByType('resource')
      .findLast(({ name }) => name.includes('/visits?'));
    return performance.now() - list.responseEnd;
  });
  await context.close();
  return time;
}
