import type { Page } from '@playwright/test';

/** Lets the page fetch every area ahead, as it does for users. Tests are spared that. */
export async function preloadAreas(page: Page): Promise<void> {
  await page.addInitScript(() => Object.defineProperty(navigator, 'webdriver', { value: false }));
}
