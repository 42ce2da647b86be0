import type { Page } from '@playwright/test';
import type { PhoneMethod } from './phone-plugins';

/** An in-app browser that is a real second page, for `Phone.hold(page, …, { InAppBrowser })`. */
export function realInAppBrowser(app: Page) {
  const context = app.context();
  let shown: Page | undefined;
  // Like the plugin, it never answers a script that a page load has cut off.
  const never = () => new Promise<never>(() => undefined);
  const InAppBrowser: Record<string, PhoneMethod> = {
    open: async ({ url }: { url: string }, phone) => {
      if (url === 'about:blank') return;
      const page = (shown = await context.newPage());
      page.on('load', () => void phone.fire('InAppBrowser', 'loadstop', { url: page.url() }));
      // An event that nobody hears waits, and would close the next page.
      page.on('close', () => page === shown && void phone.fire('InAppBrowser', 'exit', {}));
      await page.goto(url).catch(() => phone.fire('InAppBrowser', 'loaderror', { url }));
    },
    executeScript: ({ code }: { code: string }) => shown?.evaluate(code).catch(never),
    insertCSS: async ({ code, file }: { code?: string; file?: string }) => {
      await shown?.addStyleTag({ content: code, url: file }).catch(never);
    },
    close: () => {
      const page = shown;
      shown = undefined;
      return page?.close();
    },
  };
  /** The page that the action opens. */
  const openedBy = async (action: () => Promise<unknown>) =>
    (await Promise.all([context.waitForEvent('page'), action()]))[0];
  /** Android's button, as the plugin takes it. */
  const pressBack = async () => {
    const hasHistory = await shown?.evaluate('navigation.canGoBack');
    await (hasHistory ? shown?.evaluate('history.back()') : shown?.close());
  };
  return { InAppBrowser, openedBy, pressBack };
}
