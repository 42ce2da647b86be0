import type { Page } from '@playwright/test';
import type { AccountName } from '../../local-platform/platform';
import type { RunningPlatform } from '../../local-platform/start';
import { storageKeys } from '../../src/app/core/constants/storage-keys';

/** Opens the app for somebody who has signed in before and kept the tab's store. */
export async function openSignedIn(
  page: Page,
  platform: RunningPlatform,
  account: AccountName,
  path = '/home',
): Promise<void> {
  const { token } = platform.openSession(account);
  // Any file of the app's address gives access to its store without starting the app.
  await page.goto('/assets/build-info.json');
  await page.evaluate((entries) => Object.assign(localStorage, entries), signedInStore(token));
  await page.goto(path);
}

export const signedInStore = (token: string) => ({
  [storageKeys.authToken]: token,
  [storageKeys.showBanner]: 'true',
});

/** Leaves the app first, or its last requests would go out with what the test stores next. */
export async function forgetTabSession(page: Page): Promise<void> {
  await page.goto('/assets/build-info.json');
  await page.evaluate(() => sessionStorage.clear());
}
