/*
 * Announces version 99.0.0 and checks who hears of it: an app on a phone offers the way to the
 * store, while a browser stays silent.
 */
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { untilMessagesCanShow } from '../support/alerts';
import { Phone } from '../support/phone';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';

test('phone users are led to the store for a newer app', async ({ page, platform }) => {
  platform.world.newestAppVersion = '99.0.0';
  const phone = await Phone.hold(page, 'ios');
  // Holds back the answer until the start page shows its unread messages, so the news of the
  // version reaches an app already in use.
  const configuration = platform.faults.hold(ApiEndpoints.configuration);
  await openSignedIn(page, platform, 'nurse');
  await expect(page.getByRole('button', { name: 'Messages' })).toContainText('unread');
  configuration.end();
  await expect(page.getByText('A new version of the app is ready for you.')).toBeVisible();
  await page.getByRole('button', { name: 'Update' }).click();
  await expect
    .poll(() => phone.asked('InAppBrowser', 'open'))
    .toEqual([expect.objectContaining({ url: 'https://store.test/vorabel', target: '_system' })]);
  await expect.poll(() => platform.reported('Update App')).toHaveLength(1);
});

test('the browser has the newest app by itself', async ({ page, platform }) => {
  platform.world.newestAppVersion = '99.0.0';
  await openSignedIn(page, platform, 'nurse');
  await expect(page.getByRole('button', { name: 'Messages' })).toContainText('unread');
  // Before the first call there is no status, and the poll goes on. Without this wait and the
  // next, the missing message would prove nothing, as it might just not have come yet.
  await expect.poll(() => platform.received(ApiEndpoints.configuration).at(-1)?.status).toBe(200);
  await untilMessagesCanShow(page);
  await expect(page.getByText('A new version of the app')).toHaveCount(0);
});
