import { expect, openPiece, test } from '../support/gallery';

test('a notice that stays can be closed without a mouse', async ({ page }) => {
  await openPiece(page, 'messages/all');
  await page.getByRole('button', { name: 'Filter notice' }).press('Enter');
  const notice = page.locator('ion-toast');
  await expect(notice).toBeVisible();
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  await expect(notice).toHaveCount(0);
});
