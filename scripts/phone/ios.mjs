/*
 * Turns the iOS project that Capacitor made into this app's. It sets the version, adds the link
 * scheme, usage texts and push callbacks, redraws the pictures and copies in the tones. Each sound
 * is both written to the app's folder and entered in the Xcode project, since one without the
 * other would not reach the phone. Texts and entries already present are left alone, so it can run
 * again.
 */
import { createHash } from 'node:crypto';
import { copyFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { insertOnce, replaceIn } from './edit.mjs';
import { redrawPictures } from './pictures.mjs';
import { callTones, toCaf, tones } from './tones.mjs';

/** iOS ends an app that asks for one of these without having said why. */
const usageTexts = {
  NSCameraUsageDescription:
    'The camera takes photos for your care team and shows you in video calls.',
  NSFaceIDUsageDescription: 'Face ID signs you in without your password.',
  NSLocationAlwaysAndWhenInUseUsageDescription:
    'Your location is noted when you start and end a visit.',
  NSLocationWhenInUseUsageDescription: 'Your location is noted when you start and end a visit.',
  NSMicrophoneUsageDescription: 'The microphone lets the others hear you in video calls.',
  NSPhotoLibraryAddUsageDescription: 'Pictures that you download are saved with your photos.',
  NSPhotoLibraryUsageDescription: 'You choose the photos to send to your care team.',
};

const urlTypes = (scheme) =>
  `<array><dict><key>CFBundleURLSchemes</key><array><string>${scheme}</string></array></dict></array>`;

/** Without these the push plugin never learns the device's token. */
const pushCallbacks = `    func application(_ application: UIApplication, didRegisterForRemoteNotificationsWithDeviceToken deviceToken: Data) {
        NotificationCenter.default.post(name: .capacitorDidRegisterForRemoteNotifications, object: deviceToken)
    }

    func application(_ application: UIApplication, didFailToRegisterForRemoteNotificationsWithError error: Error) {
        NotificationCenter.default.post(name: .capacitorDidFailToRegisterForRemoteNotifications, object: error)
    }`;

export async function prepareIos(project, { scheme, version, versionCode }) {
  const app = join(project, 'App/App');
  const xcodeProject = join(project, 'App/App.xcodeproj/project.pbxproj');
  // The project repeats this setting for each build configuration, hence the `g` here and below.
  replaceIn(
    xcodeProject,
    /CURRENT_PROJECT_VERSION = \d+/g,
    `CURRENT_PROJECT_VERSION = ${versionCode}`,
  );
  replaceIn(xcodeProject, /MARKETING_VERSION = [^;]+/g, `MARKETING_VERSION = ${version}`);

  const entries = [
    ['CFBundleURLTypes', urlTypes(scheme)],
    ...Object.entries(usageTexts).map(([key, text]) => [key, `<string>${text}</string>`]),
  ];
  // A key that is there already keeps its value, whatever the text here says; a second entry for
  // one key would make the list ambiguous.
  insertOnce(
    join(app, 'Info.plist'),
    entries.map(([key, value]) => ({
      text: `\t<key>${key}</key>\n\t${value}`,
      before: /<\/dict>\s*<\/plist>/,
      unless: `<key>${key}</key>`,
    })),
  );
  // The last brace of the file closes the class, so the callbacks become its methods.
  insertOnce(join(app, 'AppDelegate.swift'), [{ text: pushCallbacks, before: /}\s*$/ }]);

  await redrawPictures(join(app, 'Assets.xcassets'), /AppIcon.*\.png$/);
  // The share is of the shorter side: a splash screen of 1000 by 1000 gets a mark of 150.
  await redrawPictures(join(app, 'Assets.xcassets'), /splash.*\.png$/, { share: 0.15 });

  for (const { name, file } of tones) {
    writeFileSync(join(app, `${name}.caf`), await toCaf(file));
    addResource(xcodeProject, `${name}.caf`);
  }
  // These are in `tones` too, so they go in twice: as CAF for notifications and as MP3 for the
  // player.
  for (const { name, file } of callTones) {
    copyFileSync(file, join(app, `${name}.mp3`));
    addResource(xcodeProject, `${name}.mp3`);
  }
}

/** Xcode bundles only the files that its project lists, in four places. */
function addResource(projectFile, name) {
  // Xcode's ids have 24 hexadecimal digits. Deriving them from role and name gives the same ones
  // at each run, by which insertOnce knows its entries again; random ones would add the file anew
  // each time.
  const id = (role) =>
    createHash('sha1')
      .update(role + name)
      .digest('hex')
      .slice(0, 24)
      .toUpperCase();
  const file = `${id('file')} /* ${name} */`;
  const resource = `${id('resource')} /* ${name} in Resources */`;
  // The first two entries define the file and its use as a resource, the last two list them in the
  // folder and in the build phase. The comma in those anchors matters: it matches the place in a
  // list, not the definition of the same name.
  insertOnce(projectFile, [
    {
      text: `\t\t${resource} = {isa = PBXBuildFile; fileRef = ${file}; };`,
      before: /\/\* End PBXBuildFile section/,
    },
    {
      text: `\t\t${file} = {isa = PBXFileReference; lastKnownFileType = file; path = ${name}; sourceTree = "<group>"; };`,
      before: /\/\* End PBXFileReference section/,
    },
    { text: `\t\t\t\t${file},`, before: /\t+\w+ \/\* Assets\.xcassets \*\/,/ },
    { text: `\t\t\t\t${resource},`, before: /\t+\w+ \/\* Assets\.xcassets in Resources \*\/,/ },
  ]);
}
