/*
 * Signs people in at a separate identity service, whose widget the app loads when an account is
 * known there, and follows the tokens until they are renewed or revoked. The way through is name,
 * password, perhaps a second factor, then a token that the app sends along to its own login. Many
 * tests hold a file, a chunk or an answer, let the next person take over the form, and release it
 * to prove that nothing of the first sign-in leaks into the second. What the platform received and
 * what local storage keeps are the evidence. The account's identity has to be set before its name
 * is given, as it decides which way the sign-in goes.
 */
import type { Page } from '@playwright/test';
import type { HeldCall } from '../../local-platform/server/faults';
import type { RunningPlatform } from '../../local-platform/start';
import type { IdentityAccount } from '../../local-platform/world/people';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { storageKeys } from '../../src/app/core/constants/storage-keys';
import { button, goOnWithout } from '../support/controls';
import { holdFiles } from '../support/network';
import { Phone } from '../support/phone';
import {
  giveUserNameHere,
  passwordField,
  signIn,
  signInHere,
  signOut,
  userNameField,
} from '../support/sign-in';
import { expect, test } from '../support/test';
import { expectToast } from '../support/toasts';

// By this name the app signs people in at the identity service.
test.use({ baseURL: ({ platform }, use) => use(`http://okta.localhost:${platform.port}`) });

/**
 * Token calls happen at sign-in too. The quotes in the searched text make it match a whole key or
 * value of the body, so just those that use a refresh token are counted.
 */
const renewals = (platform: RunningPlatform) =>
  platform
    .received('v1/token')
    .filter(({ body }) => JSON.stringify(body).includes('"refresh_token"'));

/**
 * Changes the platform's own account and returns that same object. Calling it is what makes the
 * nurse known to the identity service, even where the result is used just for typing.
 */
function nurseWith(platform: RunningPlatform, identity: IdentityAccount) {
  return Object.assign(platform.account('nurse'), { identity });
}

test('a nurse signs in and out at the identity service', async ({ page, platform }) => {
  const nurse = nurseWith(platform, { id: 'ann' });
  // The wrong password goes into a copy. The account keeps the right one, which is typed next.
  await signIn(page, { ...nurse, password: 'not it' });
  await expect(page.getByRole('alert')).toContainText("We couldn't sign you in");
  // A refusal by the identity service must end the sign-in before the app's own login is asked.
  expect(platform.received(ApiEndpoints.loginApi)).toEqual([]);

  await passwordField(page).fill(nurse.password);
  await page.getByRole('button', { name: 'Sign in' }).click();
  await expect(page).toHaveURL('/home');
  const [login] = platform.received(ApiEndpoints.loginApi);
  // The app's login gets the password in base64 and, in a header, the token that the identity
  // service issued for this very person.
  expect(login.body).toMatchObject({ accessKey: btoa(nurse.password) });
  const token = login.headers['authentication-token'];
  expect(platform.world.identity.find('access', token)).toMatchObject({ personId: nurse.id });

  await signOut(page);
  await expect.poll(() => platform.received('v1/logout')).toHaveLength(1);
  await expect(userNameField(page)).toBeVisible();
  // Signing out must revoke the token at the service and not just forget it in the browser.
  expect(platform.world.identity.find('access', token)).toBeUndefined();
});

test('a second tap right after a refusal is answered too', async ({ page, platform }) => {
  await page.addInitScript(() => {
    // Clicks from inside the page as soon as the alert has text, sooner than a test step could. It
    // has to be installed before the page loads.
    const watch = new MutationObserver(() => {
      if (!document.querySelector('#login-form [role=alert]')?.textContent) return;
      // Stops watching before the click, so the second refusal doesn't set off a third try.
      watch.disconnect();
      document.querySelector<HTMLElement>('#signin')!.click();
    });
    watch.observe(document, { subtree: true, childList: true, characterData: true });
  });
  await signIn(page, { ...nurseWith(platform, { id: 'ann' }), password: 'not it' });
  await expect.poll(() => platform.received('v1/authn')).toHaveLength(2);
  // With no loader left, the second try has been answered as well and isn't stuck behind the
  // first.
  await expect(page.locator('app-loader').getByRole('status')).toHaveCount(0);
});

test('who goes on without waiting can try again, or leave the page to the next person', async ({
  page,
  platform,
}) => {
  const nurse = nurseWith(platform, { id: 'ann' });
  // Without this script the widget can't start, so the sign-in hangs at its first step.
  const lateFile = platform.faults.hold('js/okta-sign-in.classic.min.js');
  await signIn(page, nurse);
  await goOnWithout(page, lateFile);
  await button(page, 'Sign in').click();
  // Held before the script is released. The other way round, the token could arrive before there
  // was anything to hold it.
  const lateAnswer = platform.faults.hold('v1/token');
  lateFile.end();
  await goOnWithout(page, lateAnswer);

  await button(page, 'Not you?').click();
  const next = platform.account('patient');
  await userNameField(page).fill(next.username);
  await page.keyboard.press('Enter');
  await passwordField(page).fill(next.password);
  const answer = page.waitForResponse(/v1\/token/);
  lateAnswer.end();
  // Waits until the late answer has arrived in full, so it has its chance to do harm before the
  // patient submits.
  await (await answer).finished();
  await button(page, 'Sign in').click();
  await expect(page).toHaveURL('/home');
  // The one login is the patient's. A second would mean that the nurse's late token had been used.
  expect(platform.received(ApiEndpoints.loginApi)).toHaveLength(1);
});

test('a file that fails late costs the next person nothing', async ({ page, platform }) => {
  const late = await holdFiles(page, '**/okta-sign-in.classic.min.js', 1);
  await signIn(page, nurseWith(platform, { id: 'ann' }));
  await goOnWithout(page, late);
  await button(page, 'Not you?').click();
  // The next person is known to the identity service too, and so needs the very script whose first
  // load is about to fail.
  const next = Object.assign(platform.account('patient'), { identity: { id: 'maria' } });
  await giveUserNameHere(page, next);
  await passwordField(page).fill(next.password);
  const failure = page.waitForEvent('requestfailed', (request) =>
    request.url().includes('okta-sign-in'),
  );
  // Fails after the next person has typed a password but before it is submitted. The failure must
  // neither disturb the form nor count as the result of the next attempt to load the script.
  late.fail();
  await failure;
  await button(page, 'Sign in').click();
  await expect(page).toHaveURL('/home');
  const [login] = platform.received(ApiEndpoints.loginApi);
  const token = login.headers['authentication-token'];
  expect(platform.world.identity.find('access', token)).toMatchObject({ personId: next.id });
});

/** By keyboard: the overlay only stops taps. */
const sayNotYou = (page: Page) => button(page, 'Not you?').press('Enter');

test('a sign-in that waits for its code leaves the next person alone', async ({
  page,
  platform,
}) => {
  // The page is opened and ready first; only then are chunks held, so what is missing is the code
  // for the sign-in and not the form.
  await page.goto('/login');
  await expect(userNameField(page)).toBeVisible();
  const late = await holdFiles(page, '**/chunk-*.js');
  await signInHere(page, nurseWith(platform, { id: 'ann' }));
  await sayNotYou(page);
  const next = Object.assign(platform.account('patient'), { identity: { id: 'maria' } });
  await giveUserNameHere(page, next);
  // If the abandoned sign-in went on when its code arrives, it could submit this unfinished
  // password.
  await passwordField(page).fill('half of');
  late.end();
  // From here on the widget takes what is submitted.
  await expect(page.locator('#okta-signin-submit')).toBeAttached();
  await passwordField(page).fill(next.password);
  await button(page, 'Sign in').click();
  await expect(page).toHaveURL('/home');
  // The exact list allows one call, with the next person's name and full password. Neither the
  // nurse's details nor the half-typed password may appear.
  expect(platform.received('v1/authn').map(({ body }) => body)).toEqual([
    expect.objectContaining({ username: next.username, password: next.password }),
  ]);
});

/**
 * Each row tells how far the first sign-in gets and how the page is left from there. After the
 * password the user goes on without waiting and then taps; after the second factor the key press
 * works while the overlay is still up.
 */
const lateEnds: [
  after: string,
  secondFactor: IdentityAccount['secondFactor'],
  leave: (page: Page, late: HeldCall) => Promise<void>,
][] = [
  [
    'the password',
    undefined,
    async (page, late) => {
      await goOnWithout(page, late);
      await button(page, 'Not you?').click();
    },
  ],
  ['a second factor', 'asked', sayNotYou],
];
for (const [after, secondFactor, leave] of lateEnds) {
  test(`code that comes late after ${after} leaves nothing of the sign-in to the next person`, async ({
    page,
    platform,
  }) => {
    // The token is held so that there is a moment, after the widget has asked for it, in which the
    // chunks can be held as well.
    const answer = platform.faults.hold('v1/token');
    await signIn(page, nurseWith(platform, { id: 'ann', secondFactor }));
    if (secondFactor) {
      await page.getByLabel('Enter Code').fill('246810');
      await page.keyboard.press('Enter');
    }
    await answer.hasArrived;
    // Placed between the token's request and its answer: the widget has already loaded what it
    // needs, and what is held is the code the app asks for once it has the token.
    const late = await holdFiles(page, '**/chunk-*.js');
    answer.end();
    // The widget has done its part.
    await expect(page.locator('#sign-in-widget')).toBeEmpty();
    await leave(page, late);
    const next = platform.account('patient');
    await giveUserNameHere(page, next);
    await passwordField(page).fill('half of');
    const code = page.waitForEvent('requestfinished', (request) =>
      request.url().includes('chunk-'),
    );
    late.end();
    await code;
    await passwordField(page).fill(next.password);
    await button(page, 'Sign in').click();
    await expect(page).toHaveURL('/home');
    const logins = platform.received(ApiEndpoints.loginApi);
    // Exactly one login, and without a token: the patient isn't known to the identity service, so
    // a token here could come only from the nurse.
    expect(logins.map(({ headers }) => headers['authentication-token'])).toEqual([undefined]);
    // The nurse's tokens must not be left in storage either, where a later start could find them.
    const kept = await page.evaluate(
      (key) => localStorage.getItem(key),
      storageKeys.oktaTokenStorage,
    );
    expect(kept).toBeNull();
  });
}

test('people who are not known there sign in as ever', async ({ page, platform }) => {
  await signIn(page, platform.account('patient'));
  await expect(page).toHaveURL('/home');
  // For somebody the identity service doesn't know, none of its files may even be loaded, so a
  // fault there can't hold up this sign-in.
  expect(platform.requests.filter(({ path }) => path.startsWith('/assets/okta/'))).toEqual([]);
  await signOut(page);
  await expect(page).toHaveURL('/login');
  expect(platform.received('v1/logout')).toEqual([]);
});

test('a lost part of the app leaves the password alone to sign in with', async ({
  page,
  platform,
}) => {
  await page.goto('/login');
  await expect(userNameField(page)).toBeVisible();
  // Cut off after the login page works, so that the code fetched for the identity service is what
  // gets lost.
  await page.route('**/*.js', (route) => route.abort());
  const { username, password } = nurseWith(platform, { id: 'ann' });
  await userNameField(page).fill(username);
  await page.keyboard.press('Enter');
  await passwordField(page).fill(password);
  await page.keyboard.press('Enter');
  await expect(page.getByRole('alert')).toContainText('Failed to initiate authentication');
  await page.unrouteAll({ behavior: 'wait' });
  // Nothing is typed again. Enter alone succeeds, so the name and the password have outlived the
  // failure, and the failed load is tried anew.
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL('/home');
});

test('a second factor is asked for, and a wrong code can be corrected', async ({
  page,
  platform,
}) => {
  await signIn(page, nurseWith(platform, { id: 'ann', secondFactor: 'asked' }));
  const code = page.getByLabel('Enter Code');
  await expect(code).toBeFocused();
  // Leaving the code step and signing in again must lead to a fresh question for the code. The
  // name is still there, so Next is enough.
  await page.getByRole('button', { name: 'Back to sign in' }).click();
  await page.getByRole('button', { name: 'Next' }).click();
  await passwordField(page).fill(platform.account('nurse').password);
  await page.keyboard.press('Enter');

  await code.fill('111111');
  await code.press('Enter');
  await expect(page.getByRole('alert')).toContainText('Invalid Passcode');
  await code.clear();
  // As fast as people type: the widget drops an answer that follows another within 200 ms.
  await code.pressSequentially('246810', { delay: 50 });
  await code.press('Enter');
  await expect(page).toHaveURL('/home');
});

test('a second factor is set up at the first sign-in that needs one', async ({
  page,
  platform,
}) => {
  await signIn(page, nurseWith(platform, { id: 'ann', secondFactor: 'missing' }));
  await page.getByRole('button', { name: 'Configure factor' }).click();
  await expect(page.getByRole('combobox')).toBeFocused();
  await page.getByLabel('Answer').fill('Spinach');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page).toHaveURL('/home');
});

test('tokens are renewed before they expire, at a start, and when the app is in front again', async ({
  page,
  platform,
}) => {
  const { identity } = platform.world;
  // The short life is set before the sign-in, so the first renewal has to come by itself, with no
  // reload and no event.
  identity.nextTokenLife = 123;
  await signIn(page, nurseWith(platform, { id: 'ann' }));
  await expect(page).toHaveURL('/home');
  await expect.poll(() => renewals(platform)).toHaveLength(1);
  // Counts how often the app has told its own server about new tokens, which has to follow each
  // renewal.
  const updates = () => platform.received(ApiEndpoints.manageIdmToken);
  await expect.poll(updates).toHaveLength(1);

  // Set before the reload, so the renewal under test is the one at a start.
  identity.tokenLife = 3700;
  await page.reload();
  await expect.poll(updates).toHaveLength(2);

  identity.tokenLife = 3800;
  // The browser tab never really changes, so the event that tells of it is sent by hand.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect.poll(updates).toHaveLength(3);
  // Polled as well, which gives the last call time to get its status.
  await expect.poll(() => updates().map(({ status }) => status)).toEqual([200, 200, 200]);
  await expect(page).toHaveURL('/home');
});

test('a session that has ended there ends here', async ({ page, platform }) => {
  const nurse = nurseWith(platform, { id: 'ann' });
  platform.world.identity.tokenLife = 123;
  await signIn(page, nurse);
  await expect(page).toHaveURL('/home');
  // Ends the session just at the service. The test touches nothing afterwards, so the app has to
  // find out by itself and go back to the login page.
  platform.world.identity.endSessions(nurse.id);
  await expect(page).toHaveURL('/login');
  await expect(userNameField(page)).toBeVisible();
});

test('an account moves to the identity service at its next sign-in', async ({ page, platform }) => {
  const nurse = nurseWith(platform, { id: '' });
  await signIn(page, nurse);
  await expectToast(page, 'Your account has moved');
  await expect(page).toHaveURL('/login');

  // The move doesn't sign the user in. The name is still in the field, and the same password is
  // then given once more, this time to the identity service.
  await page.getByRole('button', { name: 'Next' }).click();
  await passwordField(page).fill(nurse.password);
  await page.getByRole('button', { name: 'Sign in' }).click();
  await expect(page).toHaveURL('/home');
  // Two sign-ins but one call here: the service was asked to check the password in just one of
  // them.
  expect(platform.received('api/v1/authn')).toHaveLength(1);
});

test('whoever keeps the password mails the link for a new one', async ({ page, platform }) => {
  const nurse = nurseWith(platform, { id: 'ann' });
  const patient = platform.account('patient');
  // Both people use the same form, one known to the identity service and one not, and see the same
  // message.
  for (const { username } of [nurse, patient]) {
    await page.goto('/forgot-password');
    await userNameField(page).fill(username);
    await page.keyboard.press('Enter');
    await expectToast(page, 'Please check your email');
  }
  const bodiesOf = (endpoint: string) =>
    platform.received(endpoint).map(({ body }) => JSON.stringify(body));
  // Each list is compared whole, so a name sent to both places, or to the wrong one, fails the
  // test.
  expect(bodiesOf('api/v1/authn/recovery/password')).toEqual([
    expect.stringContaining(nurse.username),
  ]);
  expect(bodiesOf(ApiEndpoints.forgotPasswordApi)).toEqual([
    expect.stringContaining(patient.username),
  ]);
  expect(platform.world.mailbox.sent.map(({ to }) => to)).toEqual([
    nurse.username,
    patient.username,
  ]);
});

test('biometry signs in at the identity service', async ({ page, platform }) => {
  const nurse = nurseWith(platform, { id: 'ann' });
  const phone = await Phone.hold(page, 'ios');
  await signIn(page, nurse);
  // Signing out before the phone has stored the user would leave biometry with nothing to sign in
  // with.
  await phone.untilUserIsKept();
  await signOut(page);
  // The first call comes from the typed password. The second follows the sign-out with no input,
  // as biometry signs in on its own at the login page.
  await expect.poll(() => platform.received('api/v1/authn')).toHaveLength(2);
  await expect(page).toHaveURL('/home');
});

test('biometry takes nothing over from a sign-in that was called off', async ({
  page,
  platform,
}) => {
  const phone = await Phone.hold(page, 'ios');
  await signIn(page, platform.account('patient'));
  await phone.untilUserIsKept();
  const keychain = phone.plugins['NativeBiometric'];
  const { getSecureData } = keychain;
  // With the prompt refused, the login form stays usable for the next person. The real function is
  // put back later.
  keychain['getSecureData'] = () => Promise.reject(new Error('User cancelled'));
  await signOut(page);
  // Waits until biometry has been tried and refused, so it can't cut into the sign-in that
  // follows.
  await expect.poll(() => phone.asked('NativeBiometric', 'getSecureData')).toHaveLength(1);

  const answer = platform.faults.hold(ApiEndpoints.loginApi);
  await signInHere(page, nurseWith(platform, { id: 'ann' }));
  await answer.hasArrived;
  await sayNotYou(page);
  answer.end();
  // Restored once the nurse's sign-in is called off and its answer released. Going to another page
  // and back then starts biometry again, this time with success.
  keychain['getSecureData'] = getSecureData;
  await button(page, 'Forgot your password?').click();
  await expect(page).toHaveURL('/forgot-password');
  await page.goBack();
  await expect(page).toHaveURL('/home');
  const kept = await page.evaluate(
    (key) => localStorage.getItem(key),
    storageKeys.oktaTokenStorage,
  );
  // Biometry has signed in the patient, who has no tokens from the identity service. Tokens found
  // here would be those of the nurse's abandoned sign-in.
  expect(kept).toBeNull();
});

test('an old return from the identity service leads to the login page', async ({ page }) => {
  // No sign-in is waiting in this fresh browser, so the code and state belong to nothing and the
  // user has to get a working form instead.
  await page.goto('/login/callback?code=abc&state=x');
  await expect(page).toHaveURL('/login');
  await expect(userNameField(page)).toBeVisible();
});
