import type { FrameLocator, Locator, Page } from '@playwright/test';

export function button(within: Page | FrameLocator | Locator, name: string | RegExp): Locator {
  return within.getByRole('button', { name, exact: true });
}

/** The kit lays the tab's own element over the one that has the role. */
export async function openTab(page: Page, name: string): Promise<void> {
  await page.locator('ion-segment-button:visible', { hasText: name }).click();
}
