import { type Page, expect } from '@playwright/test';

/**
 * Presses a button of the alert in front, and waits until that alert has left the page. While it
 * closes, its buttons would be found in place of the next alert's or the page's own.
 */
export async function answerAlert(page: Page, button: string | RegExp): Promise<void> {
  const choice = page.getByRole('button', { name: button, exact: true });
  await page.locator('ion-alert').locator(choice).last().click();
  // Not by its id: alerts share theirs, and the next one may be there before this one has gone.
  // The shield would take a click into a frame, which nothing repeats.
  await untilGone(page, 'ion-alert[style*="pointer-events: none"], .tap-shield');
}

/** Expects the message of `showMessage`, taps it away, and waits until it has left the page. */
export async function closeMessage(page: Page, text: string | RegExp): Promise<void> {
  const message = page.locator('app-common-message', { hasText: text });
  // While one makes room for the next, there may be two.
  await expect(message.first()).toBeAttached();
  // A click would wait for what has meanwhile closed by itself.
  await message.evaluateAll((found) => found.forEach((each) => (each as HTMLElement).click()));
  await untilGone(page, 'app-common-message.closing');
}

/**
 * What is closing takes a click into a frame, and so does the sheet over a page that is still arriving.
 * Nothing repeats such a click.
 */
export function untilFramesTakeClicks(page: Page): Promise<void> {
  const arriving = '.ion-page-invisible, .ion-page[style*="pointer-events"]';
  return untilGone(page, `.tap-shield, app-common-message.closing, ${arriving}`);
}

/** Looks at each frame, where `toHaveCount` would soon look twice a second only. */
async function untilGone(page: Page, selector: string): Promise<void> {
  await page.waitForFunction((gone) => !document.querySelector(gone), selector);
}

/** Without a network a page tells only with what it has fetched before: wait for this, then cut it. */
export async function untilMessagesCanShow(page: Page): Promise<void> {
  await page.waitForFunction(() => customElements.get('ion-toast'));
}
