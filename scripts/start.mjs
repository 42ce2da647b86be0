/*
 * Builds the app before the local platform starts, one after another.
 */
import { ensurePackages } from './packages.mjs';
import { run } from './run.mjs';

await ensurePackages();
await run('node', ['scripts/build.mjs']);
await run('tsx', ['local-platform/main.ts']);
