/*
 * Builds the app into one output folder. What can fail early comes before the compiler, and the
 * steps after it work on the files it left there.
 */
import { resolve } from 'node:path';
import { writeBuildInfo } from './build-info.mjs';
import { compileAhead } from './compile-ahead.mjs';
import { addEarlyRequests } from './early-requests.mjs';
import { addCopiedLicenses } from './licenses.mjs';
import { ensurePackages } from './packages.mjs';
import { root, run } from './run.mjs';
import { cacheWhenIdle } from './service-worker.mjs';
import { readSettings } from './settings.mjs';
import { writeTexts } from './texts.mjs';

// Somebody else may be using the usual folder: DIST=dist-mine builds into another one.
const output = process.env.DIST ?? 'dist';
/**
 * An argument such as --configuration=production,deployment counts too, as the word may stand
 * anywhere in it.
 */
const isDeployment = process.argv.some((argument) => /\bdeployment\b/.test(argument));

await ensurePackages();
// Before the build takes its minute.
if (isDeployment) readSettings();
if (!writeTexts()) process.exit(1);
await run('node', ['scripts/check-references.mjs']);
await run('ng', ['build', '--output-path', output, ...process.argv.slice(2)]);
addCopiedLicenses(output);
compileAhead(output);
addEarlyRequests(resolve(root, output, 'browser'));
cacheWhenIdle(output);
// The hash covers the files as they are now, so a step that changes them has to come before this.
await writeBuildInfo(output);
if (isDeployment) await run('tsx', ['scripts/deployment.mjs', output]);
