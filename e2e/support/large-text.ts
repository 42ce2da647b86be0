import type { Page } from '@playwright/test';

/** As in a browser whose user has doubled the size of text. */
export async function doubleText(page: Page): Promise<void> {
  const browser = await page.context().newCDPSession(page);
  await browser.send('Page.setFontSizes', { fontSizes: { standard: 32 } });
}
