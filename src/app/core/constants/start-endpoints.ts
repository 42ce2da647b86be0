/** The part of `ApiEndpoints` that the first load needs. */
export const StartEndpoints = {
  loginApi: 'chat-window-authenticate-forgerock.php',
  messageFormCount: 'get-user-inbox-counts.php',
  forgotPasswordApi: 'forgot-password-razara.php',
  trackActivity: 'track-activity.php',
  configuration: 'vorabel-messages.php',
  logout: 'chat-window-logout.php',
  getAppAuthURL: 'get-app-auth-url.php',
  getUserSessionDataByToken: 'get-user-session-data-by-token.php',
  updateAppLessVideoStatus: 'update-appless-video-status.php',
  appUsageWrapper: '/app-usage-wrapper.php',
  sendOtpEndpoint: 'coreservice/api/unauthorized/users/send-otp',
  reSendOtpEndpoint: 'coreservice/api/unauthorized/users/resend-otp',
  otpEnabledEndpoint: 'coreservice/api/unauthorized/users/{username}/otp-2fa-enabled',
  verifyApplessVisitToken: 'verifyApplessVisitToken',
  offlineForms: 'vorabel/includes/offline_form/{endpoint}',
} as const;
