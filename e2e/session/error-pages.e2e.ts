/*
 * Checks where wrong or forbidden addresses lead, signed out and as a patient. Without a session,
 * both addresses tried offer a link to the login page. With one, staff addresses end on the
 * access-denied page, and both error pages must pass the accessibility check.
 */
import { expectAccessible } from '../support/accessibility';
import { openSignedIn } from '../support/session';
import { userNameField } from '../support/sign-in';
import { expect, test } from '../support/test';

test('who is signed out gets from a wrong address to the login page', async ({ page }) => {
  for (const path of ['/nowhere', '/access-denied']) {
    await page.goto(path);
    await page.getByRole('link', { name: 'Sign in' }).click();
    await expect(userNameField(page)).toBeVisible();
  }
});

test('the pages for a wrong address and a missing right are accessible', async ({
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'patient', '/patient-activity');
  await expect(page).toHaveURL('/access-denied');
  await expect(page.locator('app-access-denied')).toBeVisible();
  await expectAccessible(page);

  const ofStaff = [
    '/user/search-patients',
    '/user/details',
    '/user/invite/search-patients',
    '/user/add/alternate-lists',
    '/document-center/select-document',
    '/schedule-center/filter',
    '/schedule-center/staff-partner-search',
    '/schedule-center/visits/create-visit',
    '/schedule-center/visits/view-modify-event',
    '/schedule-center/visits/visit-filter',
  ];
  // A goto is a full load, so the right is judged from the address alone, not from a click inside
  // the app.
  for (const path of ofStaff) {
    await page.goto(path);
    // The path serves as the message, so a failure names the address that didn't lead there.
    await expect(page, path).toHaveURL('/access-denied');
  }

  await page.goto('/not-found');
  await expect(page.locator('app-not-found')).toBeVisible();
  await expectAccessible(page);
});
