/*
 * Runs the checks of the area named on the command line, or of everything, then the browser tests
 * if none of those failed, and collects failures by name for the exit code.
 */
import { ensureBrowser } from './browser.mjs';
import { ensurePackages } from './packages.mjs';
import { ended, start } from './run.mjs';
import { sideBySide } from './side-by-side.mjs';
import { testPlan } from './test-plan.mjs';
import { clearReport, countTests, reports } from './test-counts.mjs';

const { steps, browserTests } = testPlan(process.argv[2]);

await ensurePackages();
Object.values(reports).forEach(clearReport);

const failed = await sideBySide(steps);
if (failed.length === 0 && browserTests) {
  if (!(await ensureBrowser())) {
    failed.push('finding a browser');
  } else if ((await ended(start('node', ['scripts/e2e.mjs', browserTests]))) !== 0) {
    failed.push('browser tests');
  }
}

const counts = countTests();
// Reports that were not written are skipped in the count, so zero passed tests must count as a
// failure.
if (counts.passed === 0) {
  failed.push('finding any test');
}
if (failed.length > 0) {
  console.log(`\nStopped, because this failed: ${failed.join(', ')}`);
  process.exitCode = 1;
}
console.log(`\n${counts.passed} passed, ${counts.failed} failed`);
