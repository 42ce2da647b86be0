import type { Page, Route } from '@playwright/test';

/**
 * The phone's next start is without a network. The app's own files are on the phone, so only the
 * servers are out of reach. Answers with what brings the network back.
 */
export async function loseNetwork(page: Page): Promise<() => Promise<void>> {
  const own = new URL(page.url()).host;
  const isServer = (url: URL) => url.host !== own;
  let isLost = true;
  // It stays: without it, a call that is just being lost would count as answered twice.
  await page.route(isServer, (route) =>
    isLost ? route.abort('internetdisconnected') : route.fallback(),
  );
  await page.addInitScript(() =>
    Object.defineProperty(navigator, 'onLine', { value: false, configurable: true }),
  );
  return async () => {
    isLost = false;
    await page.evaluate(() => {
      Object.defineProperty(navigator, 'onLine', { value: true });
      dispatchEvent(new Event('online'));
    });
  };
}

/** So many of the app's next files wait until they are let through, or lost. */
export async function holdFiles(page: Page, files: string, times?: number) {
  let [arrive, end] = [() => {}, (_way: 'continue' | 'abort') => {}];
  const hasArrived = new Promise<void>((resolve) => (arrive = resolve));
  const ended = new Promise<'continue' | 'abort'>((resolve) => (end = resolve));
  const wait = async (route: Route) => {
    arrive();
    await route[await ended]();
  };
  await page.route(files, wait, { times });
  return { hasArrived, end: () => end('continue'), fail: () => end('abort') };
}
