/*
 * Turns the Android project that Capacitor made into this app's. It edits the Gradle file and the
 * manifest in place, then writes the backup rules, pictures and tones into the resources. The
 * edits replace a value or insert a text that isn't there yet, so the whole can run again after
 * each sync.
 */
import { copyFileSync, mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { insertOnce, replaceIn } from './edit.mjs';
import { brandColour, drawLogo, redrawPictures } from './pictures.mjs';
import { callTones, tones } from './tones.mjs';

const permissions = [
  'ACCESS_COARSE_LOCATION',
  'ACCESS_FINE_LOCATION',
  'CAMERA',
  'MODIFY_AUDIO_SETTINGS',
  'POST_NOTIFICATIONS',
  'RECORD_AUDIO',
  'USE_BIOMETRIC',
];

/**
 * Goes into both parts of the rules below, so neither a cloud backup nor a move to another phone
 * takes anything along.
 */
const everything = ['root', 'file', 'database', 'sharedpref', 'external']
  .map((domain) => `        <exclude domain="${domain}" />`)
  .join('\n');

/** Since Android 12, `allowBackup` no longer stops the move to a new phone. */
const noBackup = `<?xml version="1.0" encoding="utf-8"?>
<data-extraction-rules>
    <cloud-backup>
${everything}
    </cloud-backup>
    <device-transfer>
${everything}
    </device-transfer>
</data-extraction-rules>
`;

const linkFilter = (scheme) => `            <intent-filter>
                <action android:name="android.intent.action.VIEW" />
                <category android:name="android.intent.category.DEFAULT" />
                <category android:name="android.intent.category.BROWSABLE" />
                <data android:scheme="${scheme}" />
            </intent-filter>`;

const pushIcon = `        <meta-data
            android:name="com.google.firebase.messaging.default_notification_icon"
            android:resource="@drawable/ic_notifications_small" />`;

export async function prepareAndroid(project, { scheme, version, versionCode }) {
  const build = join(project, 'app/build.gradle');
  replaceIn(build, /versionCode \d+/, `versionCode ${versionCode}`);
  replaceIn(build, /versionName ".*"/, `versionName "${version}"`);

  const manifest = join(project, 'app/src/main/AndroidManifest.xml');
  const resources = join(project, 'app/src/main/res');

  // Patients' forms lie in the app's database, and must not leave the phone.
  replaceIn(manifest, /android:allowBackup="\w+"/, 'android:allowBackup="false"');
  writeFileSync(join(resources, 'xml/no_backup.xml'), noBackup);
  // A text is recognised by its exact wording. Each goes right before its anchor, so the
  // permissions end up in the order of their list.
  insertOnce(manifest, [
    { text: '        android:dataExtractionRules="@xml/no_backup"', before: / *android:icon=/ },
    { text: linkFilter(scheme), before: / *<\/activity>/ },
    { text: pushIcon, before: / *<\/application>/ },
    ...permissions.map((name) => ({
      text: `    <uses-permission android:name="android.permission.${name}" />`,
      before: /<\/manifest>/,
    })),
  ]);

  await drawPictures(resources);
  mkdirSync(join(resources, 'raw'), { recursive: true });
  // Tones for notifications go to `raw` as resources, while the call tones are also copied to the
  // assets, under the same names.
  tones.forEach(({ name, file }) => copyFileSync(file, join(resources, `raw/${name}.mp3`)));
  const assets = join(project, 'app/src/main/assets');
  callTones.forEach(({ name, file }) => copyFileSync(file, join(assets, `${name}.mp3`)));
}

async function drawPictures(resources) {
  // The patterns are told apart by their ends: this one matches neither the round icon nor the
  // foreground.
  await redrawPictures(resources, /ic_launcher\.png$/);
  await redrawPictures(resources, /ic_launcher_round\.png$/, { ground: 'round' });
  // Launchers cut a third off this layer.
  await redrawPictures(resources, /ic_launcher_foreground\.png$/, { ground: 'none', share: 2 / 3 });
  await redrawPictures(resources, /splash\.png$/, { share: 0.3 });
  replaceIn(join(resources, 'values/ic_launcher_background.xml'), /#\w+/, brandColour);
  // A share above 1 lets the mark's empty border run off the picture: 96 * 1.4 gives a side of
  // 134, drawn from -19, so 19 pixels are cut at each edge.
  const smallIcon = await drawLogo(96, 96, { ground: 'none', share: 1.4 });
  writeFileSync(join(resources, 'drawable/ic_notifications_small.png'), smallIcon);
}
