import { galleryBuild } from './folders.mjs';
import { run } from './run.mjs';

// Shows the shared pieces of the app by themselves; e2e/gallery/main.ts tells how to add one.

await run('node', ['scripts/build-gallery.mjs']);
await run('tsx', ['local-platform/main.ts'], { env: { DIST: galleryBuild } });
