import { existsSync } from 'node:fs';
import { resolve } from 'node:path';
import { ensureBrowser } from './browser.mjs';
import { ensurePackages } from './packages.mjs';
import { root, run } from './run.mjs';
import { clearReport, reports } from './test-counts.mjs';

await ensurePackages();
if (!(await ensureBrowser())) {
  process.exit(1);
}
if (!existsSync(resolve(root, process.env.DIST ?? 'dist', 'browser/index.html'))) {
  await run('node', ['scripts/build.mjs']);
}
clearReport(reports.browser);
await run('playwright', ['test', '--reporter=list,json', ...process.argv.slice(2)], {
  env: { PLAYWRIGHT_JSON_OUTPUT_FILE: reports.browser },
});
