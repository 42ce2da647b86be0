import { existsSync, readFileSync, readdirSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { readmeFaults } from './readmes.mjs';
import { root } from './run.mjs';
import { readTexts, wholeKey } from './texts.mjs';

// Fails when the code names a text, picture or tone that is not there, and tells which texts nothing
// names.

/** A key that is put together while the app runs can't be checked. */
const partOfKey = /['"`]([A-Z][A-Z0-9_]{2,}\.(?:[A-Z0-9_]+\.)*[A-Z0-9_]*)(?:\$\{|['"`]\s*\+)/g;
const ownFile = /(['"`])(assets\/[\w/-]+\.(?:gif|jpg|mp3|png|svg))\1/g;

const howToAdd = "add it to a *.texts.json file in the area's folder";

const { texts, faults } = readTexts();
const used = new Set();

const source = resolve(root, 'src');
for (const name of readdirSync(source, { recursive: true })) {
  if (!/\.(ts|html)$/.test(name) || name.endsWith('.spec.ts')) continue;
  const lines = readFileSync(join(source, name), 'utf8').split('\n');
  lines.forEach((line, index) => {
    const place = `src/${name}:${index + 1}`;
    for (const [, , key] of line.matchAll(wholeKey)) {
      used.add(key);
      if (!texts.has(key)) faults.push(`${place}  no text for ${key}: ${howToAdd}`);
    }
    for (const [, , file] of line.matchAll(ownFile)) {
      if (!existsSync(join(source, file))) faults.push(`${place}  no file ${file}`);
    }
    for (const [, start] of line.matchAll(partOfKey)) {
      faults.push(`${place}  write the keys of ${start}… in full, in a table`);
    }
  });
}

const unused = [...texts.keys()].filter((key) => !used.has(key));
if (unused.length > 0) console.log(`Texts that nothing uses: ${unused.join(', ')}`);
// Lint asks for this; a build in the middle of somebody's work should not stop for it.
if (process.argv.includes('--no-unused')) {
  faults.push(...readmeFaults());
  if (unused.length > 0) process.exitCode = 1;
}
if (faults.length > 0) {
  console.error(faults.join('\n'));
  process.exitCode = 1;
}
