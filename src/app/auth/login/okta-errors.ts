import type { EventErrorContext } from '@okta/okta-signin-widget/classic';

/** The widget's view with user name and password, which the login page stands in for. */
export const signInView = 'primary-auth';

const lockedOut = 'E0000119';
/** The identity service's words for a sign-in that took too long between its steps. */
const expiredTransactionError = 'Invalid token provided';
/** Its client's words for an answer that says nothing. */
const unknown = 'Unknown error';

/** What the user is told about a failed sign-in: a translation key, or a finished text. */
export function oktaErrorText(error: EventErrorContext, hasTokens: boolean): string {
  if (error.xhr?.responseJSON?.errorCode === lockedOut) {
    return 'VALIDATION_MESSAGES.ACCOUNT_LOCKED_OUT';
  }
  if (error.message === expiredTransactionError) return 'VALIDATION_MESSAGES.SIGN_IN_LAPSED';
  if (error.statusCode === 401 && !hasTokens) return 'VALIDATION_MESSAGES.INVALID_EMAIL_PASSWORD';
  // Without an answer the browser's own words are left, which help nobody.
  const isAnswered = !!error.xhr || error.name !== 'AuthApiError';
  return isAnswered && error.message && error.message !== unknown
    ? error.message
    : 'ERROR_MESSAGES.SIGN_IN_NOT_STARTED';
}
