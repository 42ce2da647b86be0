/*
 * Follows a forgotten password from the login page through the mailed link to a new one, and then
 * the ways in which the request can fail. The platform's mailbox stands in for the user's mail,
 * and its account shows whether the new password arrived.
 */
import { linksIn } from '../../local-platform/world/mailbox';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { expectAccessible } from '../support/accessibility';
import { userNameField } from '../support/sign-in';
import { expect, test } from '../support/test';
import { expectToast } from '../support/toasts';

test('the platform mails a link for a new password', async ({ page, platform }) => {
  const { username } = platform.account('patient');
  await page.goto('/login');
  await page.getByRole('button', { name: 'Forgot your password?' }).click();
  // Looked up within the forgot-password page, because Ionic can keep the login page, with its own
  // user name field, in the document.
  await page.locator('app-forgot-password').getByLabel('User name').fill(username);
  await page.keyboard.press('Enter');

  await expectToast(page, 'Please check your email');
  await expect(page).toHaveURL('/login');
  // Exactly one mail may go out, and to this user.
  expect(platform.world.mailbox.sent.map(({ to }) => to)).toEqual([username]);

  // Opens the first link of the first mail, as the user would.
  await page.goto(linksIn(platform.world.mailbox.sent[0])[0]);
  await page.getByLabel('New password').fill('Quiet-harbour-7');
  await page.getByRole('button', { name: 'Save' }).click();
  await page.getByRole('link', { name: 'Sign in' }).click();
  await expect(page).toHaveURL('/login');
  // Read from the platform's account, so the page's word alone is not enough.
  expect(platform.account('patient').password).toBe('Quiet-harbour-7');
});

test('the page says what is wrong with the name', async ({ page, platform }) => {
  await page.goto('/forgot-password');
  const username = userNameField(page);
  const problem = page.getByRole('alert');
  await username.press('Enter');
  await expect(problem).toHaveText('Please enter your user name.');
  await username.fill('ann.lee');
  await username.press('Enter');
  await expect(problem).toContainText('name@example.com');

  await username.fill('nobody@larkfield.test');
  await username.press('Enter');
  await expect(problem).toContainText("We couldn't send an email");
  // Three names were submitted but one request arrived: the empty name and the one that is no
  // email address are stopped on the page.
  expect(platform.received(ApiEndpoints.forgotPasswordApi)).toHaveLength(1);
  await expect(username).toBeFocused();
  await expect.poll(() => platform.reported('Forgot Password Failure')).toHaveLength(1);
  await expectAccessible(page);
});

test('a failed request leaves the name, and the arrow leads back', async ({ page, platform }) => {
  // Never ended, so the request keeps failing for the whole test.
  platform.faults.fail(ApiEndpoints.forgotPasswordApi, 500);
  await page.goto('/login');
  await page.getByRole('button', { name: 'Forgot your password?' }).click();
  const username = page.locator('app-forgot-password').getByLabel('User name');
  await username.fill('ann.lee@larkfield.test');
  await username.press('Enter');
  await expectToast(page, 'answer this call with 500');
  // The name must stay in the field, so that the user can try again without typing it anew.
  await expect(username).toHaveValue('ann.lee@larkfield.test');
  await page.getByRole('button', { name: 'Back' }).click();
  await expect(page).toHaveURL('/login');
});
