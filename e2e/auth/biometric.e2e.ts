/*
 * Checks signing in with biometry against a phone whose plugins are replaced by ones the test
 * controls. Phone.hold has to come before the first sign-in. A test then signs in by hand, waits
 * until the phone has kept the user, and signs out, which makes the app try biometry. What
 * happened is read from two records: the plugin calls on the phone and the login requests at the
 * platform.
 */
import type { Page } from '@playwright/test';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { closeMessage } from '../support/alerts';
import { button, chooseFromMenu } from '../support/controls';
import { loseNetwork } from '../support/network';
import { Phone } from '../support/phone';
import { lastCode, passwordField, signIn, signOut } from '../support/sign-in';
import { expect, test } from '../support/test';

const keychain = 'NativeBiometric';

test('biometry signs in who signed in last, until the user declines', async ({
  page,
  platform,
}) => {
  const nurse = platform.account('nurse');
  const phone = await Phone.hold(page, 'android');
  await signIn(page, nurse);
  // Signing out sooner could find nothing on the phone to sign in with.
  await phone.untilUserIsKept();

  await signOut(page);
  // One request comes from the typed sign-in and the other from biometry, as nobody fills in the
  // form a second time.
  await expect.poll(() => platform.received(ApiEndpoints.loginApi)).toHaveLength(2);
  await expect(page).toHaveURL('/home');
  expect(phone.asked(keychain, 'getSecureData')).toEqual([
    expect.objectContaining({
      reason: `Use your fingerprint or face to sign in as ${nurse.username}`,
    }),
  ]);
  expect(platform.received(ApiEndpoints.loginApi)[1].body).toMatchObject({
    username: nurse.username,
    password: nurse.password,
  });

  // Replacing the plugin's method while the app runs lets the same phone refuse from now on. The
  // user must then stay on the login page and be able to type.
  phone.plugins[keychain]['getSecureData'] = () => Promise.reject(new Error('User cancelled'));
  await signOut(page);
  await expect(page).toHaveURL('/login');
  await signIn(page, nurse);
  await expect(page).toHaveURL('/home');
});

test('the phone learns a password that was changed elsewhere', async ({ page, platform }) => {
  const nurse = platform.account('nurse');
  const phone = await Phone.hold(page, 'ios');
  await signIn(page, nurse);
  await phone.untilUserIsKept();

  // With this setting the platform wants a code besides the password, which is why both are filled
  // in below.
  nurse.oneTimeCode = 'also';
  const former = nurse.password;
  // Changed at the platform alone. The phone still holds the former password, tries it in vain and
  // leaves it in the field.
  nurse.password = 'a newer one';
  await signOut(page);
  await expect(passwordField(page)).toHaveValue(former);
  await passwordField(page).fill(nurse.password);
  await page.getByLabel('Digit 1 of 6').pressSequentially(lastCode(platform));
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL('/home');
  // Polled, because the phone may store the new password after the home page has already appeared.
  await expect
    .poll(() => phone.asked(keychain, 'setData').at(-1))
    .toMatchObject({ value: nurse.password });
});

test('biometry goes on signing in who has changed the address to sign in with', async ({
  page,
  platform,
}) => {
  const nurse = platform.account('nurse');
  const phone = await Phone.hold(page, 'android');
  await signIn(page, nurse);
  await phone.untilUserIsKept();
  await chooseFromMenu(page, 'My profile');
  await page.locator('input[type=email]').fill('ann@new.test');
  await button(page, 'Update').click();
  await closeMessage(page, 'Your profile is saved.');

  await signOut(page);
  const names = () =>
    platform.received(ApiEndpoints.loginApi).map(({ body }) => Object(body)['username']);
  await expect.poll(names).toHaveLength(2);
  await expect(page).toHaveURL('/home');
  expect(names()[1]).toBe('ann@new.test');
  // The address is part of the key, so the password has to be stored anew under the changed one.
  await expect
    .poll(() => phone.asked(keychain, 'setData').at(-1))
    .toMatchObject({ key: 'password:ann@new.test', value: nurse.password });
});

test('the phone keeps no password that a code stood in for', async ({ page, platform }) => {
  const nurse = platform.account('nurse');
  nurse.oneTimeCode = 'instead';
  const phone = await Phone.hold(page, 'ios');
  // The copy carries a wrong password, while the account at the platform keeps the right one.
  await signIn(page, { ...nurse, password: 'not it' });
  await expect(page.getByRole('alert')).toBeVisible();
  await page.getByRole('button', { name: 'Use a code instead' }).click();
  await expect(page.getByText('We have sent a code')).toBeVisible();
  await page.getByLabel('Digit 1 of 6').pressSequentially(lastCode(platform));
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL('/home');
  // Waits until the app has written to the phone's database. Looking at the stored secrets right
  // after the sign-in could be too early to notice a wrong one.
  await expect.poll(() => phone.asked('CapacitorSQLite', 'run')).toHaveLength(1);
  expect(JSON.stringify(phone.asked(keychain, 'setData'))).not.toContain('not it');
});

/**
 * One phone refuses at once, the other returns a promise that never settles. Waiting for the
 * second without a limit would block the sign-in for good.
 */
const brokenPhones = [
  ['can keep nothing', () => Promise.reject(new Error('No room'))],
  ['never answers', () => new Promise(() => undefined)],
] as const;
for (const [what, fail] of brokenPhones) {
  test(`a phone that ${what} stops nobody`, async ({ page, platform }) => {
    const phone = await Phone.hold(page, 'ios', {
      [keychain]: { setData: fail },
      CapacitorSQLite: { createConnection: fail },
    });
    await signIn(page, platform.account('nurse'));
    await expect(page).toHaveURL('/home');
    const { username } = platform.account('nurse');
    // Shows that the app did ask the phone to keep the password, so the failure really took place.
    await expect
      .poll(() => phone.asked(keychain, 'setData'))
      .toContainEqual(expect.objectContaining({ key: `password:${username}` }));
  });
}

const entrances: [when: string, enterLoginPage: (page: Page) => Promise<unknown>][] = [
  ['at the start', (page) => page.goto('/login')],
  [
    'in an app that runs',
    async (page) => {
      // Covers the browser's own value in this document and would be lost on a full page load. The
      // login page is therefore reached again by moving within the app.
      await page.evaluate(() => Object.defineProperty(navigator, 'onLine', { value: false }));
      await page.getByRole('button', { name: 'Forgot your password?' }).click();
      await expect(page).toHaveURL('/forgot-password');
      await page.goBack();
    },
  ],
];
for (const [when, enterLoginPage] of entrances) {
  test(`without a network ${when} biometry opens the offline forms`, async ({ page, platform }) => {
    const phone = await Phone.hold(page, 'ios');
    await signIn(page, platform.account('nurse'));
    await phone.untilUserIsKept();

    // The user opens the app again somewhere without a network.
    phone.plugins[keychain]['isDataSaved'] = () => ({ isSaved: false });
    // Counts just the lookups of a password, as the phone can be asked about other keys too.
    const lookedUp = () =>
      phone
        .asked(keychain, 'isDataSaved')
        .filter((call) => JSON.stringify(call).includes('password:'));
    await signOut(page);
    await expect.poll(lookedUp).toHaveLength(1);
    // The phone denied having a password during the sign-out, so that biometry would not sign in
    // right away. It admits to one after that lookup is over.
    phone.plugins[keychain]['isDataSaved'] = () => ({ isSaved: true });
    await loseNetwork(page);
    // Nor does every phone's store of secrets answer at once.
    const { getData } = phone.plugins[keychain];
    // Fails a single time: the replacement puts the original method back before it rejects. The
    // app has to ask again to reach the offline forms.
    phone.plugins[keychain]['getData'] = () => {
      phone.plugins[keychain]['getData'] = getData;
      return Promise.reject(new Error('Failed to get data'));
    };
    await enterLoginPage(page);
    await expect(page).toHaveURL('/form-center/offline-forms');
  });
}
