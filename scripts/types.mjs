/*
 * Checks all types side by side, after the packages are ensured.
 */
import { ensurePackages } from './packages.mjs';
import { onlySideBySide } from './side-by-side.mjs';
import { typeSteps } from './steps.mjs';

await ensurePackages();
await onlySideBySide(typeSteps);
