type ThemeIds = readonly string[];

/** Sections of the login page, and the editions of the app (by theme id) that show them. */
export const appThemeConfig = {
  signUpSectionCheck: [] as ThemeIds,
  hereToHelpSectionDisplay: [] as ThemeIds,
  medicalEmergencyDisplay: [] as ThemeIds,
  technicalAndPharmacySupport: [] as ThemeIds,
  hereToHelpTechnicalSupport: [] as ThemeIds,
  showEmailUsAt: [] as ThemeIds,
} as const;

/** Editions that offer sign-in through the identity widget, where the servers support it. */
export const oktaEnabledConfig = { enabledApps: ['vorabel', 'kestova'] as ThemeIds } as const;

/** The one edition that invites people to sign up in words of its own. */
export const alternativeSignUpTheme: string = 'kestova';

/** Editions, by bundle identifier, that tell people otherwise how to get an account. */
export const signUpEditions = {
  byInvitation: 'health.kestova.app',
  byClinicOnly: 'health.kestova.patients',
} as const;
