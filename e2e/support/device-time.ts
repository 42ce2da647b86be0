import type { Page } from '@playwright/test';
import { stopVisitClock } from '../../local-platform/world/clock';

const twoWeeks = 14 * 86_400_000;

/**
 * Sets the device's zone (its IANA name), its clock, or both; before the app is opened. The clock
 * runs on from there, and the servers keep theirs. A fixed day will be over once, so visits from two
 * weeks before it on are always still to come for the servers.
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
  if (typeof now === 'string') stopVisitClock(Date.parse(now) - twoWeeks);
  if (now) await page.clock.install({ time: now });
}
