export const linkConstants = {
  appless: 'appless',
  nonAppless: 'nonAppless',
  mobileapp: 'mobileapp',
  magicLink: 'magiclink',
  applessDevices: 'both',
  applessFlowMode: {
    form: 'forms',
    document: 'document',
    message: 'message',
    general: 'general',
    download: 'download',
    userConsent: 'user-consent',
    visitView: 'visit-view',
  },
  applessNotificationMode: { sms: 'sms' },
  applessLinkClickedByRecipient: 'Link opened by the recipient',
  applessVerificationSuccessName: 'Recipient verified',
  accessCodeSentMedium: { email: 'Email', mobile: 'Mobile' },
  NAVIGATE_TO_APPLESS_HOME: 'NAVIGATE_TO_APPLESS_HOME',
  /** Remember period of a link that must be verified at each visit. */
  magicLinkExpiryDefaultTime: '0',
  magiclinkTokenExpiryTime: 15,
  /** Remember period of a link that needs no verification. */
  magiclinkVerificationTokenExpirationTime: '-1',
  /** Days. */
  defaultTokenRememberDefaultTime: '30',
  invalidCode: 404,
  links: 'links',
} as const;
