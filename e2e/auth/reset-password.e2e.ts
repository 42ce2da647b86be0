/*
 * Tests the page on which a patient replaces a password that staff gave out. `signInFirst`
 * prepares the account, signs in and returns the live account object, so a test can compare its
 * password before and after. `choosePassword` fills in both fields and submits with Enter. The
 * tests then follow the ways this can go: done at once, refused, failed, interrupted by Back or a
 * reload, and at the identity service, where the user has to sign in once more.
 */
import type { Page } from '@playwright/test';
import type { RunningPlatform } from '../../local-platform/start';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { expectAccessible } from '../support/accessibility';
import { passwordField, signIn, signOut, userNameField } from '../support/sign-in';
import { expect, test } from '../support/test';
import { expectToast } from '../support/toasts';

/**
 * Long enough for the plain rule of at least 8 characters, and free of the patient's name, which
 * the identity service's rule asks for.
 */
const ownPassword = 'Quiet-Harbor7';
const welcome = 'Your nurse will write to you today.';

/** A patient signs in with a password that staff gave out. */
async function signInFirst(page: Page, platform: RunningPlatform) {
  const patient = platform.account('patient');
  Object.assign(patient, { isFirstLogin: true, mustChangePassword: true });
  // Set before the sign-in, so that the message is there whenever the app reads its configuration.
  platform.world.tenant.config[ConfigKeys.newPatientWelcomeMessage] = welcome;
  await signIn(page, patient);
  await untilAsked(page);
  return patient;
}

/** The login page has a password field too, and goes only after this page has come. */
async function untilAsked(page: Page) {
  await expect(page.getByLabel('Repeat the password')).toBeVisible();
  // While the login page is still there, the locator finds two fields, and Playwright refuses to
  // fill either.
  await expect(passwordField(page)).toHaveCount(1);
}

async function choosePassword(page: Page, password: string) {
  await untilAsked(page);
  await passwordField(page).fill(password);
  await page.getByLabel('Repeat the password').fill(password);
  await page.keyboard.press('Enter');
}

test('a patient replaces the first password and is welcomed', async ({ page, platform }) => {
  const patient = await signInFirst(page, platform);
  // The string is taken now, because the same object holds the new password after the change.
  const firstPassword = patient.password;
  await choosePassword(page, ownPassword);

  await expect(page).toHaveURL('/home');
  await expectToast(page, 'Your new password is set.');
  await expect(page.getByText(welcome)).toBeVisible();
  expect(patient.password).toBe(ownPassword);
  const { body } = platform.received(ApiEndpoints.resetPassword)[0];
  expect(body).toMatchObject({ oldPassword: firstPassword, username: patient.username });
  // The report may go out after the home page is shown, so it is waited for.
  await expect.poll(() => platform.reported('Set Enrollment Password')).toHaveLength(1);
});

test('the page says what is missing, and sends nothing', async ({ page, platform }) => {
  await signInFirst(page, platform);
  const password = passwordField(page);
  // Five characters are too few for the rule of 8, and the focus stays where the mistake is.
  await password.fill('short');
  await password.press('Enter');
  await expect(page.getByRole('alert')).toContainText('at least 8 characters');
  await expect(password).toBeFocused();

  // Now the first field is good and the second empty, so both the message and the focus move on.
  await password.fill(ownPassword);
  await password.press('Enter');
  await expect(page.getByRole('alert')).toHaveText('Please fill in every field.');
  await expect(page.getByLabel('Repeat the password')).toBeFocused();
  expect(platform.received(ApiEndpoints.resetPassword)).toEqual([]);
  await expectAccessible(page);
});

test('the first password opens nothing else, neither at once nor later', async ({
  page,
  platform,
}) => {
  const patient = await signInFirst(page, platform);
  // Neither a typed address nor, below, an entry of the menu gets past the change of password.
  await page.goto('/home');
  await expect(page).toHaveURL('/reset-password');
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByRole('navigation', { name: 'Menu' }).getByText('My profile').click();
  // The address is checked only after the menu has closed. It was right before the tap as well, so
  // an earlier look would prove nothing.
  await expect(page.getByRole('navigation', { name: 'Menu' })).toBeHidden();
  await expect(page).toHaveURL('/reset-password');
  await signOut(page);
  await expect(userNameField(page)).toBeVisible();

  // Nothing has been changed yet, so the password from staff still signs in and the demand comes
  // back.
  await signIn(page, patient);
  await choosePassword(page, ownPassword);
  await expect(page).toHaveURL('/home');
  // After the change a reload stays at home: the demand doesn't return.
  await page.reload();
  await expect(page.getByText('Welcome, Maria')).toBeVisible();
});

test('after a reload the old password is lost, and the server refuses', async ({
  page,
  platform,
}) => {
  const patient = await signInFirst(page, platform);
  await page.reload();
  await choosePassword(page, ownPassword);

  await expect(page.getByRole('alert')).toContainText("We couldn't change your password.");
  await expect(page).toHaveURL('/reset-password');
  expect(platform.received(ApiEndpoints.resetPassword)[0].body).toMatchObject({ oldPassword: {} });
  expect(patient.password).not.toBe(ownPassword);
});

test('a failed request leaves what was typed, for another try', async ({ page, platform }) => {
  await signInFirst(page, platform);
  const outage = platform.faults.fail(ApiEndpoints.resetPassword, 500);
  await choosePassword(page, ownPassword);
  await expectToast(page, 'answer this call with 500');

  // The failure lasts until it is ended here. Submit is then pressed without filling in anything,
  // so the fields must have kept their text.
  outage.end();
  await page.getByRole('button', { name: 'Submit' }).click();
  await expect(page).toHaveURL('/home');
});

test('Back keeps the page, also while the password is being set', async ({ page, platform }) => {
  await signInFirst(page, platform);
  const slow = platform.faults.hold(ApiEndpoints.resetPassword);
  await choosePassword(page, ownPassword);
  // The request has to be at the server before Back is pressed, or the test would miss the moment
  // it is about.
  await expect.poll(() => platform.received(ApiEndpoints.resetPassword)).toHaveLength(1);
  // Called inside the page, because `page.goBack()` would wait for a navigation, and the page is
  // meant to stay.
  await page.evaluate(() => history.back());
  slow.end();
  await expect(page).toHaveURL('/home');
});

test('a change whose answer was lost can be sent again', async ({ page, platform }) => {
  const patient = await signInFirst(page, platform);
  // The server has taken it.
  const loss = platform.faults.fail(ApiEndpoints.resetPassword, 500);
  await choosePassword(page, ownPassword);
  await expectToast(page, 'answer this call with 500');
  // Gives the account the state that a successful change leaves. The second submit then comes when
  // the old password is no longer valid, and must still lead home.
  Object.assign(patient, { password: ownPassword, mustChangePassword: false });
  loss.end();
  await page.getByRole('button', { name: 'Submit' }).click();
  await expect(page).toHaveURL('/home');
});

test.describe('at the identity service', () => {
  // The port is known only once the platform runs, so the address is worked out from the fixture.
  // Relative addresses such as /login then resolve to this host.
  test.use({ baseURL: ({ platform }, use) => use(`http://okta.localhost:${platform.port}`) });

  test('users choose a stronger password and sign in again with it', async ({ page, platform }) => {
    // Set before `signInFirst`, so that the sign-in already meets an account with an identity.
    platform.account('patient').identity = { id: 'maria' };
    const patient = await signInFirst(page, platform);
    // Maria-Harbor7 is long enough but contains her first name, so the page turns it down without
    // asking the server.
    await choosePassword(page, `${patient.firstName}-Harbor7`);
    await expect(page.getByText('no name in it')).toBeVisible();
    expect(platform.received(ApiEndpoints.resetPassword)).toEqual([]);

    await choosePassword(page, ownPassword);
    // Unlike elsewhere, the change ends at the login form, and the welcome is already shown there.
    await expect(page).toHaveURL('/login');
    await expect(page.getByText('Please sign in with it.')).toBeVisible();
    await expect(page.getByText(welcome)).toBeVisible();
  });
});
