/*
 * Checks which text a user gets for each kind of failed sign-in, by running oktaErrorText on
 * made-up errors shaped like the widget's.
 */
import { oktaErrorText } from './okta-errors';

/**
 * The default code is not the one for a locked account, so the status and message decide unless a
 * case passes its own.
 */
const answer = (statusCode: number, message: string, errorCode = 'E0000001') => ({
  name: 'AuthApiError',
  message,
  statusCode,
  xhr: { status: statusCode, responseText: '', responseJSON: { errorCode } },
});

it.each([
  ['a wrong password', answer(401, 'Failed'), 'VALIDATION_MESSAGES.INVALID_EMAIL_PASSWORD'],
  ['a locked account', answer(401, '', 'E0000119'), 'VALIDATION_MESSAGES.ACCOUNT_LOCKED_OUT'],
  ['a long pause', answer(401, 'Invalid token provided'), 'VALIDATION_MESSAGES.SIGN_IN_LAPSED'],
  ['another refusal', answer(403, 'Ask your admin.'), 'Ask your admin.'],
  ['no access', { name: 'OAUTH_ERROR', message: 'Ask your admin.' }, 'Ask your admin.'],
  ['a broken server', answer(500, 'Unknown error'), 'ERROR_MESSAGES.SIGN_IN_NOT_STARTED'],
  [
    'no network',
    { name: 'AuthApiError', message: 'Failed to fetch' },
    'ERROR_MESSAGES.SIGN_IN_NOT_STARTED',
  ],
])('tells the user of %s', (_case, error, text) => {
  // No tokens are held here, which a 401 needs to count as a wrong password.
  expect(oktaErrorText(error, false)).toBe(text);
});
