import { existsSync } from 'node:fs';
import { resolve } from 'node:path';
import { root } from './run.mjs';
import { buildSteps, lintSteps, nodeTypeSteps, typeSteps, unitSteps } from './steps.mjs';

const exists = (path) => existsSync(resolve(root, path));

/** The checks of everything, or of one area, and the folder of the browser tests that follow. */
export function testPlan(area) {
  if (!area) {
    const steps = { ...lintSteps(), ...typeSteps, ...unitSteps(), ...buildSteps };
    return { steps, browserTests: 'e2e/' };
  }

  const code = `src/app/${area}`;
  if (!exists(code)) {
    console.error(`There is no area "${area}": name a folder of src/app/.`);
    process.exit(1);
  }
  const browserTests = `e2e/${area}/`;
  // A change of what an area sends or asks for goes on in the local servers.
  const paths = [code, browserTests, 'local-platform/'].filter(exists);
  const lint = lintSteps(paths, { isCached: true });
  const steps = { ...lint, ...nodeTypeSteps, ...unitSteps(code) };
  return exists(browserTests) ? { steps: { ...steps, ...buildSteps }, browserTests } : { steps };
}
