import { watch } from 'node:fs';
import { resolve } from 'node:path';
import { ensurePackages } from './packages.mjs';
import { ended, root, start } from './run.mjs';
import { isTextFile, writeTexts } from './texts.mjs';

const output = 'dist-dev';
let platform;

await ensurePackages();
writeTexts();
watch(resolve(root, 'src/app'), { recursive: true }, (_event, name) => {
  if (name && isTextFile(name)) writeTexts();
}).unref();
const build = start(
  'ng',
  ['build', '--watch', '--configuration', 'development', '--output-path', output],
  { stdio: ['ignore', 'pipe', 'inherit'] },
);
// These builds get no build information: it takes reading their files, which are written, and at the
// next save replaced, at times that the builder doesn't tell. So no page is told of the next build.
build.stdout.on('data', (chunk) => {
  process.stdout.write(chunk);
  if (String(chunk).includes('Output location')) {
    platform ??= start('tsx', ['watch', '--clear-screen=false', 'local-platform/main.ts'], {
      env: { DIST: output },
    });
  }
});
process.exitCode = await ended(build);
platform?.kill();
