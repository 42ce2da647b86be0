import { readFileSync, writeFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { environmentRecord } from '../src/environments/environment-record';
import { root } from './run.mjs';
import { nginxSetting, securityPolicy } from './security-policy.mjs';
import { gapsOf, readSettings } from './settings.mjs';

// Ends a build for real servers: writes the security policy that belongs to its page and its servers,
// for nginx, and tells what won't work there.

const output = resolve(root, process.argv[2]);
const settings = readSettings();
const page = readFileSync(resolve(output, 'browser/index.html'), 'utf8');
const policy = securityPolicy(page, environmentRecord(settings, true), settings.serviceOrigins);
const file = resolve(output, 'security-policy.conf');
writeFileSync(file, nginxSetting(policy));
console.log([`Security policy: ${file}`, ...gapsOf(settings)].join('\n'));
