/*
 * Runs the dev script on a copy of the project, saves one page several times, and expects the
 * served app to carry each text. It knows the server only from outside: the address comes from the
 * script's output, the rest over HTTP.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { cpSync, mkdtempSync, readdirSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { root } from './run.mjs';

/** For all of it: on a busy machine the first build alone may take a minute. */
const limitMs = 180_000;
/**
 * Only the start of a name counts, so dist-dev stays behind as well as dist.
 */
const notCopied = /^(\.|android|dist|ios|node_modules|test-results)/;

/** The project with a tiny app in place of its own, which nobody else is working on. */
function tinyProject() {
  const project = mkdtempSync(join(tmpdir(), 'dev-'));
  onTestFinished(() => rmSync(project, { recursive: true }));
  for (const name of readdirSync(root).filter((each) => !notCopied.test(each)))
    cpSync(join(root, name), join(project, name), { recursive: true });
  symlinkSync(join(root, 'node_modules'), join(project, 'node_modules'));
  // The dynamic import puts the page into a chunk of its own, whose name the test finds in
  // main.js.
  writeFileSync(join(project, 'src/main.ts'), `import('./page').then(console.log);`);
  return project;
}

it(
  'shows each save, though every one replaces files of the build before',
  async () => {
    const project = tinyProject();
    const save = (text) => writeFileSync(join(project, 'src/page.ts'), `export default '${text}';`);
    save('as it began');
    const dev = spawn(process.execPath, ['scripts/dev.mjs'], {
      cwd: project,
      env: { ...process.env, PORT: '0' },
    });
    // These hooks run last first, so the script has ended before its folder is removed.
    onTestFinished(async () => {
      dev.kill();
      await once(dev, 'close');
    });
    let said = '';
    dev.stdout.on('data', (chunk) => (said += chunk));
    dev.stderr.on('data', (chunk) => (said += chunk));

    const options = { timeout: limitMs, interval: 100 };
    const address = () => /runs at (\S+)/.exec(said)?.[1];
    await expect.poll(address, options).toBeTruthy();
    const file = async (name) => (await fetch(new URL(name, address()))).text();
    // While main.js names no chunk, this asks for "none", which lacks the text, and the poll tries
    // again.
    const page = async () => file(/chunk-\w+\.js/.exec(await file('main.js'))?.[0] ?? 'none');
    for (const text of ['as it began', 'first save', 'second save', 'third save']) {
      save(text);
      await expect.poll(page, options).toContain(text);
    }
    // The exit code stays null as long as the process runs.
    expect(dev.exitCode).toBeNull();
  },
  limitMs,
);
