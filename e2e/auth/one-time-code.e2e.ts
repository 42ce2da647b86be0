/*
 * Tests signing in with a one-time code, in place of the password or on top of it. Each test first
 * sets `oneTimeCode` on the nurse's account, to 'instead' or 'also', because what the page asks
 * for after the user name depends on it. Valid codes come from `lastCode(platform)`, which is read
 * again after a resend since a new code replaces the old. Lost replies and aborted scripts put the
 * page out of step with the server, and the user must still get in.
 */
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import type { Page } from '@playwright/test';
import { giveUserName, giveUserNameHere, lastCode, passwordField } from '../support/sign-in';
import { expect, test } from '../support/test';

const firstBox = (page: Page) => page.getByLabel('Digit 1 of 6');

test('a code replaces the password, and a late one is sent anew', async ({ page, platform }) => {
  const nurse = platform.account('nurse');
  nurse.oneTimeCode = 'instead';
  // The clock has to be installed before it can be moved on, and doing so ahead of the first page
  // load puts the countdown on the controlled timers from its start.
  await page.clock.install();
  await giveUserName(page, nurse);
  await page.getByRole('button', { name: 'Use a code instead' }).click();
  await expect(page.getByText(`We have sent a code to ${nurse.username}`)).toBeVisible();
  await expect(firstBox(page)).toBeFocused();
  // Only the minutes are matched, as the seconds run on: 04:59, 04:58 and so forth.
  await expect(page.getByText('Valid for 04:')).toBeVisible();
  const firstCode = lastCode(platform);
  await page.getByLabel('Digit 2 of 6').press('Backspace');
  await expect(firstBox(page)).toBeFocused();

  // The countdown began just under five minutes, so this jump takes it past its end.
  await page.clock.fastForward('05:00');
  // The server has replaced the first code, but the page doesn't know by which.
  platform.faults.loseReply(ApiEndpoints.reSendOtpEndpoint);
  await page.getByRole('button', { name: 'Send a new code' }).click();
  await expect(page.getByRole('alert')).toContainText('Something went wrong');
  await page.getByRole('button', { name: 'Send a new code' }).click();
  await expect(page.getByText('Valid for 04:')).toBeVisible();
  expect(platform.received(ApiEndpoints.reSendOtpEndpoint)).toHaveLength(1);

  // Five digits leave the last box empty, which is where the focus must land after the refusal.
  await firstBox(page).pressSequentially('12345');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('alert')).toHaveText('Please enter all 6 digits of the code.');
  await expect(page.getByLabel('Digit 6 of 6')).toBeFocused();
  // The whole code goes in at once, as from a paste, while the sixth box has the focus. It must
  // spread over all six and replace the 12345 typed before.
  await page.keyboard.insertText(lastCode(platform));
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL('/home');
  // Shows that the code just accepted was the replacement.
  expect(lastCode(platform)).not.toBe(firstCode);
});

test('the user can go back to the password', async ({ page, platform }) => {
  const nurse = platform.account('nurse');
  nurse.oneTimeCode = 'instead';
  await giveUserName(page, nurse);
  await page.getByRole('button', { name: 'Use a code instead' }).click();
  await page.getByRole('button', { name: 'Use your password instead' }).click();
  const password = passwordField(page);
  await expect(password).toBeFocused();
  await password.fill(nurse.password);
  await password.press('Enter');
  await expect(page).toHaveURL('/home');
});

test('two-factor wants the password and the code', async ({ page, platform }) => {
  const nurse = platform.account('nurse');
  nurse.oneTimeCode = 'also';
  await giveUserName(page, nurse);
  const password = passwordField(page);
  await expect(password).toBeFocused();
  await password.fill(nurse.password);
  await password.press('Enter');
  await expect(page.getByRole('alert')).toContainText('your password and all 6 digits');

  // A slip in the password doesn't use up the code.
  await password.fill('Larkfeild');
  await firstBox(page).pressSequentially(lastCode(platform));
  await page.getByRole('button', { name: 'Sign in' }).click();
  // The emptied box also tells that the answer has come. Typing sooner could lose digits to the
  // clearing.
  await expect(firstBox(page)).toHaveValue('');
  await password.fill(nurse.password);

  // A wrong code empties the boxes, and the next try starts in the first.
  await firstBox(page).pressSequentially(lastCode(platform) === '111111' ? '222222' : '111111');
  // The code typed is sure to be wrong: 111111, unless that is the valid one, and then 222222.
  await page.getByRole('button', { name: 'Sign in' }).click();
  await expect(firstBox(page)).toHaveValue('');
  await firstBox(page).pressSequentially(lastCode(platform));
  await page.getByRole('button', { name: 'Sign in' }).click();
  await expect(page).toHaveURL('/home');
});

test('a code that a lost answer has used up is replaced at once', async ({ page, platform }) => {
  const nurse = platform.account('nurse');
  nurse.oneTimeCode = 'also';
  await giveUserName(page, nurse);
  await passwordField(page).fill(nurse.password);
  await firstBox(page).pressSequentially(lastCode(platform));
  platform.faults.loseReply(ApiEndpoints.loginApi);
  await page.getByRole('button', { name: 'Sign in' }).click();
  await page.getByRole('button', { name: 'Send a new code' }).click();
  // Once the button has gone the new code exists. Reading `lastCode` earlier could return the one
  // already used up.
  await expect(page.getByRole('button', { name: 'Send a new code' })).toBeHidden();
  await firstBox(page).pressSequentially(lastCode(platform));
  await page.getByRole('button', { name: 'Sign in' }).click();
  await expect(page).toHaveURL('/home');
});

test('where the code boxes were lost on the way, a new page fetches them', async ({
  page,
  platform,
}) => {
  const nurse = platform.account('nurse');
  nurse.oneTimeCode = 'also';
  await page.route('**/chunk-*.js', (route) => route.abort());
  await giveUserName(page, nurse);
  await expect(page.getByRole('alert')).toContainText('Something went wrong.');
  // Waits for handlers still running, so that none of them aborts a script of the next page load.
  await page.unrouteAll({ behavior: 'wait' });
  await page.getByRole('link', { name: 'Try again' }).click();
  await giveUserNameHere(page, nurse);
  await expect(firstBox(page)).toBeVisible();
});
