/**
 * What start, sign-in and the services of core report. `ActivityNames` has these and those of every
 * area; the first screen shall not wait for so many sentences, so whatever loads with it reads these.
 */
export const CoreActivities = {
  // The frame of every report, pages and failures.
  pageAccess: 'Page Access',
  pageNavigation: 'Page Navigation',
  /** Stands for the page before the first one. */
  start: 'Start',
  page: 'Went from {previousPage} to {currentPage}',
  exceptionHandler: 'Exception Handler',
  apiException: 'API Exception',
  gqlException: 'GraphQL Exception',
  wuiException: 'Web UI Exception',
  /** Occurs in every GraphQL address and in no other. */
  gql: '/graphql',
  exceptionDescription: 'Request to {url} failed with status {status}: {message}. Sent: {data}',
  mainActivityDescription:
    '{description}. Date: {date}, app: {bundle}, notifications: {status}, location: {location}',

  // Start and sign-in.
  userAccess: 'User Access',
  userLogin: 'User Login',
  login: '{userName} signed in, other active sessions: {activeLogins}',
  authException: 'Authentication Failure',
  authExceptionDescription: '{userName} could not sign in: {message}',
  ssoLogin: 'Single Sign-On Login',
  ssologinDes:
    '{username} signs in through {baseUrl}, client {clientId}, returning to {redirectUri}',
  manageUserEnrollment: 'Manage User Enrollment',
  failureFirstLoginUpdateReferral: 'First Login Report Failure',
  failureFirstLoginUpdateReferralDes:
    'The first sign-in of {username} could not be reported: {fullResponse}',
  failureFirstLoginBeforeWPCallDes:
    'The first sign-in of {username} was not reported: status {status}, type {registrationType}',
  redirectToLoginDes: 'Sent to the login page: nobody is signed in',
  redirectToLoginNoSessionDateDes: 'Sent to the login page: the session is no longer valid',
  redirectToLoginOfflineModeDes: 'Started offline with the stored session',
  getSessionDataErrorRedirectDes: 'Sent to the login page: the session could not be checked',
  offlineModeRedirectDes: 'Reloaded: the network is back and nobody is signed in',
  authGuardSessionErrorDes: 'Page refused: nobody is signed in',
  appless: 'Appless',
  applessRedirectPathDes: 'Start led on to {applessPath}, opened as {applessLink}',

  // The end of a session.
  userLogout: 'User Logout',
  logout: '{userName} signed out on the page {currentPage}',
  sessionTimeout: 'Session Timeout',
  sessionTimeoutDes: 'The session of {userEmail} ended for lack of activity',
  sessionTimeoutFormDraftSuccessDes:
    'The session of {userEmail} ended for lack of activity, the open form was saved as a draft',
  sessionTimeoutFormDraftFailedDes:
    'The session of {userEmail} ended for lack of activity, the open form could not be saved',
  sessionRestored: 'Session Restored',
  sessionRestoredDes: '{username} chose to stay signed in',
  forms: 'Forms',
  formSaveAsDraftOnSessionExpiry: 'Save Form As Draft On Session Expiry',
  formSaveAsDraftOnSessionExpiryDes:
    'The open form of {userEmail} is saved as a draft before the session ends {retry}',

  // Notifications.
  notifications: 'Notifications',
  pushNotificationEvents: 'Push Notification Events',
  pushNotificationEventsDes:
    '{appName} listens for notifications on {device}, device {uniqueDeviceId}, token {token}',
  userPushDeviceRegistration: 'Push Device Registration',
  userPushDeviceRegistrationDes: '{appName} registered for notifications: {registrationData}',
} as const;
