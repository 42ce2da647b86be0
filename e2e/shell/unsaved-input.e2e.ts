/*
 * Types a new display name on the profile page, leaves it unsaved, and tries to get away. While
 * the user keeps editing, the address and the typed text must outlast each attempt; once the user
 * agrees to leave, the text must be gone. The second test starts on the profile page itself, so
 * that Back leads out of the app.
 */
import { answerAlert } from '../support/alerts';
import { chooseFromMenu } from '../support/controls';
import { Phone } from '../support/phone';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';

test('every way off a page asks before it drops what was typed', async ({ page, platform }) => {
  const phone = await Phone.hold(page, 'android');
  const data = { 'user-data': { pushDeepLink: { state: 'forms-center' } } };
  // Functions, so that nothing leaves the page before the loop calls it. The keys double as the
  // messages of failed expectations.
  const ways: Record<string, () => Promise<unknown>> = {
    Back: () => page.goBack(),
    "the phone's button": () => phone.pressBack(),
    'a notification': () => phone.tapNotification(data),
    'the menu': () => chooseFromMenu(page, 'Home'),
    'the sign-out': () => chooseFromMenu(page, 'Sign out'),
  };
  await openSignedIn(page, platform, 'nurse');
  await chooseFromMenu(page, 'My profile');
  const name = page.getByLabel('Display name');
  await expect(name).toHaveValue(/Ann/);
  const address = page.url();
  await name.fill('Ann, your nurse');
  const question = page.locator('ion-alert');
  // Each round has to end as it began, with no alert and the text in place, since the next way
  // starts from there.
  for (const [way, leave] of Object.entries(ways)) {
    await leave();
    await expect(question, way).toBeVisible();
    // The second Back answers the question of the first.
    if (way === 'Back') await page.goBack();
    else await answerAlert(page, 'Keep editing');
    await expect(question, way).toHaveCount(0);
    await expect(page, way).toHaveURL(address);
    await expect(name, way).toHaveValue('Ann, your nurse');
  }

  const asked = page.waitForEvent('dialog');
  // The timer lets `evaluate` return before the reload begins, and the dialog is awaited from
  // before that.
  await page.evaluate(() => setTimeout(() => location.reload()));
  const dialog = await asked;
  expect(dialog.type()).toBe('beforeunload');
  await dialog.dismiss();
  await expect(name).toHaveValue('Ann, your nurse');

  await page.goBack();
  await answerAlert(page, 'Leave without saving');
  // The address changes before the pages do, and Forward would call off the way back.
  await expect(name).toHaveCount(0);
  await expect(page).toHaveURL('/home');
  await page.goForward();
  // The typed text matches /Ann/ as well, so only the next line shows that it was dropped.
  await expect(name).toHaveValue(/Ann/);
  await expect(name).not.toHaveValue('Ann, your nurse');
});

test('Back from the first page asks too, and leaves the app at once', async ({
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'nurse', '/user/profile');
  const name = page.getByLabel('Display name');
  await expect(name).toHaveValue(/Ann/);
  await name.fill('Ann, your nurse');
  await page.goBack();
  await answerAlert(page, 'Keep editing');
  await expect(name).toHaveValue('Ann, your nurse');
  await page.goBack();
  await answerAlert(page, 'Leave without saving');
  await expect(page).toHaveURL(/build-info\.json$/);
});
