import { expect, test as base } from '@playwright/test';
import { startPlatform, type RunningPlatform } from '../../local-platform/start';

export { expect };

/**
 * Each test has servers of its own, so that tests share nothing and run side by side. What the app
 * sent must be fit for its servers, whatever the test was about.
 */
export const test = base.extend<{ platform: RunningPlatform }>({
  platform: async ({}, use) => {
    const platform = await startPlatform();
    await use(platform);
    await platform.close();
    expect(platform.violations, 'What the app must never send').toEqual([]);
  },
  baseURL: ({ platform }, use) => use(platform.url),
});
