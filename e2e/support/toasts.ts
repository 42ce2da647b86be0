import { type BrowserContext, type Locator, type Page, expect } from '@playwright/test';

/** What the page's toasts and messages have said, but for what a test has heard already. */
declare const toastsSaid: string[];

/** Most go by themselves after some seconds, when a slow test may not have looked yet. */
export async function noteToasts(context: BrowserContext): Promise<void> {
  await context.addInitScript(() => {
    const said: string[] = [];
    Object.assign(globalThis, { toastsSaid: said });
    document.addEventListener('ionToastWillPresent', ({ target }) =>
      said.push((target as HTMLElement).shadowRoot!.textContent),
    );
    new MutationObserver((changes) => {
      for (const { addedNodes } of changes)
        for (const { nodeName, textContent } of addedNodes)
          if (nodeName === 'APP-COMMON-MESSAGE') said.push(textContent ?? '');
    }).observe(document, { childList: true, subtree: true });
  });
}

/** Waits until a toast or a message has said this, whether or not it is still there. */
export async function expectToast(page: Page, text: string): Promise<void> {
  const hear = () =>
    page
      .evaluate((wanted) => {
        const at = toastsSaid.findIndex((said) => said.includes(wanted));
        return toastsSaid.splice(0, at + 1).length > 0;
      }, text)
      // A page that is just being left answers nothing, and the next one may say it.
      .catch(() => false);
  await expect.poll(hear, `A toast that says "${text}"`).toBe(true);
}

/** None has said anything that the test has not waited for. */
export async function expectNoToast(page: Page): Promise<void> {
  expect(await page.evaluate(() => toastsSaid)).toEqual([]);
}

/**
 * The notice that a filter hides entries. Each load of a list shows a new one while the last one fades,
 * so expect it with `toHaveCount(1)`: `toBeVisible` fails at once where it finds two.
 */
export function filterNotice(page: Page): Locator {
  return page.locator('#notify-search-filter-applied');
}
