/*
 * Runs addCopiedLicenses on a temporary folder, with the project's real configuration, styles and
 * installed packages.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { addCopiedLicenses } from './licenses.mjs';

it('adds the sign-in widget, the flags and the font, and no package twice', () => {
  const output = mkdtempSync(join(tmpdir(), 'licenses-'));
  onTestFinished(() => rmSync(output, { recursive: true }));
  const file = join(output, '3rdpartylicenses.txt');
  // One package is listed beforehand, to show that it isn't added again.
  writeFileSync(file, 'Package: pdfjs-dist\n');

  addCopiedLicenses(output);

  const text = readFileSync(file, 'utf8');
  for (const name of [
    '@okta/okta-signin-widget',
    'flag-icons',
    '@fontsource/barlow',
    'pdfjs-dist',
  ]) {
    // Splitting at a text that occurs once gives two parts, so 2 means exactly one entry.
    expect(text.split(`Package: ${name}\n`), name).toHaveLength(2);
  }
  expect(text).toContain('SIL OPEN FONT LICENSE');
});
