import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, readdirSync, writeFileSync } from 'node:fs';
import { join, relative, resolve } from 'node:path';
import { root, run } from './run.mjs';

const file = 'assets/build-info.json';
const workerManifest = 'ngsw.json';

/**
 * Tells running apps which build is being served, and each page which one it belongs to, so that they
 * notice a newer one.
 */
export async function writeBuildInfo(output) {
  const folder = resolve(root, output, 'browser');
  const now = new Date();
  const { version } = JSON.parse(readFileSync(resolve(root, 'package.json'), 'utf8'));
  const info = {
    hash: hashOf(folder),
    version,
    buildTime: now.toISOString(),
    timestamp: now.getTime(),
  };
  const page = join(folder, 'index.html');
  const mark = `<meta name="build" content="${info.hash}">`;
  writeFileSync(page, readFileSync(page, 'utf8').replace(/<meta name="build"[^>]*>/, mark));
  mkdirSync(join(folder, 'assets'), { recursive: true });
  writeFileSync(join(folder, file), JSON.stringify(info));

  // The service worker refuses files that differ from its manifest, so the manifest comes last.
  if (existsSync(join(folder, workerManifest))) {
    await run('ngsw-config', [relative(root, folder), 'ngsw-config.json', '/']);
  }
}

function hashOf(folder) {
  const hash = createHash('sha256');
  const names = readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => join(entry.parentPath, entry.name).slice(folder.length + 1))
    .filter((name) => name !== workerManifest && name !== join(file))
    .sort();
  for (const name of names) {
    hash.update(name).update(readFileSync(join(folder, name)));
  }
  return hash.digest('hex').slice(0, 9);
}
