import { expect, test as base } from '@playwright/test';
import { startPlatform, type RunningPlatform } from '../../local-platform/start';
import { stopVisitClock } from '../../local-platform/world/clock';
import { appBuild } from '../../scripts/folders.mjs';
import { prepareContext } from './context';

export { expect };

/** The type for a fixture that exists already doesn't know that it can be an option. */
const workerOption = { scope: 'worker', option: true } as const;

/**
 * Each test has servers of its own, so that tests share nothing and run side by side. What the app
 * sent must be fit for its servers, whatever the test was about.
 */
export const test = base.extend<{ build: string; platform: RunningPlatform; otherDevices: void }>({
  /**
   * Filming each test takes a third of its time, and keeping the page's states a tenth. `--trace on`
   * replaces all of this, but of a value in the configuration only the mode.
   */
  trace: [{ mode: 'retain-on-failure', screenshots: false, snapshots: false }, workerOption],
  /** The browser outlives the test, and an app that was left open keeps calling its servers. */
  otherDevices: [
    async ({ browser }, use) => {
      await use();
      await Promise.all(browser.contexts().map((context) => context.close()));
    },
    { auto: true },
  ],
  context: async ({ context }, use) => {
    await prepareContext(context);
    const forbidden: string[] = [];
    context.on('console', (message) => {
      const text = message.text();
      // Those of outside markup are told, too, though it is cleaned where nothing runs.
      const isHandler = text.includes('inline event handler');
      if (/Content Security Policy/i.test(text) && !isHandler) forbidden.push(text);
    });
    await use(context);
    expect(forbidden, 'What the security policy forbids').toEqual([]);
  },
  /** What is served as the app. */
  build: [appBuild, { option: true }],
  platform: async ({ build }, use) => {
    const platform = await startPlatform({ build });
    await use(platform);
    stopVisitClock();
    await platform.close();
    expect(platform.violations, 'What the app must never send').toEqual([]);
    expect(platform.unanswered, 'Calls that no server answers').toEqual([]);
  },
  baseURL: ({ platform }, use) => use(platform.url),
});
