/*
 * Checks the pure decisions behind signing in, mostly as tables of input and expected result:
 * which way a user is led, why a reply is refused, what the request carries, which addresses are
 * partner launches and how an identity service error is worded. None of it needs Angular's test
 * bed, as the functions depend on their arguments and constants alone.
 */
import type { EventErrorContext } from '@okta/okta-signin-widget/classic';
import { AppConstants } from '../../core/constants/app-constants';
import { isPartnerLaunch } from './login-url';
import { oktaErrorText } from './okta-errors';
import { refusalOf } from './refusal';
import { signInPayload } from './sign-in-payload';
import { signInWay } from './sign-in-way';

const { invalid, Unauthorized, pendingActivation, disable, disableAccount, dischargeUser } =
  AppConstants.loginResponseStatus;

describe('signInWay', () => {
  const link = 'https://id.test';
  const learning = { talentlmsEnabled: true, talentlmsIdpId: 'idp1' };

  // Columns are the name, the server's reply, whether the Okta flow is available, and the expected
  // way. The rows also fix the precedence: learning platform, then link, then password. The
  // learning platform needs the flow and an id that is not blank; without either, the same reply
  // falls back to its link.
  it.each([
    ['nothing is special', {}, true, { by: 'password', okta: 'off' }],
    [
      'the identity service knows the user',
      { oktaEnabled: true, ssoId: '00u' },
      true,
      { by: 'password', okta: 'on' },
    ],
    [
      'it is to learn the user',
      { oktaEnabled: true, ssoId: '' },
      true,
      { by: 'password', okta: 'migrates' },
    ],
    [
      'a link counts before it',
      { app_auth_link: link, oktaEnabled: true },
      true,
      { by: 'identityProvider', link },
    ],
    [
      'the learning platform comes first',
      { app_auth_link: link, ...learning },
      true,
      { by: 'learningPlatform', idpId: 'idp1', link },
    ],
    [
      'but not without the widget',
      { app_auth_link: link, ...learning },
      false,
      { by: 'identityProvider', link },
    ],
    [
      'nor without its id',
      { app_auth_link: link, ...learning, talentlmsIdpId: ' ' },
      true,
      { by: 'identityProvider', link },
    ],
  ])('%s', (_case, reply, hasOktaFlow, way) => {
    expect(signInWay(reply, hasOktaFlow)).toEqual(way);
  });
});

describe('refusalOf', () => {
  const wrongPassword = 'VALIDATION_MESSAGES.INVALID_EMAIL_PASSWORD';
  const disabled = 'VALIDATION_MESSAGES.ACCOUNT_DISABLED_CONTACT';

  // Codes may arrive as numbers or as strings, hence the String() in the second row. The row with
  // userId 5 shows that a refused state outweighs a complete record, and the empty reply yields a
  // refusal with empty text, which differs from no refusal.
  it.each([
    ['a wrong password', { code: invalid, status: 0, message: 'no' }, wrongPassword],
    ['an unknown user', { code: String(Unauthorized) }, wrongPassword],
    ['an account to be activated', { status: pendingActivation }, /activate/],
    ['a disabled account', { status: disable }, disabled],
    ['the other disabled state', { status: disableAccount }, disabled],
    ['a discharged patient', { status: dischargeUser }, /discharged/],
    ['a record does not help such an account', { userId: 5, status: dischargeUser }, /discharged/],
    [
      'another failure has its own words',
      { status: 0, message: 'Too many tries' },
      'Too many tries',
    ],
    ['or none', {}, ''],
  ])('%s', (_case, reply, text) => {
    // Texts that come from the configuration are matched by one telling word, translation keys in
    // full.
    expect(refusalOf(reply)?.text).toEqual(
      text instanceof RegExp ? expect.stringMatching(text) : text,
    );
  });

  // A missing status becomes NaN, which finds no refused state, so the userId decides. The message
  // plays no part once there is a user.
  it.each([0, 6, undefined])('a record with status %s signs in', (status) => {
    expect(refusalOf({ userId: 5, status, message: 'Welcome' })).toBeUndefined();
  });
});

describe('signInPayload', () => {
  // The ä has code 0xE4 and fits into one byte, so this password is encoded directly, without
  // UTF-8.
  const typed = {
    username: 'ann',
    password: 'pässwort',
    otp: '123456',
    sessionId: 's1',
    oktaEnabled: false,
  };

  // A code in place of the password leaves out accessKey even with oktaEnabled set, for there is
  // no password to pass on. In the last row ż and ł lie above 0xFF, so the whole text goes through
  // UTF-8: four letters become seven bytes and twelve Base64 characters.
  it.each([
    ['a password', { code: 'none' }, { password: 'pässwort' }],
    [
      'a code in its place',
      { code: 'instead', oktaEnabled: true },
      { password: '', otp: '123456', sessionId: 's1' },
    ],
    ['both', { code: 'also' }, { password: 'pässwort', otp: '123456', sessionId: 's1' }],
    [
      'both, for the identity service',
      { code: 'also', oktaEnabled: true },
      { password: 'pässwort', otp: '123456', sessionId: 's1', accessKey: btoa('pässwort') },
    ],
    // UTF-8 where one byte a character does not do.
    [
      'a password of any script',
      { code: 'none', oktaEnabled: true, password: 'żółw' },
      { password: 'żółw', accessKey: 'xbzDs8WCdw==' },
    ],
  ] as const)('%s', (_case, given, sent) => {
    // toEqual also fails on surplus fields, so the first row proves that the typed otp and
    // sessionId stay behind when no code is used.
    expect(signInPayload({ ...typed, ...given })).toEqual({ username: 'ann', ...sent });
  });
});

describe('isPartnerLaunch', () => {
  const patient = { clientId: 'c', patientMRN: '17' };

  // The id has to suit the type: a form needs formId, and a documentCategoryId does not replace
  // it. Without patientMRN the same query is no launch.
  it.each([
    [{ ...patient, type: 'DocumentCategories', documentCategoryId: '4' }, true],
    [{ ...patient, type: 'Forms', formId: '4' }, true],
    [{ ...patient, type: 'Forms', documentCategoryId: '4' }, false],
    [{ ...patient, type: 'visits', formId: '4' }, false],
    [{ clientId: 'c', type: 'Forms', formId: '4' }, false],
    [{ source: 'kestova' }, false],
  ])('%j: %s', (query, isLaunch) => {
    expect(isPartnerLaunch(query)).toBe(isLaunch);
  });
});

describe('oktaErrorText', () => {
  // This error has its code inside the response and an empty summary, so the text has to be found
  // by the code.
  const lockedOut = { responseJSON: { errorCode: 'E0000119', errorSummary: '' } };
  // The middle column says whether tokens were already there. With them a 401 keeps its own
  // message; without them a failed authentication reads as a wrong password.
  it.each([
    [{ statusCode: 401, message: 'Authentication failed' }, false, 'INVALID_EMAIL_PASSWORD'],
    [{ statusCode: 401, message: 'Not for you' }, true, 'Not for you'],
    [{ statusCode: 401, message: 'Invalid token provided' }, false, 'SIGN_IN_LAPSED'],
    [{ xhr: lockedOut, message: 'Locked' }, false, 'ACCOUNT_LOCKED_OUT'],
    [{ statusCode: 429, message: 'Too many requests' }, false, 'Too many requests'],
  ])('%o', (error, hasTokens, text) => {
    // Anchored at the end only, so a translation key matches whatever group it stands in.
    expect(oktaErrorText(error as EventErrorContext, hasTokens)).toMatch(new RegExp(`${text}$`));
  });
});
