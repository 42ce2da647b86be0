/*
 * Finds out what a page leaves behind: object URLs, timers, listeners on lasting objects, web
 * storage and stored files. `watchWhatRuns` has to run before the page's own scripts, because it
 * replaces the browser's functions and `stillRunning` reads the record it keeps on `window`. The
 * other readers need no preparation.
 */
import type { Page } from '@playwright/test';

interface Running {
  objectUrls: Set<string>;
  /** What each does, by its id. */
  timers: Map<number, string>;
}

declare global {
  interface Window {
    running: Running;
  }
}

/** For `addInitScript`: notes what the page starts and has not ended. */
export function watchWhatRuns(): void {
  // An init script is sent to the page as source text, so this function can't use anything
  // declared outside it.
  const { objectUrls, timers } = (window.running = {
    objectUrls: new Set<string>(),
    timers: new Map<number, string>(),
  });
  const { createObjectURL, revokeObjectURL } = URL;
  URL.createObjectURL = (file) => {
    const url = createObjectURL(file);
    objectUrls.add(url);
    return url;
  };
  URL.revokeObjectURL = (url) => {
    objectUrls.delete(url);
    revokeObjectURL(url);
  };

  const { setTimeout, setInterval, clearTimeout } = window;
  // A one-shot timer is struck off before its work runs, so it doesn't count as running even if
  // the work throws. An interval stays noted until it is cleared.
  const watched = (start: (work: () => void, ms: number) => unknown, repeats: boolean) => {
    return (work: (...args: unknown[]) => void, ms = 0, ...args: unknown[]) => {
      const id = start(() => {
        if (!repeats) timers.delete(id);
        work(...args);
      }, ms) as number;
      timers.set(id, `${ms} ms: ${String(work).slice(0, 80)}`);
      return id;
    };
  };
  // One function serves both kinds, since timeouts and intervals draw their ids from the same
  // pool.
  const clear = (id: number) => {
    timers.delete(id);
    clearTimeout(id);
  };
  Object.assign(window, {
    setTimeout: watched(setTimeout, false),
    setInterval: watched(setInterval, true),
    clearTimeout: clear,
    clearInterval: clear,
  });
}

/** The listeners of what outlives every page, numbered by kind: "document click 2". */
export async function lastingListeners(page: Page): Promise<string[]> {
  const devtools = await page.context().newCDPSession(page);
  const found: string[] = [];
  for (const expression of ['window', 'document', 'document.body']) {
    const { result } = await devtools.send('Runtime.evaluate', { expression });
    const objectId = result.objectId!;
    const { listeners } = await devtools.send('DOMDebugger.getEventListeners', { objectId });
    found.push(...listeners.map(({ type }) => `${expression} ${type}`));
  }
  await devtools.detach();
  found.sort();
  // Sorting puts equal entries side by side. Two "document click" at places 0 and 1 become
  // "document click 1" and "document click 2", and a "window resize" at place 2 becomes "window
  // resize 1".
  return found.map((one, at) => `${one} ${at - found.indexOf(one) + 1}`);
}

export function stillRunning(page: Page) {
  return page.evaluate(() => ({
    objectUrls: [...window.running.objectUrls],
    timers: [...window.running.timers.values()],
  }));
}

/** Both web stores, as text by key. */
export function webStorage(page: Page): Promise<Record<string, string>> {
  // A key that is in both stores shows the session's value.
  return page.evaluate(() => ({ ...localStorage, ...sessionStorage }));
}

/** How many messages have left their files on the device. */
export function storedFiles(page: Page): Promise<number> {
  return page.evaluate(async () => {
    const counts = (await indexedDB.databases()).map(
      ({ name }) =>
        new Promise<number>((resolve) => {
          // Relies on each database having an object store of its own name. With no databases the
          // sum is 0.
          const opening = indexedDB.open(name!);
          opening.onsuccess = () => {
            const database = opening.result;
            const counting = database.transaction(name!).objectStore(name!).count();
            counting.onsuccess = () => {
              database.close();
              resolve(counting.result);
            };
          };
        }),
    );
    return (await Promise.all(counts)).reduce((sum, count) => sum + count, 0);
  });
}
