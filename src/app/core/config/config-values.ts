import { appVersion, localConfig } from './local-config';

/** What this build is called, which version it is, and the defaults it starts with. */
export const ConfigValues = {
  appName: localConfig.appName,
  tenantName: localConfig.tenantName,
  tenantId: localConfig.tenantId,
  bundleIdentifier: localConfig.bundleIdentifier,
  appVersion,
  /** Where an identity provider returns to in the phone app when the server names no address. */
  defaultRedirectURI: 'vorabel://sso',
  platformDependentValue: localConfig.platformDependentValue,
  notificationSoundTune: localConfig.notificationSoundTune,
  pushDeepLinkCategories: localConfig.pushDeepLinkCategories,
  termsAndConditionsUrl: localConfig.termsAndConditionsUrl,
  configurableFaqBaseUrl: localConfig.configurableFaqBaseUrl,
  vorabelGraphQl: localConfig.vorabelGraphQl,
  vorabelMiddlewareGraphQl: localConfig.vorabelMiddlewareGraphQl,
  vorabelSynGraphQl: localConfig.vorabelSynGraphQl,
  apiFeedbackUrl: localConfig.apiFeedbackUrl,
  assetsUrl: localConfig.assetsUrl,
  pushServerBaseUrl: localConfig.pushServerBaseUrl,
  pushServerAPIUrl: localConfig.pushServerAPIUrl,
  messages: localConfig.messages,
  config: localConfig,
} as const;
