import { startPlatform } from '../../local-platform/start.ts';
import { appBuild } from '../folders.mjs';
import { median, takeTimes } from './measure.mjs';
import { partsNamed } from './parts.mjs';
import { launchBrowser } from './slow-browser.mjs';

// Times the build of another commit and that of this one in turn, with the same local platform:
// `compare.mjs COMMIT BUILD [PARTS]`.

/** More than a tenth slower is a fault. */
const tolerance = 1.1;
/** What is done within a frame is on the screen no later, and so short that it differs by chance. */
const frameMs = 1000 / 60;
const rounds = 3;
/** What seems to differ may be chance, so it is timed again, and counts only if it stays so. */
const repeats = 3;

const [commit, build, ...names] = process.argv.slice(2);
const parts = partsNamed(names).filter(([, { times }]) => times);
if (parts.length === 0) throw new Error('There are no times in these parts.');

const browser = await launchBrowser();
const slower = [];
printRow('', commit, 'now');
for (const [part, { times }] of parts) {
  console.log(part);
  const rows = await timeBoth(times);
  rows.forEach(report);
  slower.push(...rows.filter((row) => change(row) > tolerance).map(({ name }) => name));
}
await browser.close();

console.log(
  slower.length > 0
    ? `\nMore than a tenth slower than ${commit}: ${slower.join('; ')}.`
    : `\nNothing is more than a tenth slower than ${commit}.`,
);
process.exitCode = slower.length > 0 ? 1 : 0;

/** For each timing of a part its name, and all times of the other build and of this one. */
async function timeBoth(timingsOf) {
  const platforms = await Promise.all(
    [build, appBuild].map((folder) => startPlatform({ build: folder })),
  );
  const [before, now] = platforms.map((platform) => timingsOf({ browser, platform }));
  const rows = now.map((timing, place) => ({
    name: timing.name,
    timings: [ifItCanBe(before[place]), timing],
    times: [[], []],
  }));
  let unsure = rows;
  for (let turn = 0; turn <= repeats && unsure.length > 0; turn++) {
    const builds = [0, 1].map((one) => unsure.map(({ timings }) => timings[one]));
    const taken = await takeTimes(builds, rounds);
    for (const [place, { times }] of unsure.entries())
      times.forEach((all, one) => all.push(...taken[place][one]));
    unsure = unsure.filter((row) => Math.max(change(row), 1 / change(row)) > tolerance);
  }
  await Promise.all(platforms.map((platform) => platform.close()));
  return rows;
}

/** An older build may lack a page, or what tells that it has come. Then there is nothing to compare. */
function ifItCanBe({ name, prepare }) {
  const explain = (error) => {
    console.log(`  ${name} can't be timed in ${commit}: ${error.message.split('\n')[0]}`);
    return { time: NaN };
  };
  return {
    prepare: async () => {
      try {
        const measure = await prepare();
        return () => measure().catch(explain);
      } catch (error) {
        return async () => explain(error);
      }
    },
  };
}

function change({ times }) {
  const [before, now] = times.map(median);
  return Math.max(before, now) < frameMs ? 1 : now / before;
}

function report(row) {
  const [before, now] = row.times.map((all) => `${Math.round(median(all))} ms`);
  const percent = Math.round((change(row) - 1) * 100);
  if (Number.isNaN(percent)) return printRow(row.name, 'none', now);
  const verdict = change(row) > tolerance ? 'SLOWER' : '';
  printRow(row.name, before, now, `${percent > 0 ? '+' : ''}${percent} %`, verdict);
}

function printRow(name, before, now, percent = '', verdict = '') {
  const columns = [before, now, percent].map((each) => each.padStart(12)).join('');
  console.log(`  ${name.padEnd(46)}${columns}  ${verdict}`.trimEnd());
}
