/*
 * Locates and works the lists of forms and recipients, for tests that send or download. The
 * helpers chain in the order of the screens: a form is tapped first, then recipients are searched
 * and ticked, then a button in the chooser's footer goes on. They return once the tap is made, so
 * callers wait for what follows.
 */
import type { Locator, Page } from '@playwright/test';
import type { RunningPlatform } from '../../local-platform/start';
import { answerAlert, closeMessage } from '../support/alerts';
import { openSignedIn } from '../support/session';
import { expect } from '../support/test';

export function formRows(page: Page): Locator {
  // Ionic keeps pages that were left in the document and marks them hidden; without the :not,
  // their rows would be counted too.
  return page.locator('app-form-types:not(.ion-page-hidden) app-data-list li');
}

export function rowAction(row: Locator, name: string): Locator {
  return row.getByRole('button', { name, exact: true });
}

/** The nurse opens the list of forms and taps one. */
export async function pickForm(page: Page, platform: RunningPlatform, name: string): Promise<void> {
  await openSignedIn(page, platform, 'nurse', '/form-center');
  await page.getByRole('button', { name: 'Send forms' }).click();
  await tapForm(page, name);
}

export async function tapForm(page: Page, name: string): Promise<void> {
  await page.locator('app-send-forms').getByRole('button', { name }).click();
}

export async function searchRecipients(page: Page, text: string): Promise<void> {
  await page.locator('app-recipients #search-recipients').fill(text);
  await page.locator('app-recipients #staffroles-search').click();
}

/** Searches for the name, and ticks the row that begins with it. */
export async function tickRecipient(page: Page, name: string): Promise<void> {
  await expect(page.getByRole('heading', { name: 'Choose recipients' })).toBeVisible();
  await searchRecipients(page, name);
  // What follows the name sets the row apart from others that merely contain it: "Maria Santos -"
  // matches, and so does a name followed by "(Enrolled" or "[". The name goes into the pattern
  // unescaped.
  await page.getByRole('checkbox', { name: new RegExp(`^${name} (-|\\(Enrolled|\\[)`) }).click();
}

export function chooserButton(page: Page, name: string): Locator {
  return page.locator('app-recipients footer').getByRole('button', { name });
}

/** What the page in front was opened with. */
export function navigationState(page: Page): Promise<Record<string, unknown>> {
  // The router's navigation state lives in the browser's history entry, so it can be read without
  // touching the app's own code.
  return page.evaluate(() => history.state as Record<string, unknown>);
}

/** From the list of downloaded forms, and back to it. */
export async function downloadForm(page: Page, form: string, patient: string): Promise<void> {
  await page.getByRole('button', { name: 'Download forms' }).click();
  await tapForm(page, form);
  // The name is tied to the start of the label, and the first match is taken, as a contact's row
  // may follow the patient's.
  await page
    .getByRole('checkbox', { name: new RegExp(`^${patient}`) })
    .first()
    .click();
  await chooserButton(page, 'Download').click();
  await answerAlert(page, 'Download');
  await closeMessage(page, 'Downloaded.');
}
