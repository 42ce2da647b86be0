/*
 * Opens the visit calendar as a chosen account under a fixed device clock, then reads what it
 * shows and what it has asked for. `openCalendar` comes first; the other helpers work on the page
 * it leaves behind or on the platform's record of requests.
 */
import { type Page, expect } from '@playwright/test';
import type { AccountName } from '../../local-platform/platform';
import type { RunningPlatform } from '../../local-platform/start';
import { setDeviceTime } from '../support/device-time';
import { openSignedIn } from '../support/session';

export const calendarPath = '/schedule-center/visits';

/** Clocks in the US go forward on the 14th. The device's zone is none that the clinic offers. */
export const device = { timeZone: 'Europe/Berlin', now: '2027-03-10T15:00:00Z' };

export async function openCalendar(
  page: Page,
  platform: RunningPlatform,
  account: AccountName,
  { path = calendarPath, ...time }: Partial<typeof device> & { path?: string } = {},
): Promise<void> {
  // The clock is set before the page opens, so the app starts with it. The caller's fields are
  // spread last: passing `timeZone` alone keeps the default `now`.
  await setDeviceTime(page, { ...device, ...time });
  await openSignedIn(page, platform, account, path);
}

export function entries(page: Page, text = '') {
  return page.locator('app-calendar .calendar-entry', { hasText: text }).filter({ visible: true });
}

export async function viewVisit(page: Page, title: string, place = 0): Promise<void> {
  await entries(page, title).nth(place).click();
  await page.getByRole('dialog').getByRole('button', { name: 'View', exact: true }).click();
  await expect(page.getByRole('heading', { name: title })).toBeVisible();
}

/** What the calendar has asked the server for. */
export function listRequests({ requests }: RunningPlatform) {
  return requests.filter(({ method, path }) => method === 'GET' && path === '/api/v1/visits');
}
