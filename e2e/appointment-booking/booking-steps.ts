/*
 * Takes a visitor through the booking pages, so that a test can begin at the step it is about. The
 * helpers build on each other: reachSlots opens the weekdays, runs passCodeStep from the details
 * form to a verified code, then picks a day and waits for a slot. The code is read from the
 * running platform, so it has to be asked for before it can be read.
 */
import type { Page } from '@playwright/test';
import type { RunningPlatform } from '../../local-platform/start';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { closeMessage } from '../support/alerts';
import { button } from '../support/controls';
import { lastCode } from '../support/sign-in';
import { expect } from '../support/test';

export const start = '/appointment-booking';

export const robotBox = (page: Page) => page.getByLabel("I'm not a robot");

/** Until the card is drawn as chosen, the slots of the day before are still on the page. */
export async function chooseDay(page: Page, place: number): Promise<void> {
  const card = page.locator('.days button').nth(place);
  await card.click();
  await expect(card).toHaveAttribute('aria-pressed', 'true');
}

export async function fillDetails(page: Page, email: string): Promise<void> {
  await page.getByLabel('First name').fill('Nora');
  await page.getByLabel('Last name').fill('Quinn');
  await page.getByLabel('Email').fill(email);
}

/**
 * Enter submits the form from the email field, so the details must be filled in first.
 */
export async function askForCode(page: Page): Promise<void> {
  await page.getByLabel('Email').press('Enter');
  await closeMessage(page, /sent a code/);
}

export async function verify(page: Page, code: string): Promise<void> {
  await page.getByLabel('Digit 1 of 6').pressSequentially(code);
  await robotBox(page).check();
  await button(page, 'Verify').click();
}

export async function passCodeStep(
  page: Page,
  platform: RunningPlatform,
  email = 'nora@mail.test',
) {
  await page.goto(platform.world.links.to('app', start));
  await fillDetails(page, email);
  await askForCode(page);
  await verify(page, lastCode(platform));
}

/**
 * Without an email, undefined is handed on and passCodeStep falls back to its own default. Places
 * count from zero, so 2 is the third day card.
 */
export async function reachSlots(page: Page, platform: RunningPlatform, email?: string) {
  openEveryDay(platform);
  await passCodeStep(page, platform, email);
  await chooseDay(page, 2);
  await expect(button(page, '09:00 AM')).toBeVisible();
}

/** The test may run on a Sunday. */
export function openEveryDay({ world }: RunningPlatform): void {
  world.tenant.config[ConfigKeys.branchWorkingDays] = '0,1,2,3,4,5,6';
}

/**
 * Visits that carry no booking are left out, so a test can count what visitors booked.
 */
export const bookedVisits = ({ world }: RunningPlatform) =>
  world.visits.filter(({ booking }) => booking);
