/*
 * Joins the local settings and the message texts into one constant for the rest of the app. Many
 * settings can be reached twice, by name at the top level and again under `config`, and both come
 * from `localConfig`, so a value is changed there.
 */
import { appVersion, defaultRedirectURI, localConfig } from './local-config';
import { messageSettings } from './message-settings';
import { messageTexts, partnerTexts } from './message-texts';

/**
 * The same object serves `messages` and `config.messages`. The two named keys come after the
 * spread, so they would win over texts of the same name.
 */
const messages = {
  ...messageTexts,
  harbrook: partnerTexts,
  configurations: messageSettings,
} as const;

/** What this build is called, which version it is, and the defaults it starts with. */
export const ConfigValues = {
  appName: localConfig.appName,
  tenantName: localConfig.tenantName,
  tenantId: localConfig.tenantId,
  bundleIdentifier: localConfig.bundleIdentifier,
  appVersion,
  defaultRedirectURI,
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
  messages,
  config: { ...localConfig, messages },
} as const;
