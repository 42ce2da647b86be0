import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { gapsOf, unknownIn } from './settings.mjs';

const example = JSON.parse(
  readFileSync('src/environments/deployment.settings.example.json', 'utf8'),
);
const filled = Object.fromEntries(
  Object.entries(example).map(([name, value]) => [name, value || 'given']),
);

it('names a misspelt setting', () => {
  expect(unknownIn(example)).toEqual([]);
  expect(unknownIn({ ...example, oktaFlw: true })).toEqual(['oktaFlw']);
});

it('tells what fails without which setting', () => {
  expect(gapsOf(filled)).toEqual([]);
  expect(gapsOf({ ...filled, googleCaptchaSiteKey: '', oktaClientId: undefined })).toEqual([
    "Without googleCaptchaSiteKey, booking a visit without an account won't work.",
    "Without googleCaptchaSiteKey, unsubscribing from notifications won't work.",
    "Without oktaClientId, signing in won't work.",
  ]);
  expect(gapsOf({ ...filled, oktaFlow: false, oktaClientId: '' })).toEqual([]);
});
