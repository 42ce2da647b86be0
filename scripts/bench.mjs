import { ensureBrowser } from './browser.mjs';
import { emptyAppBuild } from './folders.mjs';
import { ensurePackages } from './packages.mjs';
import { run } from './run.mjs';

// Tells how quick the app is. Run it on a machine that does nothing else.

await ensurePackages();
if (!(await ensureBrowser())) {
  process.exit(1);
}
await run('node', ['scripts/build.mjs']);
await run('node', ['scripts/build-gallery.mjs']);
await run('ng', ['run', 'vorabel:empty-app', '--output-path', emptyAppBuild]);
await run('tsx', ['scripts/bench/main.mjs']);
