/*
 * Drives the profile page against a running local platform and checks what a save stores, and what
 * it must leave alone. The accounts that the platform hands out are live objects: a test alters
 * one to stand for a change made elsewhere, and reads the same one after a save. Faults make
 * chosen requests fail or lose their answer, after which the test presses Update again. A test
 * waits for the message of a save before it reads the account, because until then the request may
 * still be under way. The tests at the end use another host name and change a password.
 */
import type { Page } from '@playwright/test';
import { changeSettings } from '../../local-platform/areas/configuration';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../src/app/core/constants/app-constants';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { anotherPage } from '../chat-room/room-page';
import { expectAccessible } from '../support/accessibility';
import { answerAlert, closeMessage } from '../support/alerts';
import { button, chooseFromMenu, openMenu, openTab } from '../support/controls';
import { closeDatePicker, openDatePicker } from '../support/date-picker';
import { Phone } from '../support/phone';
import { openSignedIn } from '../support/session';
import { signIn, signInHere, signOut } from '../support/sign-in';
import { drawSignature } from '../support/signature';
import { expect, test } from '../support/test';
import { expectToast } from '../support/toasts';
import { expectKept, leaveUnasked } from '../support/unsaved-input';

// Nine hours ahead of UTC, all year round.
test.use({ timezoneId: 'Asia/Tokyo' });

// Walks through both tabs before a single Update, so that input from one tab has to survive the
// switch to the other. The account is then compared field by field, and the page is reloaded to
// show that the values come back from the platform and not from the form's memory.
test('a nurse keeps her profile and settings, but gets no taken address', async ({
  page,
  platform,
}) => {
  const nurse = platform.account('nurse');
  const update = page.getByRole('button', { name: 'Update' });
  const picture = page.locator('app-profile-picture .picture > img').first();
  const sites = page.locator('#site-dropdown .chosen');
  await openSignedIn(page, platform, 'nurse', '/user/profile');
  await page.getByLabel('Display name').fill('Ann, your nurse');
  await expectAccessible(page);
  await page.locator('input[type=file]').setInputFiles('src/assets/pwa/icon-72x72.png');
  // The icon is 72 pixels wide, so this width proves that the chosen file is loaded and drawn. An
  // image that is missing or broken has a natural width of 0.
  await expect(picture).toHaveJSProperty('naturalWidth', 72);
  await sites.click();
  await page.getByRole('checkbox', { name: 'Harbour Street' }).click();
  await page.getByRole('button', { name: 'Done' }).click();

  await openTab(page, 'Settings');
  await page.getByLabel('Status message').fill('Back on Monday');
  for (const label of ['Start date', 'Start time']) {
    await openDatePicker(page.getByLabel(label));
    await closeDatePicker(page, 'Done');
  }
  await page.getByLabel('Notification sound').click();
  await page.getByRole('radio', { name: 'Chime' }).check();
  await button(page.locator('app-choose-notification'), 'Back').click();
  // Waits until the sound chooser has left the page, so that the next click cannot land on a page
  // that is still closing. The signature dialog below is awaited for the same reason.
  await expect(page.locator('app-choose-notification')).toHaveCount(0);
  await page.getByRole('button', { name: /draw your signature/i }).click();
  await drawSignature(page);
  await page.locator('#accept').click();
  await expect(page.locator('app-signature')).toHaveCount(0);
  await expectAccessible(page);

  await openTab(page, 'Profile');
  // The text has to match as a whole, so Harbour Street is no longer among the chosen sites after
  // the click on its checkbox. The stored list below holds one id accordingly.
  await expect(sites).toHaveText('Eastgate');
  await update.click();
  await expectToast(page, 'Your profile is saved.');
  await expect(page.locator('ion-menu .name')).toHaveText('Ann, your nurse');
  // The start has to be stored in UTC. Midnight in Tokyo is 15:00 UTC of the day before (15 + 9 =
  // 24), hence the ending T15:00:00Z; the day itself is left open because it depends on when the
  // test runs. The signature's pattern is anchored at the start, so no data URL prefix may precede
  // the image text.
  expect(nurse).toMatchObject({
    outOfOffice: { message: 'Back on Monday', startDateTime: expect.stringMatching(/T15:00:00Z$/) },
    savedSignature: expect.stringMatching(/^iVBOR/),
    notificationSound: 'chime',
    defaultSiteIds: [9],
  });

  await page.reload();
  await expect(page.getByLabel('Display name')).toHaveValue('Ann, your nurse');
  await expect(picture).toHaveJSProperty('naturalWidth', 72);
  await expect(sites).toHaveText('Eastgate');
  const mobile = page.getByRole('textbox', { name: 'Mobile number' });
  // Five digits are too few for the range of 7 to 12. Update is pressed from the Settings tab, so
  // the check must also cover a field in the tab that is not open.
  await mobile.fill('12345');
  await openTab(page, 'Settings');
  await update.click();
  await closeMessage(page, 'Enter a mobile number of 7 to 12 digits.');
  await openTab(page, 'Profile');
  // A valid number again, so that the address is the one thing left to refuse.
  await mobile.fill('6175550199');

  const { username } = platform.account('scheduler');
  await page.locator('input[type=email]').fill(username);
  await update.click();
  await expect(page.getByText('Somebody else has this e-mail address.')).toBeVisible();
  // Read after the refusal is visible, when the answer has come. The nurse must not have received
  // the scheduler's address.
  expect(nurse.username).not.toBe(username);
});

// Registers one test per row: the account, a heading that its form shows, and how many ZIP code
// fields it has. With "as const" the account names stay literal types instead of widening to
// string.
for (const [account, heading, zipFields] of [
  ['patient', 'Alternate contacts', 1],
  ['caregiver', 'You act on behalf of', 0],
] as const) {
  test(`a ${account} has a form of their own, which follows the clinic's switches`, async ({
    page,
    platform,
  }) => {
    await openSignedIn(page, platform, account, '/user/profile');
    await expect(page.getByRole('heading', { name: heading })).toBeVisible();
    await expect(page.getByLabel('ZIP code')).toHaveCount(zipFields);
    await expect(page.getByLabel('First name', { exact: true })).not.toBeEditable();
    const mobile = page.getByRole('textbox', { name: 'Mobile number' });
    await mobile.fill('1 617 555 0199');

    await openTab(page, 'Settings');
    await expect(page.getByText('Notify by text message')).toBeVisible();
    // The settings change while the page stays open, with no reload to fetch them. The account's
    // socket must have joined first, or the news could be sent before anybody listens and the text
    // would stay.
    await platform.sockets.untilJoined(platform.account(account));
    changeSettings(platform, { [ConfigKeys.patientMessageNotification]: '0' });
    await expect(page.getByText('Notify by text message')).toBeHidden();
    // The reply to the first save gets lost, so the page cannot tell whether it was stored and has
    // to say so. Pressing Update again with the same values must then end in an ordinary success.
    platform.faults.loseReply('updateUser');
    await button(page, 'Update').click();
    await closeMessage(page, 'this may have worked already');
    await button(page, 'Update').click();
    await closeMessage(page, 'Your profile is saved.');
    // Typed as "1 617 555 0199", the number is stored without spaces and with a plus sign. The
    // field later shows 6175550199, without the country code.
    expect(platform.account(account).mobile).toBe('+16175550199');

    // What was just saved from here is nobody else's change.
    await openTab(page, 'Profile');
    await expect(mobile).toHaveValue('6175550199');
    await mobile.fill('6175550198');
    // In a window this low the form may have to scroll before Update can be clicked. The tab
    // opened afterwards must nevertheless show its first heading.
    await page.setViewportSize({ width: 390, height: 500 });
    await button(page, 'Update').click();
    await closeMessage(page, 'Your profile is saved.');

    // Nobody scrolls up to look for what a tab begins with.
    await openTab(page, 'Settings');
    await expect(page.getByRole('heading', { name: 'Notifications' })).toBeInViewport();
  });
}

test('a patient adds her ZIP code and changes her address, and signs in as before', async ({
  page,
  platform,
}) => {
  const patient = platform.account('patient');
  // The address now differs from the sign-in name, so the test can tell which of the two the form
  // shows and changes. Without a ZIP code, the patient may still enter one.
  Object.assign(patient, { email: 'santos@mail.test', zip: undefined });
  // Set before the sign-in, so that the session starts with this setting.
  platform.world.tenant.config[ConfigKeys.patientNameDisplay] = AppConstants.patientnameDisplay;
  await signIn(page, patient);
  await chooseFromMenu(page, 'My profile');
  await page.getByLabel('ZIP code').fill('10004');
  const address = page.locator('input[type=email]');
  await expect(address).toHaveValue('santos@mail.test');
  await address.fill('maria@new.test');
  await button(page, 'Update').click();
  await closeMessage(page, 'Your profile is saved.');
  await page.reload();
  await expect(page.getByLabel('ZIP code')).toHaveValue('10004');
  await expect(address).toHaveValue('maria@new.test');
  await signOut(page);
  // The same account signs in once more after its address has changed; reaching the home page
  // shows that the change did not lock the patient out.
  await signInHere(page, patient);
  await expect(page).toHaveURL('/home');
  expect(patient).toMatchObject({ email: 'maria@new.test', zip: '10004' });
});

test('the ZIP code that the clinic has entered meanwhile stays, and is shown', async ({
  page,
  platform,
}) => {
  const patient = Object.assign(platform.account('patient'), { zip: undefined });
  await openSignedIn(page, platform, 'patient', '/user/profile');
  const zip = page.getByLabel('ZIP code');
  await zip.fill('10004');
  // Alters the account behind the open form, which still holds 10004. The save succeeds, but 10001
  // wins, and the field then shows it and is closed to editing.
  Object.assign(patient, { zip: '10001' });
  await button(page, 'Update').click();
  await closeMessage(page, 'Your profile is saved.');
  await expect(zip).toHaveValue('10001');
  await expect(zip).not.toBeEditable();
});

test('a changed profile is not left unasked, a saved or restored one is', async ({
  page,
  platform,
}) => {
  const name = page.getByLabel('Display name');
  const update = page.getByRole('button', { name: 'Update' });
  // As another system has stored it. It bars no save.
  platform.account('nurse').mobile = '+1(617) 555-0199';
  await openSignedIn(page, platform, 'nurse', '/home');
  // Waits for the stored name to appear, so that the value read right after the first call is the
  // loaded one and not that of an empty field.
  const open = async () => {
    await (await openMenu(page)).getByText('My profile').click();
    await expect(name).toHaveValue(/Ann/);
  };
  await open();
  const before = await name.inputValue();
  // Going to the other tab and back must not count as a change: once the old name is restored
  // below, the page has to let the user go without a question.
  await openTab(page, 'Settings');
  await openTab(page, 'Profile');
  await name.fill('Ann, your nurse');
  await expectKept(page, ['arrow', 'back', 'menu']);
  await name.fill(before);
  await leaveUnasked(page, 'arrow', '/home');

  await open();
  await name.fill('Ann, your nurse');
  // The fault lasts until it is ended. A save that failed must leave the input marked as unsaved,
  // so leaving still asks.
  const outage = platform.faults.fail('updateUser', 500);
  await update.click();
  await expectToast(page, 'Something went wrong');
  outage.end();
  await expectKept(page, ['arrow']);
  await update.click();
  await closeMessage(page, 'Your profile is saved.');
  // A second save with nothing changed in between has to succeed as well, and must not make the
  // form look changed again.
  await update.click();
  await closeMessage(page, 'Your profile is saved.');
  await leaveUnasked(page, 'menu', '/home');
});

test("one device's settings undo nothing that was changed on another one", async ({
  page,
  browser,
  platform,
}) => {
  const nurse = platform.account('nurse');
  const update = (device: Page) => device.getByRole('button', { name: 'Update' });
  // The phone loads the profile before the other page saves, so its form keeps the old address and
  // number. That stale copy is what the later saves must not write back.
  const phone = await anotherPage(browser, platform);
  await openSignedIn(phone, platform, 'nurse', '/user/profile');
  await openSignedIn(page, platform, 'nurse', '/user/profile');
  await page.locator('input[type=email]').fill('ann@new.test');
  await page.getByRole('textbox', { name: 'Mobile number' }).fill('6175550199');
  await update(page).click();
  await closeMessage(page, 'Your profile is saved.');

  await openTab(phone, 'Settings');
  await phone.getByLabel('Status message').fill('Back on Monday');
  // With the session data unavailable, the phone's save has to stop before it stores anything: the
  // absence message is still empty afterwards. The fallback to an empty string covers an account
  // that has no absence at all.
  const outage = platform.faults.fail(ApiEndpoints.getUserSessionDataByToken, 500);
  await update(phone).click();
  await expectToast(phone, 'The local platform was told');
  outage.end();
  expect(nurse.outOfOffice?.message ?? '').toBe('');
  await update(phone).click();
  await closeMessage(phone, 'Your profile is saved.');
  // The address and number from the other page stand next to the phone's message, so the save has
  // left alone what was not changed on the phone.
  expect(nurse).toMatchObject({
    ...{ username: 'ann@new.test', mobile: '+16175550199' },
    outOfOffice: { message: 'Back on Monday' },
  });

  await openTab(phone, 'Profile');
  await phone.locator('input[type=email]').fill('ann@phone.test');
  // Now both sides have changed the same field, which cannot be merged. The phone has to ask,
  // naming the address stored meanwhile, and Cancel must keep that one.
  nurse.username = 'ann@desk.test';
  await update(phone).click();
  await expect(phone.getByRole('alertdialog')).toContainText('ann@desk.test');
  await answerAlert(phone, 'Cancel');
  expect(nurse.username).toBe('ann@desk.test');
  // The second device has a context of its own, which the page fixture does not close.
  await phone.context().close();
});

test('an absence that is set with the dates of the last one is not said to be saved', async ({
  page,
  platform,
}) => {
  const nurse = platform.account('nurse');
  // The end has to lie before the page's present time, because the expected message says that the
  // absence is over.
  const summer = { startDateTime: '2026-07-01T13:00:00Z', endDateTime: '2026-07-10T21:00:00Z' };
  nurse.outOfOffice = { ...summer, isOutOfOffice: false, message: '' };
  await openSignedIn(page, platform, 'nurse', '/user/profile');
  await openTab(page, 'Settings');
  await page.getByText('Show me as out of office').click();
  await button(page, 'Update').click();
  await closeMessage(page, 'is over, so nobody would see it');
  // The refused save leaves the old dates as they were.
  expect(nurse.outOfOffice).toMatchObject(summer);

  await button(page, 'Clear the end').click();
  await button(page, 'Clear the start').click();
  await button(page, 'Update').click();
  await closeMessage(page, 'Your profile is saved.');
  // With both dates cleared, the absence is stored with empty strings for them and counts as
  // switched on.
  const untilFurtherNotice = { isOutOfOffice: true, startDateTime: '', endDateTime: '' };
  expect(nurse.outOfOffice).toMatchObject(untilFurtherNotice);
});

test.describe('at the identity service', () => {
  // The port is known once the platform runs, so the base address is built in a fixture. Relative
  // addresses such as /home are resolved against it in both tests of this group.
  test.use({ baseURL: ({ platform }, use) => use(`http://okta.localhost:${platform.port}`) });

  test('a nurse changes her password and signs in with the new one', async ({ page, platform }) => {
    const nurse = Object.assign(platform.account('nurse'), { identity: { id: 'ann' } });
    const password = 'Saline-2-flush';
    const update = page.getByRole('button', { name: 'Update' });
    await signIn(page, nurse);
    await expect(page).toHaveURL('/home');
    await page.goto('/user/profile');
    await openTab(page, 'Password');
    await page.locator('#current-password').fill('not it');
    await page.locator('#new-password').fill(password);
    // Two of the three fields are filled here; the button must stay disabled until the new
    // password is repeated.
    await expect(update).toBeDisabled();
    await page.locator('#confirm-password').fill(password);
    await expectAccessible(page);
    await update.click();
    await closeMessage(page, 'The present password is wrong.');

    await page.locator('#current-password').fill(nurse.password);
    // Starts listening before the click. If the wait began after it, a quick load could be over
    // already and the test would hang until its timeout.
    const backFromSignOut = page.waitForEvent('load');
    await update.click();
    await backFromSignOut;
    await expect(page.getByText('Your new password is set.')).toBeVisible();
    // The copy overrides the password with the new one and leaves the rest of the account as it
    // is.
    await signInHere(page, { ...nurse, password });
    await expect(page).toHaveURL('/home');
  });

  test('a phone signs in with the password that was just changed on it', async ({
    page,
    platform,
  }) => {
    const nurse = Object.assign(platform.account('nurse'), { identity: { id: 'ann' } });
    const { password: former } = nurse;
    const password = 'Saline-2-flush';
    const phone = await Phone.hold(page, 'android');
    await signIn(page, nurse);
    // The app must have stored the user on the phone before the password changes, since the
    // sign-in at the end relies on what is kept there.
    await phone.untilUserIsKept();
    await chooseFromMenu(page, 'My profile');
    await openTab(page, 'Password');
    await page.locator('#current-password').fill(former);
    await page.locator('#new-password').fill(password);
    await page.locator('#confirm-password').fill(password);
    await button(page, 'Update').click();
    // The test types no password after the change. One request for the kept credentials, followed
    // by the home page, shows that the phone signed in by itself and with the new password.
    await expect.poll(() => phone.asked('NativeBiometric', 'getSecureData')).toHaveLength(1);
    await expect(page).toHaveURL('/home');
  });
});
