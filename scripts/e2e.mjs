/*
 * Runs the browser tests with Playwright, once there are packages, a browser and both builds. A
 * build that is already there is taken as it is, so a change to the source shows here only after a
 * new build.
 */
import { existsSync } from 'node:fs';
import { resolve } from 'node:path';
import { ensureBrowser } from './browser.mjs';
import { appBuild, galleryBuild } from './folders.mjs';
import { hasWebKit } from './find-browser.mjs';
import { ensurePackages } from './packages.mjs';
import { root, run } from './run.mjs';
import { clearReport, reports } from './test-counts.mjs';

await ensurePackages();
if (!(await ensureBrowser())) {
  process.exit(1);
}
for (const [build, script] of [
  [appBuild, 'build'],
  [galleryBuild, 'build-gallery'],
]) {
  if (!existsSync(resolve(root, build, 'browser/index.html'))) {
    await run('node', [`scripts/${script}.mjs`]);
  }
}
if (!hasWebKit()) {
  console.log(
    'Left out: the tests in WebKit, the engine of iPhones. They need WebKitWebDriver and Xvfb (on ' +
      'Debian: "sudo apt-get install webkit2gtk-driver xvfb").',
  );
}
clearReport(reports.browser);
// The list goes to the console and the JSON to the file that the variable names.
await run('playwright', ['test', '--reporter=list,json', ...process.argv.slice(2)], {
  env: { PLAYWRIGHT_JSON_OUTPUT_FILE: reports.browser },
});
