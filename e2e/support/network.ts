import type { Page } from '@playwright/test';

/**
 * The phone's next start is without a network. The app's own files are on the phone, so only the
 * servers are out of reach. Answers with what brings the network back.
 */
export async function loseNetwork(page: Page): Promise<() => Promise<void>> {
  const own = new URL(page.url()).host;
  const isServer = (url: URL) => url.host !== own;
  await page.route(isServer, (route) => route.abort('internetdisconnected'));
  await page.addInitScript(() =>
    Object.defineProperty(navigator, 'onLine', { value: false, configurable: true }),
  );
  return async () => {
    await page.unroute(isServer);
    await page.evaluate(() => {
      Object.defineProperty(navigator, 'onLine', { value: true });
      dispatchEvent(new Event('online'));
    });
  };
}
