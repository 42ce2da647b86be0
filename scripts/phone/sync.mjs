import { existsSync } from 'node:fs';
import { resolve } from 'node:path';
import { root, run } from '../run.mjs';
import { prepareAndroid } from './android.mjs';
import { prepareIos } from './ios.mjs';

// Makes the native projects, or brings them up to the last build. Running it again changes nothing.

/** Addresses that begin with it open the app: the return from a sign-in, a link to a visit. */
const scheme = 'vorabel';

for (const [platform, prepare] of [
  ['android', prepareAndroid],
  ['ios', prepareIos],
]) {
  const project = resolve(root, process.env.PHONE_PROJECTS ?? '.', platform);
  await run('cap', [existsSync(project) ? 'sync' : 'add', platform]);
  await prepare(project, scheme);
}
