/*
 * Builds the gallery configuration into its own folder, once packages and texts are in order.
 */
import { galleryBuild } from './folders.mjs';
import { ensurePackages } from './packages.mjs';
import { run } from './run.mjs';
import { writeTexts } from './texts.mjs';

await ensurePackages();
if (!writeTexts()) process.exit(1);
await run('ng', ['build', '--configuration', 'gallery', '--output-path', galleryBuild]);
