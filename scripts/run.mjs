import { spawn } from 'node:child_process';
import { delimiter, dirname, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = dirname(dirname(fileURLToPath(import.meta.url)));

/** The project's own tools come first, the Node release it was tested with among them. */
function environment(extra) {
  const path = [resolve(root, 'node_modules/.bin'), process.env.PATH].join(delimiter);
  return { ...process.env, PATH: path, ...extra };
}

const children = new Set();

// Nothing that was started here outlives this process, however it is told to stop.
process.on('exit', () => children.forEach((child) => child.kill()));
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) {
  process.once(signal, () => process.exit(1));
}

/** Starts a command of the project; its output goes where `stdio` says. */
export function start(command, args, { cwd = root, env = {}, stdio = 'inherit' } = {}) {
  const child = spawn(command, args, {
    cwd,
    env: environment(env),
    stdio,
    shell: process.platform === 'win32',
  });
  children.add(child);
  child.on('close', () => children.delete(child));
  return child;
}

/** Resolves to the exit code once the command has ended. */
export function ended(child) {
  return new Promise((done, fail) => {
    child.on('error', fail);
    child.on('close', (code) => done(code ?? 1));
  });
}

/** Runs a command in the foreground and leaves with its exit code when it fails. */
export async function run(command, args, options) {
  const code = await ended(start(command, args, options));
  if (code !== 0) {
    process.exit(code);
  }
}

/** Runs a command beside others: its output is kept together and returned when it ends. */
export async function runAside(command, args, options) {
  const child = start(command, args, { ...options, stdio: ['ignore', 'pipe', 'pipe'] });
  const output = [];
  child.stdout.on('data', (chunk) => output.push(chunk));
  child.stderr.on('data', (chunk) => output.push(chunk));
  const code = await ended(child);
  return { code, output: Buffer.concat(output).toString().trim() };
}
