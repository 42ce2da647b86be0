import { environment } from '../../../environments/environment';
import { AppIdentity } from './app-identity';

/**
 * Sent whole to the servers; the part before "-" is what users see. After it stand the day of the
 * release and the number of that day's build.
 */
export const appVersion = '5.93.1-20251016001';

/** Where an identity provider returns to in the phone app when the server names no address. */
export const defaultRedirectURI = 'vorabel://sso';

/** Defaults that hold until a clinic's own settings are known; `ConfigValues` adds the texts. */
export const localConfig = {
  appName: 'Vorabel',
  tenantName: 'Zodivevadora',
  tenantId: 1,
  bundleIdentifier: AppIdentity.bundleIdentifier,
  version: appVersion,
  apiVersion: 'v4',
  platform: 'web',
  inboxMessageRefreshInterval: 3,
  sessionTimeoutMinutes: 10,
  sessionTimeoutWarningSeconds: 30,
  usernameRegex: '^[A-Za-z0-9_@.]+$',
  /** A tester's name for a run, which activity records then carry. */
  developerMode: { isEnabled: false, testCase: null as string | null },
  scheduleInterval: 30,
  scheduleStartTime: '00:00',
  scheduleEndTime: '24:00',
  scheduleTimeFormat: 12,
  timeZone: 5.5,
  notificationSoundTune: 'aurora',
  pushDeepLinkCategories: { chat: '10', inventory: '11', userApproval: '12', forms: '13' },
  /** Where each kind of phone keeps downloaded documents. */
  platformDependentValue: {
    android: { directory: 'EXTERNAL_STORAGE', folder: 'Documents' },
    ios: { directory: 'DOCUMENTS', folder: '' },
  },
  termsAndConditionsUrl: `${environment.appUrl}/terms`,
  configurableFaqBaseUrl: environment.assetUrl,
  vorabelGraphQl: environment.apiGraphQl,
  vorabelMiddlewareGraphQl: environment.middlewareGraphQl,
  vorabelSynGraphQl: environment.middlewareSyncGraphQl,
  apiFeedbackUrl: `${environment.webhookMiddleware}generic/v2/notify`,
  assetsUrl: environment.assetUrl,
  pushServerBaseUrl: environment.pushServerAPIUrl,
  pushServerAPIUrl: environment.pushServerAPIUrl,
} as const;

export type LocalConfig = typeof localConfig;
