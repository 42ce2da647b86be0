import {
  closeSync,
  openSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { resolve } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { root } from './run.mjs';

export const textFile = resolve(root, 'src/assets/i18n/en.json');

export function readTexts() {
  return JSON.parse(readFileSync(textFile, 'utf8'));
}

/** The nested groups as a map from "GROUP.KEY" to the text. */
export function flatten(tree, group = '') {
  return new Map(
    Object.entries(tree).flatMap(([name, value]) =>
      typeof value === 'string' ? [[group + name, value]] : [...flatten(value, `${group}${name}.`)],
    ),
  );
}

/** Changes the file while nobody else can, so that people who add texts side by side keep theirs. */
export async function changeTexts(change) {
  const lock = resolve(root, 'node_modules/.texts.lock');
  while (!take(lock)) await wait(20);
  try {
    const texts = readTexts();
    change(texts);
    const draft = `${textFile}.${process.pid}`;
    writeFileSync(draft, `${JSON.stringify(sorted(texts), null, 2)}\n`);
    renameSync(draft, textFile);
  } finally {
    rmSync(lock, { force: true });
  }
}

function take(lock) {
  try {
    closeSync(openSync(lock, 'wx'));
    return true;
  } catch (error) {
    if (error.code !== 'EEXIST') throw error;
    // Whoever holds it for this long has been killed.
    const age = Date.now() - (statSync(lock, { throwIfNoEntry: false })?.mtimeMs ?? Date.now());
    if (age > 5000) rmSync(lock, { force: true });
    return false;
  }
}

function sorted(tree) {
  if (typeof tree === 'string') return tree;
  const names = Object.keys(tree).sort();
  return Object.fromEntries(names.map((name) => [name, sorted(tree[name])]));
}
