import { existsSync, readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { root, runAside } from '../run.mjs';
import { prepareAndroid } from './android.mjs';
import { prepareIos } from './ios.mjs';

// Makes the native projects, or brings them up to the last build. Running it again changes nothing.

/** Addresses that begin with it open the app: the return from a sign-in, a link to a visit. */
const scheme = 'vorabel';

const { version } = JSON.parse(readFileSync(resolve(root, 'package.json'), 'utf8'));
const [major, minor, patch] = version.split('.').map((part) => parseInt(part));
/** A store takes each number only once, and only a higher one: 1.2.3 is 10203. */
const versionCode = (major * 100 + minor) * 100 + patch;

/** The two share nothing, and each takes some seconds. */
await Promise.all(
  Object.entries({ android: prepareAndroid, ios: prepareIos }).map(async ([platform, prepare]) => {
    const project = resolve(root, process.env.PHONE_PROJECTS ?? '.', platform);
    const step = existsSync(project) ? 'sync' : 'add';
    const { code, output } = await runAside('cap', [step, platform]);
    console.log(output);
    if (code !== 0) process.exit(code);
    await prepare(project, { scheme, version, versionCode });
  }),
);
