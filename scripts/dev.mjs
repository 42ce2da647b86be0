import { watch } from 'node:fs';
import { resolve } from 'node:path';
import { writeBuildInfo } from './build-info.mjs';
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
build.stdout.on('data', async (chunk) => {
  process.stdout.write(chunk);
  if (String(chunk).includes('Output location')) {
    await writeBuildInfo(output);
    platform ??= start('tsx', ['watch', '--clear-screen=false', 'local-platform/main.ts'], {
      env: { DIST: output },
    });
  }
});
process.exitCode = await ended(build);
platform?.kill();
