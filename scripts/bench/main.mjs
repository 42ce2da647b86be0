/*
 * Runs the parts that partsNamed picks for the command line and prints a line per figure, with met
 * or MISSED where there is a goal. Each measure gets a platform of its own, so data added by one
 * doesn't reach the next; the browser, the empty app and the gallery are started once and shared.
 * Timings go through timeAll, while the functions in figures return their report lines themselves.
 */
import { startPlatform } from '../../local-platform/start.ts';
import { appBuild, emptyAppBuild, galleryBuild } from '../folders.mjs';
import { coldVisit, figure, median, ratio, takeTimes } from './measure.mjs';
import { partsNamed } from './parts.mjs';
import { launchBrowser } from './slow-browser.mjs';

/** Single starts differ by a third. */
const rounds = 9;

const parts = partsNamed(process.argv.slice(2));
const browser = await launchBrowser();
const [emptyApp, gallery] = await Promise.all(
  [emptyAppBuild, galleryBuild].map((build) => startPlatform({ build })),
);

// One after the other: even the parts that take no times would disturb those that do.
for (const [name, { times, figures = [] }] of parts) {
  console.log(`\n${name}`);
  for (const measure of [times && ((bench) => timeAll(times(bench))), ...figures]) {
    if (!measure) continue;
    const platform = await startPlatform({ build: appBuild });
    (await measure({ browser, platform, galleryUrl: gallery.url, startEmptyApp })).forEach(print);
    await platform.close();
  }
}

await browser.close();
await Promise.all([emptyApp, gallery].map((platform) => platform.close()));

function startEmptyApp() {
  return coldVisit(browser, emptyApp.url, 'a');
}

/** @param {import('./measure.mjs').Timing[]} timings */
async function timeAll(timings) {
  // prepare hands over startEmptyApp uncalled, so that the visit falls in the timed part.
  const emptyStart = { prepare: async () => startEmptyApp };
  const hasGoal = timings.some(({ emptyStarts }) => emptyStarts);
  const times = await takeTimes([hasGoal ? [...timings, emptyStart] : timings], rounds);
  const medians = times.map(([all]) => median(all));
  // The empty start was appended last, hence at(-1); if its median is 800 ms, an emptyStarts of
  // 0.5 allows 400 ms.
  return timings.map(({ name, emptyStarts }, place) =>
    emptyStarts
      ? ratio(name, medians[place], {
          times: emptyStarts,
          of: medians.at(-1),
          called: "the empty app's start",
        })
      : figure(name, medians[place]),
  );
}

function print({ name, figure: value, goal = '', isMet }) {
  const verdict = isMet === undefined ? '' : isMet ? 'met' : 'MISSED';
  console.log(`  ${verdict.padEnd(7)}${name.padEnd(56)}${value.padEnd(24)}${goal}`.trimEnd());
}
