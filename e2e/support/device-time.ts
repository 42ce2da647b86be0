import type { Page } from '@playwright/test';

/**
 * Sets the device's zone (its IANA name), its clock, or both; before the app is opened. The clock
 * runs on from there, and the servers keep theirs.
 */
export async function setDeviceTime(
  page: Page,
  { timeZone, now }: { timeZone?: string; now?: string | Date },
): Promise<void> {
  if (timeZone) {
    // Playwright's own option is fixed for a whole group of tests, and for all their devices.
    const browser = await page.context().newCDPSession(page);
    await browser.send('Emulation.setTimezoneOverride', { timezoneId: timeZone });
  }
  if (now) await page.clock.install({ time: now });
}
