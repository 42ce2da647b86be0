import { run } from './run.mjs';

// Arguments go to the build: `npm run phone -- --configuration production,deployment`.
await run('node', ['scripts/build.mjs', ...process.argv.slice(2)]);
await run('node', ['scripts/phone/sync.mjs']);
