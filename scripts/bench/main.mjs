import { startPlatform } from '../../local-platform/start.ts';
import { appBuild, emptyAppBuild, galleryBuild } from '../folders.mjs';
import { measureAreas, measureRounds } from './areas.mjs';
import { measureCalendar } from './calendar.mjs';
import { measureChat, measureDelivery, measureSwitches } from './chat.mjs';
import { measureFields } from './fields.mjs';
import { measureLists } from './lists.mjs';
import { coldVisit } from './measure.mjs';
import { launchBrowser, slowly } from './slow-browser.mjs';
import { measureLink, measurePreloading, measureStart } from './start.mjs';

/**
 * @typedef {object} Bench what each measurement is given
 * @property {import('@playwright/test').Browser} browser
 * @property {import('../../local-platform/start.ts').RunningPlatform} platform with a fresh world
 * @property {string} galleryUrl
 * @property {() => Promise<{ start: number, bytes: number }>} startEmptyApp one cold start
 */

const parts = {
  start: [measureStart, measurePreloading, measureLink],
  areas: [measureAreas],
  chat: [measureChat],
  lists: [measureLists],
  calendar: [measureCalendar],
  fields: [measureFields],
  memory: [measureRounds, measureSwitches],
  delivery: [measureDelivery],
};

// One after the other: even the parts that take no times would disturb those that do.
const names = process.argv.length > 2 ? process.argv.slice(2) : Object.keys(parts);
if (names.some((name) => !(name in parts))) {
  throw new Error(`The parts are: ${Object.keys(parts).join(', ')}.`);
}

const browser = await launchBrowser();
const [emptyApp, gallery] = await Promise.all(
  [emptyAppBuild, galleryBuild].map((build) => startPlatform({ build })),
);

for (const name of names) {
  console.log(`\n${name}`);
  for (const measure of parts[name]) {
    const platform = await startPlatform({ build: appBuild });
    (await measure({ browser, platform, galleryUrl: gallery.url, startEmptyApp })).forEach(print);
    await platform.close();
  }
}

await browser.close();
await Promise.all([emptyApp, gallery].map((platform) => platform.close()));

async function startEmptyApp() {
  const { page, start, bytes } = await slowly(() => coldVisit(browser, emptyApp.url, 'a'));
  await page.context().close();
  return { start, bytes };
}

function print({ name, figure, goal = '', isMet }) {
  const verdict = isMet === undefined ? '' : isMet ? 'met' : 'MISSED';
  console.log(`  ${verdict.padEnd(7)}${name.padEnd(56)}${figure.padEnd(24)}${goal}`.trimEnd());
}
