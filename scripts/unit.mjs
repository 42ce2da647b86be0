import { ensurePackages } from './packages.mjs';
import { onlySideBySide } from './side-by-side.mjs';
import { clearReport, reports } from './test-counts.mjs';

await ensurePackages();
clearReport(reports.app);
clearReport(reports.platform);
await onlySideBySide({
  'unit tests of the app': [
    'ng',
    ['test', '--reporters=default', '--reporters=json', `--output-file=${reports.app}`],
  ],
  'unit tests of the local platform': [
    'vitest',
    [
      'run',
      '--dir=local-platform',
      '--globals',
      '--passWithNoTests',
      '--reporter=default',
      '--reporter=json',
      `--outputFile=${reports.platform}`,
    ],
  ],
});
