import type { BrowserContext, Page } from '@playwright/test';

/** The types don't know it yet. */
declare const navigator: { connection: object };

/**
 * Tells the app to save data, as users can tell their browser. Else it would fetch every area ahead in
 * each test, which would take a third of the time.
 */
export async function saveData(context: BrowserContext): Promise<void> {
  await context.addInitScript(() => {
    const all = Object.getPrototypeOf(navigator.connection) as object;
    Object.defineProperty(all, 'saveData', { get: () => true });
  });
}

/** Lets the page fetch every area ahead, as it does for users. Tests are spared that. */
export async function preloadAreas(page: Page): Promise<void> {
  // On the object itself, which comes before `saveData` in whichever order the two run.
  await page.addInitScript(() =>
    Object.defineProperty(navigator.connection, 'saveData', { value: false }),
  );
}
