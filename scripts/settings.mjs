import { existsSync, readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { root } from './run.mjs';

const file = 'deployment.settings.json';
const example = 'src/environments/deployment.settings.example.json';

const captcha = ['googleCaptchaSiteKey', 'captchaScriptUrl'];
/** What needs more than the servers, in the words of those who will miss it. */
const features = {
  'booking a visit without an account': ['regId', ...captcha],
  'unsubscribing from notifications': captcha,
  'video calls in the browser and on Android': ['videoScriptUrl'],
  "the map with a visit's place": ['mapAPIKey', 'mapScriptUrl'],
  'the street where a visit began and ended': ['mapAPIKey', 'geocoderUrl'],
  'the help center': ['elevioKey', 'helpWidgetScriptUrl'],
  'feedback, unless the clinic names an address for it,': ['supportMail'],
};
const signIn = { 'signing in': ['oktaBaseUrl', 'oktaClientId'] };

/** The settings of an installation; ends the build where one can't be meant. */
export function readSettings() {
  if (!existsSync(resolve(root, file))) {
    console.error(`There is no ${file}. Copy ${example} to it, and fill it in.`);
    process.exit(1);
  }
  const settings = read(file);
  const unknown = unknownIn(settings);
  if (unknown.length > 0) {
    console.error(`${file}: no setting is called ${unknown.join(', ')}. ${example} has them all.`);
    process.exit(1);
  }
  return settings;
}

/** A misspelt setting would pass for one that was left out. */
export function unknownIn(settings) {
  const known = read(example);
  return Object.keys(settings).filter((name) => !(name in known));
}

/** What won't work without the settings that are missing. */
export function gapsOf(settings) {
  return Object.entries({ ...features, ...(settings.oktaFlow && signIn) })
    .map(([feature, names]) => [feature, names.filter((name) => !settings[name])])
    .filter(([, missing]) => missing.length > 0)
    .map(([feature, missing]) => `Without ${missing.join(' and ')}, ${feature} won't work.`);
}

function read(name) {
  return JSON.parse(readFileSync(resolve(root, name), 'utf8'));
}
