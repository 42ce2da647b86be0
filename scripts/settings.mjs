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
  const incomplete = incompleteIn(settings);
  if (incomplete.length > 0) {
    console.error(`${file}: ${incomplete.join(', ')} must begin with "https://".`);
    process.exit(1);
  }
  return settings;
}

/** A misspelt setting would pass for one that was left out. */
export function unknownIn(settings) {
  const known = read(example);
  return Object.keys(settings).filter((name) => !(name in known));
}

/** The app would look for a server without a scheme below its own address. */
export function incompleteIn(settings) {
  return Object.keys(read(example))
    .filter((name) => /(Server|Middleware|appUrl)$/.test(name))
    .filter((name) => !/^https?:\/\/\w/.test(settings[name]));
}

/** What won't work with these settings, because some are missing or still those of the example. */
export function gapsOf(settings) {
  const gaps = Object.entries({ ...features, ...(settings.oktaFlow && signIn) })
    .map(([feature, names]) => [feature, names.filter((name) => !settings[name])])
    .filter(([, missing]) => missing.length > 0)
    .map(([feature, missing]) => `Without ${missing.join(' and ')}, ${feature} won't work.`);
  const untouched = Object.keys(settings).filter((name) => /\bexample\.org\b/.test(settings[name]));
  return untouched.length > 0
    ? [...gaps, `Still as in the example, and leading nowhere: ${untouched.join(', ')}.`]
    : gaps;
}

function read(name) {
  return JSON.parse(readFileSync(resolve(root, name), 'utf8'));
}
