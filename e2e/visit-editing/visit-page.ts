import type { Page } from '@playwright/test';
import type { AccountName } from '../../local-platform/platform';
import type { RunningPlatform } from '../../local-platform/start';
import { button } from '../support/controls';
import { pickDaysOfMonth } from '../support/date-picker';
import { forgetTabSession, openSignedIn } from '../support/session';
import { expect } from '../support/test';

const calendarPath = '/schedule-center/visits';

/** A field that opens a picker; its name goes on with what was picked. */
export const field = (page: Page, label: string) => button(page, new RegExp(`^${label} `));

export const entries = (page: Page, title: string) => page.locator('app-calendar').getByText(title);

const untilNoModal = (page: Page) => expect(page.locator('ion-modal')).toHaveCount(0);

export async function pick(page: Page, label: string, row: string): Promise<void> {
  await field(page, label).first().click();
  await page.locator('ion-modal').getByText(row).first().click();
  await untilNoModal(page);
}

export async function pickStaff(page: Page, ...toggled: string[]): Promise<void> {
  await field(page, 'Assigned to').click();
  for (const name of toggled) await page.locator('ion-modal').getByText(name).click();
  await button(page, 'Done').click();
  await untilNoModal(page);
}

/** Days of the month on which the picker opens. */
export const pickDays = (page: Page, label: string, ...days: number[]) =>
  pickDaysOfMonth(field(page, label), ...days);

export async function openCalendar(page: Page, platform: RunningPlatform, account: AccountName) {
  // The tab still holds the session of whoever used it before.
  if (page.url().startsWith('http')) await forgetTabSession(page);
  await openSignedIn(page, platform, account, calendarPath);
  if (account === 'scheduler') await page.locator('#all-visits-button').click();
}

/** From the calendar. `scope` is the menu entry that a series offers. */
export async function edit(page: Page, title: string, nth = 0, scope?: string): Promise<void> {
  await entries(page, title).nth(nth).click();
  await button(page, 'Edit').click();
  if (scope) await button(page, scope).click();
  await expect(page.getByLabel('Visit title')).toHaveValue(title);
  await expect(page.locator('ion-popover')).toHaveCount(0);
}

/** All that a new visit needs but its staff. */
export async function fillNewVisit(
  page: Page,
  title: string,
  patient = 'Maria Santos',
): Promise<void> {
  await button(page, 'Create visit').click();
  await pick(page, 'Patient', patient);
  await page.getByLabel('Visit title').fill(title);
  await pick(page, 'Therapy type', 'Anti-infective');
  await pick(page, 'Therapy(?! type)', 'Vancomycin');
}
