import { ensureBrowser } from './browser.mjs';
import { emptyAppBuild } from './folders.mjs';
import { ensurePackages } from './packages.mjs';
import { run } from './run.mjs';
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

await run('tsx', ['scripts/bench/main.mjs', ...process.argv.slice(2)]);
