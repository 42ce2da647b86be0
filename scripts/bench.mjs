import { ensureBrowser } from './browser.mjs';
import { emptyAppBuild } from './folders.mjs';
import { ensurePackages } from './packages.mjs';
import { run, runAside } from './run.mjs';
import { sideBySide } from './side-by-side.mjs';
import { buildSteps } from './steps.mjs';

// Tells how quick the app is. Run it on a machine that does nothing else.
// `npm run bench -- chat lists` runs only those parts of `bench/main.mjs`.

await ensurePackages();
if (!(await ensureBrowser())) process.exit(1);
const failed = await sideBySide({
  ...buildSteps,
  'empty app': ['ng', ['run', 'vorabel:empty-app', '--output-path', emptyAppBuild]],
});
if (failed.length > 0) process.exit(1);

const main = 'scripts/bench/main.mjs';
const parts = process.argv.slice(2);
if (parts.length > 0) {
  await run('tsx', [main, ...parts]);
} else {
  // These take no times and mostly wait, so they run beside the others, with servers of their own.
  const untimed = runAside('tsx', [main, 'memory', 'delivery']);
  await run('tsx', [main, 'start', 'areas', 'chat', 'lists', 'calendar', 'fields']);
  const { code, output } = await untimed;
  console.log(output);
  process.exitCode = code;
}
