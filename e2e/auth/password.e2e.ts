/*
 * Tests the sign-in by user name and password, from the first key press to the home page, along
 * with refusals, the remembered name and the organisation chosen by a link. The account objects of
 * the platform are live, so a test changes one before signing in to get a special case. Where
 * timing matters, an answer or a script is held back and released by hand, with a wait in between
 * for proof that the request is under way. What the server received then shows whether something
 * was sent twice, too early or for the wrong person.
 */
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { storageKeys } from '../../src/app/core/constants/storage-keys';
import type { AccountState } from '../../local-platform/world/people';
import { expectAccessible } from '../support/accessibility';
import {
  giveUserName,
  giveUserNameHere,
  passwordField,
  signIn,
  signInHere,
  signOut,
  userNameField,
} from '../support/sign-in';
import { expect, test } from '../support/test';

const refusal = "We couldn't sign you in";

test('a nurse signs in with her password, once', async ({ page, platform }) => {
  const nurse = platform.account('nurse');
  // On a slow line the next page is still on its way when the answer has come. From the start, or
  // it is fetched ahead while the user types.
  let arrive = () => {};
  // The executor runs at once, so `arrive` is already the resolver when the first script is asked
  // for.
  const arrived = new Promise<void>((resolve) => (arrive = resolve));
  // Scripts wait here until `arrive()` is called. Afterwards the promise is settled and they pass
  // straight through.
  await page.route('**/chunk-*.js', (route) => arrived.then(() => route.continue()));
  await giveUserName(page, nurse);
  await passwordField(page).fill(nurse.password);
  await page.keyboard.press('Enter');
  // A second Enter right behind the first must not start a second sign-in. The third, below, comes
  // when the token is stored but the next page is still missing.
  await page.keyboard.press('Enter');
  // The function runs in the browser and can't see this file's variables, so the key is passed as
  // an argument.
  await page.waitForFunction((key) => localStorage.getItem(key), storageKeys.authToken);
  await expect(page.getByText('Please wait')).toBeAttached();
  await page.keyboard.press('Enter');
  arrive();

  await expect(page).toHaveURL('/home');
  await expect.poll(() => platform.receivedEvents('joinToApp').length).toBeGreaterThan(0);
  // Three presses of Enter, but `more` has to be empty: one login went out.
  const [login, ...more] = platform.received(ApiEndpoints.loginApi);
  expect(more).toEqual([]);
  expect(login.body).toMatchObject({ username: nurse.username, platform: 'web' });
  expect(login.headers['authentication-token']).toBeUndefined();

  // With a session, the login address leads home, even when it names an organisation.
  await page.goto('/login?source=kestova');
  await expect(page).toHaveURL('/home');
});

test('a wrong password can be corrected on the spot', async ({ page, platform }) => {
  const nurse = platform.account('nurse');
  // The copy has the wrong password, and the account itself keeps the right one for the second
  // try.
  await signIn(page, { ...nurse, password: 'not it' });
  await expect(page.getByRole('alert')).toContainText(refusal);

  await page.getByRole('button', { name: 'Show password' }).click();
  const password = passwordField(page);
  await expect(password).toHaveAttribute('type', 'text');
  await password.fill(nurse.password);
  await page.getByRole('button', { name: 'Sign in' }).click();
  await expect(page).toHaveURL('/home');
});

const refused: [AccountState, string][] = [
  ['pending', 'contact administrator to activate'],
  ['disabled', 'This account is switched off'],
  ['discharged', 'User has been discharged'],
];
for (const [account, message] of refused) {
  test(`a ${account} account gets a word and no session`, async ({ page, platform }) => {
    const person = platform.account('patient');
    person.account = account;
    await signIn(page, person);

    await expect(page.getByRole('alert')).toContainText(message);
    await expect(page).toHaveURL('/login');
    expect(await page.evaluate(() => localStorage.getItem('authToken'))).toBeNull();
    // The failure report marks the end of the attempt. Looking for joins before it could pass only
    // because nothing had happened yet.
    await expect.poll(() => platform.reported('Authentication Failure')).toHaveLength(1);
    expect(platform.receivedEvents('joinToApp')).toEqual([]);
  });
}

test('a password that staff gave out is changed at the first sign-in', async ({
  page,
  platform,
}) => {
  const person = platform.account('patient');
  Object.assign(person, { isFirstLogin: true, mustChangePassword: true });
  await signIn(page, person);

  await expect(page).toHaveURL('/reset-password');
  // History state and local storage are turned into one string, so the password would be found
  // however deep it was nested.
  const kept = await page.evaluate(() => JSON.stringify([history.state, { ...localStorage }]));
  expect(kept).not.toContain(person.password);
});

test('the page says what is missing, where it is missing', async ({ page, platform }) => {
  await page.goto('/login');
  const username = userNameField(page);
  await username.press('Enter');
  await expect(page.getByRole('alert')).toHaveText('Please enter your user name.');
  await expect(username).toBeFocused();

  await giveUserName(page, platform.account('nurse'));
  const password = passwordField(page);
  await expect(password).toBeFocused();
  await password.press('Enter');
  await expect(page.getByRole('alert')).toHaveText('Please enter your password.');

  // Both ways back to the first step, Back and "Not you?", keep the name that was typed.
  await page.goBack();
  await expect(username).toHaveValue(platform.account('nurse').username);
  await page.getByRole('button', { name: 'Next' }).click();
  await page.getByRole('button', { name: 'Not you?' }).click();
  await expect(username).toHaveValue(platform.account('nurse').username);
  expect(platform.received(ApiEndpoints.loginApi)).toEqual([]);
  await expectAccessible(page);
});

test('"Not you?" calls off a sign-in whose answer is on its way', async ({ page, platform }) => {
  const answer = platform.faults.hold(ApiEndpoints.loginApi);
  await signIn(page, platform.account('nurse'));
  // Without this wait the sign-in could be called off before its request had reached the server,
  // and no late answer would be tested.
  await answer.hasArrived;
  // The overlay only stops taps.
  await page.getByRole('button', { name: 'Not you?' }).press('Enter');
  const next = platform.account('patient');
  // The name is given on the page as it stands. Loading it anew would drop the held request
  // together with the old page.
  await giveUserNameHere(page, next);
  // The nurse's answer is let go while the form is already the patient's.
  answer.end();
  await passwordField(page).fill(next.password);
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL('/home');
  const present = () => platform.receivedEvents('joinToApp').map(({ userId }) => userId);
  // First the patient has to be seen joining. Only then does the nurse's absence from the list
  // mean something.
  await expect.poll(present).toContain(next.id);
  expect(present()).not.toContain(platform.account('nurse').id);
});

test('an answer that comes when the user has gone elsewhere changes nothing', async ({
  page,
  platform,
}) => {
  const slow = platform.faults.hold(ApiEndpoints.otpEnabledEndpoint);
  await giveUserName(page, platform.account('nurse'));
  await expect.poll(() => platform.received(ApiEndpoints.otpEnabledEndpoint)).toHaveLength(1);
  // The listener is set up before the key press that causes the event, or it could miss it.
  const isGivenUp = page.waitForEvent('requestfailed', (request) =>
    request.url().includes('otp-2fa-enabled'),
  );
  await page.getByRole('button', { name: 'Forgot your password?' }).press('Enter');
  await expect(page).toHaveURL('/forgot-password');
  await isGivenUp;
  slow.end();
  await page.goBack();
  // `fill` waits for a field that can be edited, so this shows that Back led to the user name and
  // that it takes input.
  await page.locator('app-login').getByLabel('User name', { exact: true }).fill('somebody else');
});

test('the user name is remembered when wished', async ({ page }) => {
  await page.goto('/login');
  const username = userNameField(page);
  const remember = page.getByLabel('Remember my user name');
  await username.fill('ann.lee@larkfield.test');
  // The name is kept from here on without any sign-in: the reload follows at once.
  await remember.check();
  await page.reload();
  await expect(username).toHaveValue('ann.lee@larkfield.test');

  await remember.uncheck();
  await page.reload();
  await expect(username).toHaveValue('');
});

test('a link may choose the organisation, whose colours the home page wears', async ({
  page,
  platform,
}) => {
  const nurse = platform.account('nurse');
  const chosen = () => page.evaluate(() => localStorage.getItem('organization'));
  await page.goto('/login?source=kestova');
  await expect(page).toHaveURL('/login');
  expect(await chosen()).toBe('kestova');
  await signInHere(page, nurse);
  const newChat = page.getByRole('button', { name: 'Start a new chat' });
  await expect(newChat).toHaveCSS('background-color', 'rgb(90, 61, 122)');

  await signOut(page);
  await expect(page).toHaveURL('/login');
  // The organisation may be reset a moment after the address has changed, hence the poll.
  await expect.poll(chosen).toBe('default');
});
