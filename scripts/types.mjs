import { ensurePackages } from './packages.mjs';
import { onlySideBySide } from './side-by-side.mjs';

await ensurePackages();
await onlySideBySide({
  'types of the app and its templates': ['ngc', ['-p', 'tsconfig.spec.json']],
  'types of the local platform and the browser tests': ['tsc', ['-p', 'tsconfig.node.json']],
});
