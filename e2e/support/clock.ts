import type { BrowserContext } from '@playwright/test';

const ways = ['install', 'pauseAt', 'setFixedTime', 'setSystemTime'] as const;

/**
 * Refuses to start the clock under a page that is already open: it could not stop the timers which
 * the page has from the browser, and they would go on for ever.
 */
export function startClockBeforePages(context: BrowserContext): void {
  const { clock } = context;
  let isStarted = false;
  for (const way of ways) {
    const set = clock[way].bind(clock) as (time: never) => Promise<void>;
    clock[way] = async (time?: unknown) => {
      if (!isStarted && context.pages().some((page) => page.url() !== 'about:blank'))
        throw new Error('Start the clock before you open a page');
      isStarted = true;
      await set(time as never);
    };
  }
}
