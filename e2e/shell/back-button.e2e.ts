/*
 * Presses the back button of a simulated phone in several states of the app and checks what gives
 * way: an open question, the page, or the app itself. The order matters, as each press acts on
 * what the steps before have left open.
 */
import { answerAlert } from '../support/alerts';
import { chooseFromMenu, leavePage } from '../support/controls';
import { Phone } from '../support/phone';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';

test("a phone's back button leads one page back, and out of the app after a question", async ({
  page,
  platform,
}) => {
  platform.world.newestAppVersion = '99.0.0';
  const phone = await Phone.hold(page, 'android');
  const leave = page.getByText('Do you want to leave the app?');
  await openSignedIn(page, platform, 'nurse', '/message-center/messages/active');
  await chooseFromMenu(page, 'Home');
  await expect(page.getByText('A new version of the app is ready for you.')).toBeVisible();
  // The question about the new version outlasts Back, as it can still be answered afterwards.
  await phone.pressBack();
  await answerAlert(page, 'Later');

  await phone.pressBack();
  await expect(leave).toBeVisible();
  // A second press answers the question with staying and does not count as consent to leave.
  await phone.pressBack();
  await expect(leave).toHaveCount(0);
  await expect(page).toHaveURL('/home');

  await leavePage(page, () => page.getByRole('button', { name: 'Education' }).click());
  await expect(page).toHaveURL(/education/);
  await phone.pressBack();
  // The address changes before the pages do, and Back would still be meant for the old one.
  await expect(page.locator('app-home')).toBeVisible();
  await phone.pressBack();
  await page.getByRole('button', { name: 'Leave app' }).click();
  // Counted over the whole test, so none of the earlier presses has closed the app.
  await expect.poll(() => phone.asked('App', 'exitApp')).toHaveLength(1);
});
