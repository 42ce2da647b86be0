import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { root } from './run.mjs';

const localhostCheck = 'isLocalhost(this.scope.registration.scope)';

/**
 * On localhost the framework's service worker answers no request until it has cached the whole app,
 * which takes seconds; everywhere else it caches in idle moments. The demo and the Android app both
 * run on localhost, and the worker has no setting for this.
 *
 * @param {string} output
 */
export function cacheWhenIdle(output) {
  const file = resolve(root, output, 'browser/ngsw-worker.js');
  if (!existsSync(file)) return;
  const parts = readFileSync(file, 'utf8').split(localhostCheck);
  if (parts.length !== 2) throw new Error(`Expected "${localhostCheck}" once in ${file}.`);
  writeFileSync(file, parts.join('false'));
}
