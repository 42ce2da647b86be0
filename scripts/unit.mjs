/*
 * Runs both unit test suites side by side, over whole folders.
 */
import { ensurePackages } from './packages.mjs';
import { onlySideBySide } from './side-by-side.mjs';
import { unitSteps } from './steps.mjs';

await ensurePackages();
await onlySideBySide(unitSteps());
