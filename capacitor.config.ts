import type { CapacitorConfig } from '@capacitor/cli';

/** PHONE_PROJECTS names another folder for the native projects, as DIST does for the build. */
const projects = process.env['PHONE_PROJECTS'] ?? '.';

const config: CapacitorConfig = {
  appId: 'health.vorabel.app',
  appName: 'Vorabel',
  webDir: `${process.env['DIST'] ?? 'dist'}/browser`,
  android: { path: `${projects}/android` },
  ios: { path: `${projects}/ios` },
  // Sign-ins at identity providers return to "http://localhost".
  server: { androidScheme: 'http' },
  plugins: {
    // Unlike its usual folder, the plugin keeps this one out of backups: it holds patients' forms.
    CapacitorSQLite: { iosDatabaseLocation: 'Library/CapacitorDatabase' },
  },
};

export default config;
