/*
 * Runs writeTexts on small projects in temporary folders and compares the files that it writes, or
 * checks that it complains and writes none.
 */
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import { writeTexts } from './texts.mjs';

/** A project of these files below src/, of which all but text are written as JSON. */
function projectOf(files) {
  const project = mkdtempSync(join(tmpdir(), 'texts-'));
  onTestFinished(() => rmSync(project, { recursive: true }));
  // writeTexts puts its draft into node_modules before renaming it, and would fail without the
  // folder.
  mkdirSync(join(project, 'node_modules'));
  // keysAtStart begins by reading main.ts, so there is an empty one unless the test brings its
  // own.
  for (const [name, content] of Object.entries({ 'main.ts': '', ...files })) {
    const file = join(project, 'src', name);
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, typeof content === 'string' ? content : JSON.stringify(content));
  }
  return project;
}

const written = (project, name) =>
  JSON.parse(readFileSync(join(project, 'src/assets/i18n', name), 'utf8'));

it('joins all files, and gives the login page only the texts that it can reach', () => {
  const project = projectOf({
    'main.ts': `import { routes } from './app/shell/app-routes';`,
    'app/shell/app-routes.ts': `import { Login } from '../auth/login'; import('./home');`,
    'app/shell/home.ts': `'TITLES.HOME'`,
    'app/auth/login.ts': `templateUrl: './login.html'; import('./help'); import('../chat/room');`,
    'app/auth/login.html': `{{ 'BUTTONS.OK' | translate }}`,
    'app/auth/help.ts': `'LABELS.HELP.CALL'`,
    'app/chat/room.ts': `'BUTTONS.SEND'`,
    'app/auth/auth.texts.json': { 'BUTTONS.OK': 'OK', 'LABELS.HELP.CALL': 'Call us' },
    'app/chat/chat.texts.json': { 'BUTTONS.OK': 'OK', 'BUTTONS.SEND': 'Send' },
    'app/shell/shell.texts.json': { 'TITLES.HOME': 'Home' },
  });

  expect(writeTexts(project)).toBe(true);
  const LABELS = { HELP: { CALL: 'Call us' } };
  expect(written(project, 'en.start.json')).toEqual({ BUTTONS: { OK: 'OK' }, LABELS });
  expect(written(project, 'en.json')).toEqual({
    BUTTONS: { OK: 'OK', SEND: 'Send' },
    LABELS,
    TITLES: { HOME: 'Home' },
  });
});

// The second file clashes with the first or is malformed by itself. For BUTTONS.OK.LONG.LOUD the
// groups BUTTONS, BUTTONS.OK and BUTTONS.OK.LONG are looked up, and the second is found as a text.
// The broken JSON is a string, so projectOf writes it unchanged.
it.each([
  ['a key with two texts', { 'BUTTONS.OK': 'Okay' }, 'says "OK" in src/app/a.texts.json'],
  ['a text that is also a group', { 'BUTTONS.OK.LONG': 'Fine' }, 'is a text, not a group'],
  ['a text two groups up', { 'BUTTONS.OK.LONG.LOUD': 'FINE' }, 'is a text, not a group'],
  ['a nested file', { BUTTONS: { SEND: 'Send' } }, 'is not of the form'],
  ['a file that is no JSON', '{ "BUTTONS.SEND": ', 'src/app/b.texts.json'],
])('writes nothing for %s', (_name, second, complaint) => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  onTestFinished(() => error.mockRestore());
  const project = projectOf({
    'app/a.texts.json': { 'BUTTONS.OK': 'OK' },
    'app/b.texts.json': second,
  });

  expect(writeTexts(project)).toBe(false);
  expect(error).toHaveBeenCalledWith(expect.stringContaining(complaint));
  expect(existsSync(join(project, 'src/assets/i18n/en.json'))).toBe(false);
});
