/*
 * Runs the script that syncs the phone projects on a tiny build in the test's own output folder,
 * and reads the files it produces. The settings are kept as text after the first run, checked one
 * by one, and compared whole with those after a second run.
 */
import { execFile } from 'node:child_process';
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { expect, test } from '@playwright/test';
import { StartConstants } from '../../src/app/core/constants/start-constants';

test('the native projects get what the app needs, once however often they are synced', async () => {
  const projects = test.info().outputPath();
  // The projects take in all of the build, four times in this test.
  const build = join(projects, 'small-build');
  mkdirSync(join(build, 'browser'), { recursive: true });
  writeFileSync(join(build, 'browser/index.html'), '<head></head>');
  // A script that exits with an error rejects the promise and fails the test. The inherited
  // environment is passed on so that node is still found.
  const sync = () =>
    promisify(execFile)('node', ['scripts/phone/sync.mjs'], {
      env: { ...process.env, DIST: build, PHONE_PROJECTS: projects },
    });
  // Latin-1 turns each byte into one character, so sound files can be matched like text.
  const read = (path: string) => readFileSync(join(projects, path), 'latin1');
  const settings = () =>
    [
      'android/app/src/main/AndroidManifest.xml',
      'android/app/build.gradle',
      'ios/App/App/Info.plist',
      'ios/App/App.xcodeproj/project.pbxproj',
      'ios/App/App/AppDelegate.swift',
    ].map(read);

  await sync();
  const first = settings();
  const [manifest, gradle, plist, xcodeProject] = first;
  expect(manifest).toContain('android:allowBackup="false"');
  expect(manifest).toMatch(/<activity[^]*android:scheme="vorabel"[^]*<\/activity>/);
  // A store takes each number once, and the template's is always 1.
  const versionCode = Number(/versionCode (\d+)/.exec(gradle)?.[1]);
  expect(versionCode).toBeGreaterThanOrEqual(10_000);
  // The number occurs twice in the project, and both places must agree with Android.
  expect(xcodeProject.match(/CURRENT_PROJECT_VERSION = \d+/g)).toEqual(
    Array(2).fill(`CURRENT_PROJECT_VERSION = ${versionCode}`),
  );
  expect(plist).toMatch(/CFBundleURLSchemes<\/key>\s*<array>\s*<string>vorabel</);
  expect(plist).toContain('NSFaceIDUsageDescription');
  for (const sound of StartConstants.notificationSoundList) {
    const name = sound.name.toLowerCase();
    expect(read(`android/app/src/main/res/raw/${name}.mp3`)).not.toBe('');
    // Demands content after the file's signature, at least 5000 bytes.
    expect(read(`ios/App/App/${name}.caf`)).toMatch(/^caff[^]{5000}/);
    expect(xcodeProject).toContain(`/* ${name}.caf in Resources */,`);
  }

  // Settings inserted a second time would make the texts differ.
  await sync();
  expect(settings()).toEqual(first);
});
