import {
  existsSync,
  mkdirSync,
  readFileSync,
  readdirSync,
  renameSync,
  writeFileSync,
} from 'node:fs';
import { dirname, join, relative, resolve } from 'node:path';
import { root } from './run.mjs';

export const isTextFile = (name) => name.endsWith('.texts.json');

/** Whatever stands in quotes and looks like "GROUP.KEY", in templates, code, tables and routes. */
export const wholeKey = /(['"`])([A-Z][A-Z0-9_]{2,}(?:\.[A-Z0-9_]+)+)\1/g;

/** The texts of all areas by key, and what is wrong with their files. */
export function readTexts(project = root) {
  const app = join(project, 'src/app');
  const texts = new Map();
  const sources = new Map();
  const faults = [];
  for (const name of readdirSync(app, { recursive: true }).filter(isTextFile).sort()) {
    const file = `src/app/${name}`;
    let entries = [];
    try {
      entries = Object.entries(JSON.parse(readFileSync(join(app, name), 'utf8')));
    } catch (error) {
      faults.push(`${file}  ${error.message}`);
    }
    for (const [key, text] of entries) {
      if (typeof text !== 'string' || !key.includes('.')) {
        faults.push(`${file}  ${key} is not of the form "GROUP.KEY": "Text"`);
      } else if (texts.has(key) && texts.get(key) !== text) {
        faults.push(`${file}  ${key} says "${texts.get(key)}" in ${sources.get(key)}`);
      } else {
        texts.set(key, text);
        sources.set(key, file);
      }
    }
  }
  for (const [key, file] of sources) {
    const groups = [...key.matchAll(/\./g)].map(({ index }) => key.slice(0, index));
    const group = groups.find((one) => texts.has(one));
    if (group) faults.push(`${file}  ${key}: ${group} is a text, not a group`);
  }
  return { texts, faults };
}

/** Joins the areas' files into the two that the app fetches. False when they are at fault. */
export function writeTexts(project = root) {
  const { texts, faults } = readTexts(project);
  if (faults.length > 0) {
    console.error(faults.join('\n'));
    return false;
  }
  const atStart = keysAtStart(project);
  write(project, 'en.json', [...texts]);
  write(
    project,
    'en.start.json',
    [...texts].filter(([key]) => atStart.has(key)),
  );
  return true;
}

function write(project, name, entries) {
  const tree = {};
  for (const [key, text] of entries) {
    const path = key.split('.');
    const last = path.pop();
    path.reduce((group, part) => (group[part] ??= {}), tree)[last] = text;
  }
  // The app and the gallery are built side by side: neither may copy half a file.
  const output = join(project, 'src/assets/i18n');
  const draft = resolve(project, `node_modules/.${name}.${process.pid}`);
  mkdirSync(output, { recursive: true });
  writeFileSync(draft, JSON.stringify(tree));
  renameSync(draft, join(output, name));
}

/** The keys in all code that can run at the login page: neither other routes nor the areas. */
function keysAtStart(project) {
  const app = join(project, 'src/app');
  const keys = new Set();
  const files = new Set([resolve(project, 'src/main.ts')]);
  for (const file of files) {
    const code = readFileSync(file, 'utf8');
    for (const [, , key] of code.matchAll(wholeKey)) keys.add(key);
    for (const [, how, path] of code.matchAll(/(from |import\(\s*|templateUrl: )'(\.[^']+)'/g)) {
      const target = resolve(dirname(file), how.startsWith('template') ? path : `${path}.ts`);
      const isRoute = how.startsWith('import') && file.endsWith('app-routes.ts');
      const isArea = !/^(core|shared-ui|auth|shell)\b/.test(relative(app, target));
      if (!isRoute && !isArea && existsSync(target)) files.add(target);
    }
  }
  return keys;
}
