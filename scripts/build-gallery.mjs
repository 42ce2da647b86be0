import { galleryBuild } from './folders.mjs';
import { ensurePackages } from './packages.mjs';
import { run } from './run.mjs';

await ensurePackages();
await run('ng', ['build', '--configuration', 'gallery', '--output-path', galleryBuild]);
