import { expect, test } from '../support/test';

test('people without an account read how to get one', async ({ page }) => {
  await page.goto('/login');
  await page.getByRole('button', { name: 'How to get one' }).click();
  const sheet = page.locator('ion-modal');
  await expect(sheet.getByText('Ask your care team for an invitation')).toBeVisible();
  await sheet.getByRole('button', { name: 'Close' }).click();
  await expect(sheet).toBeHidden();
});
