import { parseArgs } from 'node:util';
import { ensureBrowser } from './browser.mjs';
import { commitBuild } from './commit-build.mjs';
import { emptyAppBuild } from './folders.mjs';
import { ensurePackages } from './packages.mjs';
import { run } from './run.mjs';
import { sideBySide } from './side-by-side.mjs';
import { buildSteps } from './steps.mjs';

// Tells how quick the app is. Run it on a machine that does nothing else.
// `npm run bench -- chat lists` runs only those parts of `bench/parts.mjs`, and
// `npm run bench -- --against COMMIT` compares the times with those of that commit's build.

const { positionals: parts, values } = parseArgs({
  allowPositionals: true,
  options: { against: { type: 'string' } },
});

await ensurePackages();
if (!(await ensureBrowser())) process.exit(1);

const other = values.against && commitBuild(values.against);
const failed = await sideBySide(
  other
    ? {
        'production build': buildSteps['production build'],
        ...(other.step && { [`the same of ${other.commit}`]: other.step }),
      }
    : {
        ...buildSteps,
        'empty app': ['ng', ['run', 'vorabel:empty-app', '--output-path', emptyAppBuild]],
      },
);
if (failed.length > 0) process.exit(1);

const measure = other ? ['compare.mjs', other.commit, other.build] : ['main.mjs'];
const [script, ...args] = measure;
await run('tsx', [`scripts/bench/${script}`, ...args, ...parts]);
