/*
 * Holds the steps that tests share for reaching a form and filling it in. A form is either a frame
 * inside the app's page or a page of its own in the in-app browser, so some helpers take the frame
 * or page that holds the form. They wait for scripts, sockets or clickable frames where a tap made
 * too early would be lost.
 */
import type { FrameLocator, Page } from '@playwright/test';
import type { AccountName } from '../../local-platform/platform';
import type { RunningPlatform } from '../../local-platform/start';
import { untilFramesTakeClicks } from '../support/alerts';
import { button } from '../support/controls';
import { openSignedIn } from '../support/session';
import { expect } from '../support/test';
import { formRows } from './lists';

export function formFrame(page: Page): FrameLocator {
  return page.frameLocator('#form-view-frame');
}

export function tapRow(page: Page, name: string): Promise<void> {
  return formRows(page).getByRole('button', { name }).first().click();
}

/** Taps a row, and waits until a finger reaches the fields of its form. */
export async function openForm(page: Page, name: string): Promise<void> {
  await tapRow(page, name);
  // It shows itself once its scripts have run.
  await expect(formFrame(page).locator('#form_container')).toBeVisible();
  // Being visible isn't enough: a click on a frame can still miss until this has passed.
  await untilFramesTakeClicks(page);
}

export async function openWorklist(
  page: Page,
  platform: RunningPlatform,
  account: AccountName,
  tab: string,
): Promise<void> {
  await openSignedIn(page, platform, account, `/form-center/${tab}-forms`);
  // Tests may send live events right after this returns, so the socket has to be listening by
  // then.
  await platform.sockets.untilJoined(platform.account(account));
}

export async function sign(page: Page, form: FrameLocator): Promise<void> {
  const pad = form.getByRole('img', { name: 'Signature pad' });
  // Positions count from the pad's corner. The mouse belongs to the page even when the pad is
  // inside a frame, and the moves between down and up draw the stroke.
  await pad.hover({ position: { x: 30, y: 70 } });
  await page.mouse.down();
  await pad.hover({ position: { x: 120, y: 20 } });
  await pad.hover({ position: { x: 200, y: 80 } });
  await page.mouse.up();
}

/** The app may close the in-app browser before the click has returned. */
export async function submitInApp(form: Page): Promise<void> {
  await button(form, 'Submit')
    .click()
    .catch((error: unknown) => {
      // A failed click is forgiven only if the form's page has closed; any other error still fails
      // the test.
      if (!form.isClosed()) throw error;
    });
}

export async function fillWeeklyCheck(page: Page, feeling = 'Much better'): Promise<void> {
  const form = formFrame(page);
  await form.getByLabel('How do you feel?').fill(feeling);
  await untilFramesTakeClicks(page);
  await form.getByLabel('No', { exact: true }).check();
  await sign(page, form);
  await form.getByRole('button', { name: 'Submit' }).click();
}
