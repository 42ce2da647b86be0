import { type Page, expect } from '@playwright/test';

/**
 * Presses a button of the alert in front, and waits until that alert has left the page. While it
 * closes, its buttons would be found in place of the next alert's or the page's own.
 */
export async function answerAlert(page: Page, button: string | RegExp): Promise<void> {
  const choice = page.getByRole('button', { name: button, exact: true });
  const id = await page.locator('ion-alert', { has: choice }).last().getAttribute('id');
  const alert = page.locator(`ion-alert[id="${id}"]`);
  await alert.locator(choice).click();
  await expect(alert).toHaveCount(0);
}
