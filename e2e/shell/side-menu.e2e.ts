/*
 * Drives the side menu as a user would, first by keyboard through several pages and then by mouse
 * to sign out. The first test watches the focus, the address and the browser's history together,
 * since opening, closing and choosing in the menu touch all three. The second reads from the
 * platform how many sign-outs have arrived.
 */
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { expectAccessible } from '../support/accessibility';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';

test('the menu leads on by keyboard, and back past where it was opened', async ({
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'nurse');
  const menu = page.getByRole('navigation', { name: 'Menu' });
  // While pages change places, both have the button.
  const openMenu = (on: string) =>
    page.locator(on).getByRole('button', { name: 'Menu' }).press('Enter');

  await openMenu('app-home');
  await expect(menu.getByRole('button', { name: 'Home' })).toHaveAttribute('aria-current', 'page');
  // It takes the focus when it has slid in, and can be closed from then on.
  await expect(menu).toBeFocused();
  await expectAccessible(page);
  await page.keyboard.press('Escape');
  // Closing has to give the focus back to the button, because the next Enter is pressed on
  // whatever has it.
  await expect(page.getByRole('button', { name: 'Menu' })).toBeFocused();
  await page.keyboard.press('Enter');
  await menu.getByRole('button', { name: 'Documents' }).press('Enter');
  await expect(page).toHaveURL('/document-center');
  await expect(menu).toBeHidden();

  await openMenu('app-documents');
  await menu.getByRole('button', { name: 'Visits' }).press('Enter');
  await menu.getByRole('button', { name: 'Calendar' }).press('Enter');
  await expect(page).toHaveURL('/schedule-center/visits');
  // While it is still in view, Back only closes the menu.
  await expect(menu).toBeHidden();
  // The menu was last opened on the documents page, yet Back leads from the calendar to '/home',
  // past '/document-center'.
  await page.goBack();
  await expect(page).toHaveURL('/home');

  await openMenu('app-home');
  // 'Visits' was unfolded on the way to the calendar; a newly opened menu starts with it folded.
  await expect(menu.getByRole('button', { name: 'Visits' })).toHaveAttribute(
    'aria-expanded',
    'false',
  );
});

test('signing out from the menu ends the session', async ({ page, platform }) => {
  await openSignedIn(page, platform, 'patient');
  await page.getByRole('button', { name: 'Menu' }).click();
  // The second click of the pair must not send another sign-out.
  await page.getByRole('button', { name: 'Sign out' }).dblclick();
  await expect(page).toHaveURL('/login');
  await expect.poll(() => platform.received(ApiEndpoints.logout)).toHaveLength(1);
  await page.goto('/home');
  await expect(page).toHaveURL('/login');
  // Counted again after the visit to '/home', which has led back to the login without a further
  // call.
  expect(platform.received(ApiEndpoints.logout)).toHaveLength(1);
});
