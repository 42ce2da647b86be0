import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import { dirname, resolve } from 'node:path';
import { testResults } from './folders.mjs';
import { root } from './run.mjs';

export const reports = {
  app: `${testResults}/app.json`,
  platform: `${testResults}/platform.json`,
  browser: `${testResults}/browser.json`,
};

/** Makes room for a new report, so that an old one is never counted. */
export function clearReport(report) {
  rmSync(resolve(root, report), { force: true });
  mkdirSync(dirname(resolve(root, report)), { recursive: true });
}

/** How many tests passed and failed over all reports that were written. */
export function countTests() {
  const counts = Object.values(reports)
    .filter((report) => existsSync(resolve(root, report)))
    .map((report) => JSON.parse(readFileSync(resolve(root, report), 'utf8')))
    .map((report) => (report.stats ? browserCounts(report) : unitCounts(report)));
  return {
    passed: counts.reduce((sum, { passed }) => sum + passed, 0),
    failed: counts.reduce((sum, { failed }) => sum + failed, 0),
  };
}

function unitCounts({ numPassedTests, numFailedTests, testResults }) {
  // A file that cannot even be loaded has no tests to fail.
  const broken = testResults.filter(
    ({ status, assertionResults }) => status === 'failed' && assertionResults.length === 0,
  );
  return { passed: numPassedTests, failed: numFailedTests + broken.length };
}

function browserCounts({ stats, errors }) {
  return { passed: stats.expected + stats.flaky, failed: stats.unexpected + errors.length };
}
