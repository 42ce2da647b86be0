import { existsSync, readFileSync, readdirSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { root } from './run.mjs';

/**
 * Chromium then compiles the whole file on another thread while it downloads, instead of each
 * function on the page's thread at its first call, when the user waits.
 */
const compileAtOnce = '//# allFunctionsCalledOnLoad\n';
/** Larger files are libraries, of which a page calls a small part. */
const largestChunk = 200_000;
/** But a first month calls much of the calendar's, which is fetched ahead for that reason. */
const isCalendar = (code) => code.includes('calendar-more in-row');

/**
 * Marks the main script of a build and those that the app fetches in idle moments; the builder has no
 * option for it.
 */
export function compileAhead(output) {
  const folder = resolve(root, output, 'browser');
  for (const name of readdirSync(folder).filter((name) => /^(main|chunk)-.*\.js$/.test(name))) {
    const file = join(folder, name);
    const code = readFileSync(file, 'utf8');
    const isMain = name.startsWith('main');
    if (isMain || code.length <= largestChunk || isCalendar(code))
      rewrite(file, compileAtOnce + code);
  }
}

/** @param code with one line more than before, at its head */
function rewrite(file, code) {
  writeFileSync(file, code);
  if (!existsSync(`${file}.map`)) return;
  const map = JSON.parse(readFileSync(`${file}.map`, 'utf8'));
  map.mappings = `;${map.mappings}`;
  writeFileSync(`${file}.map`, JSON.stringify(map));
}
