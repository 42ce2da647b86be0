interface TokenError {
  name?: string;
  message?: string;
  error?: string;
  error_description?: string;
  errorCode?: string;
}

const invalidRefreshTokenError = 'The refresh token is invalid or expired';

/**
 * What is left to do about an error of the identity service's client: nothing while the session may
 * still be good, one more try where another tab may have used up the refresh token, or the end.
 */
export function actionForTokenError(error: TokenError): 'none' | 'renew' | 'end' {
  if (error.name !== 'OAuthError') return 'none';
  const isDead = [error.message, error.error_description].some((text) =>
    text?.includes(invalidRefreshTokenError),
  );
  if (!isDead && error.errorCode !== 'login_required') return 'none';
  return error.message?.includes(invalidRefreshTokenError) || error.error === 'invalid_grant'
    ? 'renew'
    : 'end';
}
