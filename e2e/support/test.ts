import { test as base } from '@playwright/test';
import { startPlatform, type RunningPlatform } from '../../local-platform/start';

export { expect } from '@playwright/test';

/** Each test has servers of its own, so that tests share nothing and run side by side. */
export const test = base.extend<{ platform: RunningPlatform }>({
  platform: async ({}, use) => {
    const platform = await startPlatform();
    await use(platform);
    await platform.close();
  },
  baseURL: ({ platform }, use) => use(platform.url),
});
