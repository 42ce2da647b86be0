/**
 * Notes of a sign-in at somebody else's, in the session store: the browser leaves the page on the
 * way there. Flags are the texts "true" and "false".
 */
export const signInFlags = {
  /** The organisation ties its learning platform to its own identity provider. */
  talentlmsEnabled: 'talentlmsEnabled',
  oktaEnabled: 'oktaEnabled',
  /** The user's id at the identity service; empty without one. */
  ssoId: 'ssoId',
  isSSOLogin: 'isSSOLogin',
  /** The user is at the learning platform, the first of two stops. */
  ssoFirstLogin: 'ssoFirstLogin',
  /** What was sent along to a provider, and has to come back with the user. */
  ssoState: 'ssoState',
  /** The same for a partner system that launched the app. */
  partnerState: 'partnerState',
} as const;
