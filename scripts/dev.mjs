import { writeBuildInfo } from './build-info.mjs';
import { ensurePackages } from './packages.mjs';
import { ended, start } from './run.mjs';

const output = 'dist-dev';
let platform;

await ensurePackages();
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
