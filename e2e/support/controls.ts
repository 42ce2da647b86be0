import { expect, type FrameLocator, type Locator, type Page } from '@playwright/test';
import type { HeldCall } from '../../local-platform/server/faults';

export function button(within: Page | FrameLocator | Locator, name: string | RegExp): Locator {
  return within.getByRole('button', { name, exact: true });
}

export async function openTab(page: Page, name: string): Promise<void> {
  const tab = page.getByRole('tab', { name });
  // A page that is being left still shows beside the next one, and may have a tab of the same name.
  await expect(tab).toHaveCount(1);
  await tab.click();
}

/** Gives up the answer to a call. The button for it shows only after ten seconds. */
export async function goOnWithout(page: Page, call: HeldCall): Promise<void> {
  await call.hasArrived;
  await page.getByText('Go on without waiting').dispatchEvent('click');
}

/** As a tapped notification does. The app isn't loaded anew, which would empty its memory. */
export function leadTo(page: Page, path: string): Promise<void> {
  return page.evaluate((url) => {
    history.pushState(null, '', url);
    dispatchEvent(new PopStateEvent('popstate'));
  }, path);
}

/**
 * Does what leads to another page, and waits until the one in view has gone. The address changes some
 * frames before the pages do, and the next control may be on both.
 */
export async function leavePage(page: Page, leave: () => Promise<unknown>): Promise<void> {
  const left = await page.waitForFunction(() => {
    const pages = document.querySelectorAll('ion-router-outlet > .ion-page:not(.ion-page-hidden)');
    return pages.length === 1 && pages[0];
  });
  await leave();
  await page.waitForFunction(
    (gone) => gone && (!gone.isConnected || gone.matches('.ion-page-hidden')),
    left,
  );
}

/** Answers with the menu. */
export async function openMenu(page: Page): Promise<Locator> {
  // Its name goes on with the unread messages.
  const opener = button(page, /^Menu/);
  // While pages change places, both have the button. A click that has chosen the one of the page
  // that is being left would wait for it for ever.
  await expect(opener).toHaveCount(1);
  await opener.click();
  return page.getByRole('navigation', { name: 'Menu' });
}

export async function chooseFromMenu(page: Page, name: string): Promise<void> {
  await button(await openMenu(page), name).click();
}

/** Of a phone number. */
export async function chooseCountry(page: Page, name: string): Promise<void> {
  await button(page, /^Country: /).click();
  await page.locator('ion-popover').getByRole('button', { name }).click();
  await expect(page.locator('ion-popover')).toHaveCount(0);
}
