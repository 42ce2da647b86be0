import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';

/** The shell starts and draws in half the time of the whole browser. */
const names = [
  'chromium-headless-shell',
  'chrome-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome-stable',
  'google-chrome',
];

/** Path of the browser for the tests: the one that CHROMIUM_PATH names, or the first on the path. */
export function findBrowser() {
  return process.env.CHROMIUM_PATH || findProgram(names);
}

/** Whether the tests that run in WebKit have their browser, and a screen for it. */
export function hasWebKit() {
  return ['WebKitWebDriver', 'Xvfb'].every((name) => findProgram([name]));
}

/** @param {string[]} names in the order of preference */
function findProgram(names) {
  const folders = (process.env.PATH ?? '').split(delimiter);
  return names.flatMap((name) => folders.map((folder) => join(folder, name))).find(isProgram);
}

/** @param {string} file */
function isProgram(file) {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
