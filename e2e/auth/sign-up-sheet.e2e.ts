/*
 * Opens the help for people without an account, with the text doubled so that it may not fit, and
 * turns the mouse wheel over it: its last sentence must come into view before the sheet is closed.
 */
import { doubleText } from '../support/large-text';
import { expect, test } from '../support/test';

test('people without an account read how to get one, whatever turns the page', async ({ page }) => {
  await doubleText(page);
  await page.goto('/login');
  await page.getByRole('button', { name: 'How to get one' }).click();
  const sheet = page.locator('ion-modal');
  await expect(sheet.getByText('Ask your care team for an invitation')).toBeVisible();
  await sheet.locator('ion-content').hover();
  await page.mouse.wheel(0, 1000);
  await expect(sheet.getByText('Then you can sign in here')).toBeInViewport({ ratio: 0.9 });
  await sheet.getByRole('button', { name: 'Close' }).click();
  await expect(sheet).toBeHidden();
});
