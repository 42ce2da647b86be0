/*
 * Installs packages first, then lints the paths given as arguments, if there are any.
 */
import { ensurePackages } from './packages.mjs';
import { onlySideBySide } from './side-by-side.mjs';
import { lintSteps } from './steps.mjs';

const paths = process.argv.slice(2);

await ensurePackages();
await onlySideBySide(lintSteps(paths.length > 0 ? paths : undefined));
