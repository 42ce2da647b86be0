/*
 * Checks the three functions that judge an installation's settings, against the real example file
 * and a filled-in copy of it, so a setting renamed there must be renamed here too.
 */
import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { gapsOf, incompleteIn, unknownIn } from './settings.mjs';

const example = JSON.parse(
  readFileSync('src/environments/deployment.settings.example.json', 'utf8'),
);
/**
 * A copy without gaps: example.org is replaced, and an empty value becomes 'given'. String() turns
 * a false oktaFlow into the truthy 'false', so the sign-in settings are checked as well.
 */
const filled = Object.fromEntries(
  Object.entries(example).map(([name, value]) => [
    name,
    String(value).replace('example.org', 'clinic.test') || 'given',
  ]),
);

it('names a misspelt setting', () => {
  expect(unknownIn(example)).toEqual([]);
  expect(unknownIn({ ...example, oktaFlw: true })).toEqual(['oktaFlw']);
});

it('names a server that is missing or has no scheme', () => {
  expect(incompleteIn(example)).toEqual([]);
  const slips = { appUrl: 'app.clinic.test', pushServer: '', graphQlMiddleware: undefined };
  expect(incompleteIn({ ...example, ...slips }).sort()).toEqual(Object.keys(slips).sort());
});

it('tells what fails without which setting', () => {
  expect(gapsOf(filled)).toEqual([]);
  expect(gapsOf({ ...filled, googleCaptchaSiteKey: '', oktaClientId: undefined })).toEqual([
    "Without googleCaptchaSiteKey, booking a visit without an account won't work.",
    "Without googleCaptchaSiteKey, unsubscribing from notifications won't work.",
    "Without oktaClientId, signing in won't work.",
  ]);
  // Only a real false takes signing in off the list, so the empty oktaClientId is no gap here.
  expect(gapsOf({ ...filled, oktaFlow: false, oktaClientId: '' })).toEqual([]);
});

it('names what nobody has changed since the example was copied', () => {
  const { pushServer, supportMail } = example;
  expect(gapsOf({ ...filled, pushServer, supportMail })).toEqual([
    'Still as in the example, and leading nowhere: pushServer, supportMail.',
  ]);
});
