import { ensurePackages } from './packages.mjs';
import { onlySideBySide } from './side-by-side.mjs';

const paths = process.argv.length > 2 ? process.argv.slice(2) : ['.'];

await ensurePackages();
await onlySideBySide({
  format: ['prettier', ['--check', '--log-level=warn', ...paths]],
  lint: ['eslint', ['--max-warnings=0', '--concurrency=auto', ...paths]],
  'import circles and crossings': ['node', ['scripts/imports.mjs']],
});
