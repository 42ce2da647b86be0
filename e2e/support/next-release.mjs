import { cpSync, readFileSync, readdirSync, renameSync, writeFileSync } from 'node:fs';
import { extname, join } from 'node:path';
import { writeBuildInfo } from '../../scripts/build-info.mjs';

// Makes a second build from the first, as if all code had changed: no script or style keeps its name.

const [build, output] = process.argv.slice(2);
const hashed = /\b(chunk|main|styles|worker)-([\w-]{8})(?=\.(?:css|js)\b)/g;
const renamed = (text) =>
  text.replace(hashed, (_, name, hash) => `${name}-${[...hash].reverse().join('')}`);

cpSync(build, output, { recursive: true });
const folder = join(output, 'browser');
for (const name of readdirSync(folder)) {
  if (!['.css', '.html', '.js'].includes(extname(name))) continue;
  const file = join(folder, name);
  writeFileSync(file, renamed(readFileSync(file, 'utf8')));
  renameSync(file, join(folder, renamed(name)));
}
await writeBuildInfo(output);
