/*
 * Removes two of eight recipients with the Enter key. After the first removal the focus must be on
 * the next Remove button, where a second Enter takes effect.
 */
import { expect, openPiece, test } from '../support/gallery';

test('chosen recipients are taken off by keyboard, one after the other', async ({ page }) => {
  await openPiece(page, 'recipients/chosen');
  await page.getByText('Chosen recipients (8)').press('Enter');
  await page.getByRole('button', { name: 'Remove George Whitlock' }).press('Enter');
  await expect(page.getByRole('button', { name: 'Remove Night shift' })).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(page.getByText('Chosen recipients (6)')).toBeVisible();
});
