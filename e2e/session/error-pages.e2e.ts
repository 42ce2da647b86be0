import { expectAccessible } from '../support/accessibility';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';

test('the pages for a wrong address and a missing right are accessible', async ({
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'patient', '/patient-activity');
  await expect(page).toHaveURL('/access-denied');
  await expect(page.locator('app-access-denied')).toBeVisible();
  await expectAccessible(page);

  await page.goto('/not-found');
  await expect(page.locator('app-not-found')).toBeVisible();
  await expectAccessible(page);
});
