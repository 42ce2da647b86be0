import { expect, openPiece, test } from '../support/gallery';

test('a toast that stays can be closed without a mouse', async ({ page }) => {
  await openPiece(page, 'messages/all');
  await page.getByRole('button', { name: 'Filter toast' }).press('Enter');
  const close = page.getByRole('button', { name: 'Close' });
  await expect(close).toBeVisible();
  await page.keyboard.press('Tab');
  await expect(close).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(close).toHaveCount(0);
});
