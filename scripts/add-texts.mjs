/*
 * Takes each argument as one entry and puts its text into the nested object that changeTexts
 * passes in, creating groups that don't exist yet. A refused entry doesn't stop the others; the
 * refusals are printed once changeTexts has finished, and the exit code is then 1.
 */
import { changeTexts } from './texts.mjs';

// node scripts/add-texts.mjs 'BUTTONS.OK=OK' 'MESSAGES.SENT=Sent to {{name}}' ...
// A key that already has another text keeps it, unless --replace comes first.

const replaces = process.argv[2] === '--replace';
const entries = process.argv.slice(replaces ? 3 : 2);
const refused = [];

await changeTexts((texts) => {
  for (const entry of entries) {
    // The first equals sign ends the key, so A.B=x=y gives the text x=y; an empty text is refused.
    const [, key, text] = /^([A-Z][A-Z0-9_]*(?:\.[A-Z0-9_]+)+)=([^]+)$/.exec(entry) ?? [];
    const problem = key ? add(texts, key.split('.'), text) : 'not of the form GROUP.KEY=Text';
    if (problem) refused.push(`${entry}: ${problem}`);
  }
});
if (refused.length > 0) {
  console.error(`Not added:\n  ${refused.join('\n  ')}`);
  process.exitCode = 1;
}

function add(texts, path, text) {
  const name = path.pop();
  let group = texts;
  for (const part of path) {
    group = group[part] ??= {};
    if (typeof group === 'string') return `"${part}" is a text, not a group`;
  }
  const present = group[name];
  if (typeof present === 'object') return 'this is a group';
  if (present !== undefined && present !== text && !replaces) return `it says "${present}" already`;
  group[name] = text;
  return undefined;
}
