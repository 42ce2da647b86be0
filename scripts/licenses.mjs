/*
 * Completes the license list of a finished build. It gathers package names from the asset entries
 * of angular.json and from the urls in the theme's styles, leaves out those already listed, and
 * appends an entry with the license texts for each of the others.
 */
import { appendFileSync, existsSync, readFileSync, readdirSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { root } from './run.mjs';

// The bundler lists the licenses of the code that it bundles, but not of files that are only copied.

const packageName = '((?:@[\\w.-]+/)?[\\w.-]+)';
/**
 * It is used again for each asset, so it must stay without the `g` flag, which would make `exec`
 * start where the last match ended.
 */
const assetFolder = new RegExp(`^node_modules/${packageName}`);
const styleUrl = new RegExp(`url\\('${packageName}/`, 'g');
const licenseFile = /^(licen[sc]e|notice|third-party-notices)/i;
const rule = '-'.repeat(80);

/** Adds the packages whose files the build copies: assets, and fonts that the theme names. */
export function addCopiedLicenses(output) {
  const file = resolve(root, output, '3rdpartylicenses.txt');
  if (!existsSync(file)) return; // A development build has none.
  const listed = readFileSync(file, 'utf8');
  // The entries written below have this same line, so a second call on the same output adds
  // nothing.
  const missing = copiedPackages().filter((name) => !listed.includes(`Package: ${name}\n`));
  appendFileSync(file, missing.map(entryOf).join(''));
}

function copiedPackages() {
  const { assets } = JSON.parse(read('angular.json')).projects.vorabel.architect.build.options;
  const styles = readdirSync(resolve(root, 'src/theme'), { recursive: true })
    .filter((name) => name.endsWith('.scss'))
    .map((name) => read('src/theme', name));
  const names = [
    ...assets.map(({ input }) => assetFolder.exec(input)?.[1]),
    ...styles.flatMap((style) => [...style.matchAll(styleUrl)].map(([, name]) => name)),
  ];
  // Assets from elsewhere give no name, and a url with a path of the project's own can look like a
  // package; neither has a package.json there.
  const isPackage = (name) =>
    name && existsSync(resolve(root, 'node_modules', name, 'package.json'));
  return [...new Set(names.filter(isPackage))];
}

function entryOf(name) {
  const folder = join('node_modules', name);
  const texts = readdirSync(resolve(root, folder))
    .filter((file) => licenseFile.test(file))
    .map((file) => read(folder, file));
  // Stops the build step rather than leave a package out unnoticed.
  if (texts.length === 0)
    throw new Error(`The build copies from ${name}, which has no license file.`);
  const { license } = JSON.parse(read(folder, 'package.json'));
  return `Package: ${name}\nLicense: "${license}"\n\n${texts.join('\n')}\n${rule}\n`;
}

function read(...path) {
  return readFileSync(resolve(root, ...path), 'utf8');
}
