import { ensureBrowser } from './browser.mjs';
import { ensurePackages } from './packages.mjs';
import { ended, start } from './run.mjs';
import { sideBySide } from './side-by-side.mjs';
import { buildSteps, lintSteps, typeSteps, unitSteps } from './steps.mjs';
import { clearReport, countTests, reports } from './test-counts.mjs';

await ensurePackages();
Object.values(reports).forEach(clearReport);

const failed = await sideBySide({ ...lintSteps(), ...typeSteps, ...unitSteps, ...buildSteps });
if (failed.length === 0 && !(await ensureBrowser())) {
  failed.push('finding a browser');
}
if (failed.length === 0 && (await ended(start('node', ['scripts/e2e.mjs']))) !== 0) {
  failed.push('browser tests');
}

const counts = countTests();
if (counts.passed === 0) {
  failed.push('finding any test');
}
if (failed.length > 0) {
  console.log(`\nStopped, because this failed: ${failed.join(', ')}`);
  process.exitCode = 1;
}
console.log(`\n${counts.passed} passed, ${counts.failed} failed`);
