/*
 * Holds the project's guides against the folders on disk, in both directions: names in tables that
 * lead nowhere, and folders of an area that its README passes over. It returns the faults as lines
 * of text, and a missing README makes it throw.
 */
import { existsSync, readFileSync, readdirSync } from 'node:fs';
import { join } from 'node:path';
import { root } from './run.mjs';

/**
 * Only names in backticks count, and a folder must end with a slash: `core/` is one, `core` isn't.
 */
const fileOrFolder = /`((?:[\w.-]+\/)*(?:[\w-]+\/|[\w.-]+\.(?:ts|scss|json)))`/g;

/**
 * By the tables of the documents people find their way, so these name no file or folder that is not
 * there, and an area's README names each of its folders.
 */
export function readmeFaults() {
  const areas = foldersOf('src/app').map((area) => `src/app/${area}`);
  return [
    ...['', 'local-platform', 'e2e', ...areas].flatMap(missingPlaces),
    ...areas.flatMap(unnamedFolders),
  ];
}

function missingPlaces(folder) {
  const inFolder = folder && readdirSync(join(root, folder), { recursive: true });
  // A name may also be the end of a path within the folder. The slashes around both keep `list.ts`
  // from matching `my-list.ts`.
  const isThere = (name) =>
    ['', 'src/app'].some((place) => existsSync(join(root, place, name))) ||
    (inFolder && inFolder.some((path) => `/${path}/`.endsWith(`/${name.replace(/\/$/, '')}/`)));
  const tables = textOf(folder).match(/^\|.*$/gm) ?? [];
  return namesIn(tables.join('\n'))
    .filter((name) => !isThere(name))
    .map((name) => `${guideOf(folder)}  a table names ${name}, which is not there`);
}

function unnamedFolders(area) {
  // Here the whole text counts, not just tables, and a file within the folder is mention enough.
  const names = namesIn(textOf(area));
  return foldersOf(area)
    .filter((folder) => !names.some((name) => name.startsWith(`${folder}/`)))
    .map((folder) => `${guideOf(area)}  doesn't say what is in ${folder}/`);
}

const guideOf = (folder) => (folder ? `${folder}/README.md` : 'DEVELOPERS.md');
const textOf = (folder) => readFileSync(join(root, guideOf(folder)), 'utf8');
const namesIn = (text) => [...text.matchAll(fileOrFolder)].map(([, name]) => name);
const foldersOf = (folder) =>
  readdirSync(join(root, folder), { withFileTypes: true })
    .filter((entry) => entry.isDirectory())
    .map(({ name }) => name);
