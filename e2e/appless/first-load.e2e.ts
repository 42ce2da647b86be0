import { readFileSync, readdirSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from '../support/test';

// By the build's imports: in a browser the preloading of all areas would race with the test.
test('the verification page waits for no page that a link leads to', ({ build }) => {
  const folder = join(build, 'browser');
  const code = (name: string) => readFileSync(join(folder, name), 'utf8');
  const scripts = readdirSync(folder).filter((name) => name.endsWith('.js'));
  const defining = (selector: string) => {
    const definition = new RegExp(`selectors:\\[\\[.${selector}.\\]\\]`);
    return scripts.filter((name) => definition.test(code(name)));
  };

  const needed = new Set(defining('app-verify-appless'));
  for (const name of needed) {
    for (const [, imported] of code(name).matchAll(/(?:from|import) ?["`]\.\/([\w-]+\.js)/g))
      needed.add(imported);
  }
  expect(needed.size).toBeGreaterThan(1);
  for (const page of [
    'appless-home',
    'messages',
    'chat-page',
    'view-forms',
    'view-document-page',
    'download',
    'user-consent',
  ]) {
    expect(
      defining(`app-${page}`).map((name) => needed.has(name)),
      page,
    ).toEqual([false]);
  }
});
