import { expect, type FrameLocator, type Locator, type Page } from '@playwright/test';

export function button(within: Page | FrameLocator | Locator, name: string | RegExp): Locator {
  return within.getByRole('button', { name, exact: true });
}

export async function openTab(page: Page, name: string): Promise<void> {
  const tab = page.getByRole('tab', { name });
  // A page that is being left still shows beside the next one, and may have a tab of the same name.
  await expect(tab).toHaveCount(1);
  await tab.click();
}

export async function chooseFromMenu(page: Page, name: string): Promise<void> {
  // While pages change places, both have the button. Its name goes on with the unread messages.
  await button(page, /^Menu/).first().click();
  await button(page.getByRole('navigation', { name: 'Menu' }), name).click();
}
