/*
 * Compares the project's lock file with the one npm keeps in node_modules, installs on a
 * difference, then makes sure that the project's own Node is there.
 */
import { existsSync, readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { root, run } from './run.mjs';

/** Installs the project's packages when some are missing or are not the ones the lock file names. */
export async function ensurePackages() {
  if (!areInstalled()) {
    console.log('Installing packages ...');
    // `npm ci` suits an empty start; with packages there, `install` changes only what differs.
    const fresh = !existsSync(resolve(root, 'node_modules'));
    await run('npm', [fresh ? 'ci' : 'install', '--no-audit', '--no-fund', '--loglevel=error']);
  }
  if (!existsSync(resolve(root, 'node_modules/.bin/node'))) {
    console.error(
      'The Node release that this project needs was not installed, because install scripts are ' +
        'turned off. Run "npm rebuild node --ignore-scripts=false", then try again.',
    );
    process.exit(1);
  }
}

function areInstalled() {
  const wanted = packagesOf('package-lock.json');
  const installed = packagesOf('node_modules/.package-lock.json');
  // The entry '' is the project itself, and optional packages may be missing on this platform.
  // Packages beyond the wanted ones don't matter.
  return (
    installed !== undefined &&
    Object.entries(wanted).every(
      ([path, entry]) =>
        path === '' || entry.optional || installed[path]?.version === entry.version,
    )
  );
}

function packagesOf(lockFile) {
  const path = resolve(root, lockFile);
  return existsSync(path) ? JSON.parse(readFileSync(path, 'utf8')).packages : undefined;
}
