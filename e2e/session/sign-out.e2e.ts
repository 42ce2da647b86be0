import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { Phone } from '../support/phone';
import { signIn, signInHere, signOut } from '../support/sign-in';
import { expect, test } from '../support/test';

test('the next user has nothing to do with the last one', async ({ page, platform }) => {
  const slow = platform.faults.hold(ApiEndpoints.messageFormCount);
  await signIn(page, platform.account('nurse'));
  await expect(page.getByText('Welcome, Ann')).toBeVisible();
  await expect.poll(() => platform.received(ApiEndpoints.messageFormCount).length).toBeTruthy();
  await signOut(page);
  await expect(page).toHaveURL('/login');
  await signInHere(page, platform.account('patient'));
  await expect(page.getByText('Welcome, Maria')).toBeVisible();

  // The server now refuses the nurse's token, and only hers.
  slow.end();
  await expect(page.getByRole('button', { name: 'Messages' })).toContainText('1 unread');
  await page.reload();
  await expect(page.getByText('Welcome, Maria')).toBeVisible();
});

test('a phone keeps neither notifications nor visits to other sites', async ({
  page,
  platform,
}) => {
  // Biometry is off, since it would sign the nurse in again at once.
  const phone = await Phone.hold(page, 'android', {
    NativeBiometric: { isDataSaved: () => ({ isSaved: false }) },
  });
  await signIn(page, platform.account('nurse'));
  await expect(page).toHaveURL('/home');
  const emptied = () => phone.asked('PushNotifications', 'removeAllDeliveredNotifications').length;
  // The start empties the tray, after a while.
  await expect.poll(emptied).toBe(1);
  await phone.pause();
  await phone.resume();
  await expect.poll(emptied).toBe(2);

  await signOut(page);
  await expect(page).toHaveURL('/login');
  await expect.poll(emptied).toBe(3);
  expect(phone.asked('InAppBrowser', 'open')).toMatchObject([
    { features: expect.stringContaining('clearcache=yes') },
  ]);
  expect(phone.asked('InAppBrowser', 'close')).toHaveLength(1);
});
