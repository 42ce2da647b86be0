import type { FrameLocator, Locator, Page } from '@playwright/test';

export function button(within: Page | FrameLocator | Locator, name: string | RegExp): Locator {
  return within.getByRole('button', { name, exact: true });
}

export async function openTab(page: Page, name: string): Promise<void> {
  await page.getByRole('tab', { name }).click();
}
