/*
 * Leads a signed-in page through the areas of the app and leaves the same word in fields along the
 * way, so that one search can later find whatever was kept of it. The steps move by goTo, which
 * waits for a settled page before and after it navigates. The other helpers rely on this, since
 * they look for their controls in the one visible page. A caller that leaves unsaved input behind
 * should call giveUpInput first, or the app's question would stand in the way of the next step.
 */
import type { Page } from '@playwright/test';
import { formFrame } from '../form-center/form-page';
import { formRows } from '../form-center/lists';
import { leadTo } from '../support/controls';
import { expect } from '../support/test';

// One session's way through every area. Nothing is finished: searches, drafts and choices stay open.

/** Typed into whatever takes text. */
export const typed = 'Zebrafinch';

/**
 * The outlet can keep earlier pages in the document, hidden. Without the visible filter, a button
 * of such a page could match as well.
 */
const pages = (page: Page) => page.locator('ion-router-outlet > .ion-page:visible');
const button = (page: Page, name: string | RegExp) =>
  pages(page).getByRole('button', { name, exact: true });

/**
 * During a transition two pages may be visible at once, or the new one still marked invisible.
 * Both checks have to hold before a locator can count on a single page.
 */
export async function untilSettled(page: Page): Promise<void> {
  await expect(page.locator(':is(ion-modal, ion-popover, .ion-page-invisible)')).toHaveCount(0);
  await expect(pages(page)).toHaveCount(1);
}

/** From here on, whatever a page asks before it drops unsaved input is given up. */
export function giveUpInput(page: Page): Promise<void> {
  const question = page.getByRole('alertdialog', { name: /haven't saved|without sending/ });
  // Playwright runs the handler when the question turns up before an action or a retried check, so
  // this is called once and serves all later steps.
  return page.addLocatorHandler(question, async () => {
    await question.getByRole('button', { name: /^Leave without/ }).click();
  });
}

/** @param shows the selector of something that the page has once it is loaded */
export async function goTo(page: Page, path: string, shows: string): Promise<void> {
  await untilSettled(page);
  await leadTo(page, path);
  // A hidden earlier page may hold the same element, so only a visible one proves that the new
  // page has loaded.
  await expect(page.locator(`${shows}:visible`).first()).toBeVisible();
  await untilSettled(page);
}

/**
 * Works on whatever page is open, so a goTo has to come first.
 */
async function search(page: Page, text: string): Promise<void> {
  await button(page, 'Search').click();
  await pages(page).getByRole('searchbox').fill(text);
  await pages(page).getByRole('searchbox').press('Enter');
}

export async function writeMessages(page: Page): Promise<void> {
  await goTo(page, '/message-center/messages/active', 'app-thread-row');
  await search(page, typed);
  await goTo(page, '/message-center/send-bulk-messages', '#choose-recipient');
  await page.getByLabel('Message', { exact: true }).fill(typed);
}

export async function openFormAndDocument(page: Page): Promise<void> {
  await goTo(page, '/form-center/draft-forms', 'app-form-types button.body');
  await formRows(page).locator('button.body').first().click();
  await expect(formFrame(page).getByRole('button', { name: 'Submit' })).toBeVisible();
  await goTo(page, '/document-center/pending-documents', 'app-document-types button.body');
  await page.locator('app-document-types button.body').first().click();
  // Waits until the page image is there, so that the document was truly opened before the next
  // step leaves it.
  await expect(page.getByAltText('Page 1 of the document')).toBeVisible();
}

export async function planVisit(page: Page): Promise<void> {
  await goTo(page, '/schedule-center/visits', '.calendar-entry');
  await page.locator('.calendar-entry:visible').first().click();
  await page.getByRole('dialog').getByRole('button', { name: 'View', exact: true }).click();
  // The address shows that the visit has opened. Without this wait, the next goTo could start
  // while the dialog is still leading there.
  await expect(page).toHaveURL(/visits\/view/);
  await goTo(page, '/schedule-center/visits/create-visit', 'app-patient-information');
  await page.getByLabel('Visit title').fill(typed);
  await button(page, /^Patient /).click();
  // The modal is sought in the whole document, because an overlay need not lie within the visible
  // page that button searches.
  await page.locator('ion-modal').getByText('Maria Santos').click();
}

/** The form gets the user's name with the navigation. */
export async function addAvailability(page: Page): Promise<void> {
  await goTo(page, '/schedule-center/manage', 'app-manage');
  await button(page, 'Add availability').click();
  // The caller reads the current history entry right afterwards, so the form must be open by the
  // time this returns.
  await expect(page.getByLabel('Availability type')).toBeVisible();
}

/** The page gets the patient's record with the navigation. */
export async function findPatient(page: Page): Promise<void> {
  await goTo(page, '/user/search-patients/whit', 'app-patients-list li');
  await button(page, /Oscar Whitehead/).click();
  await expect(page.locator('app-patient-details')).toContainText('Whitehead');
}

export async function invitePatient(page: Page): Promise<void> {
  // Starts from the patient's open details, and the filled-in last name shows that the record came
  // along to the invitation.
  await findPatient(page);
  await page.locator('app-patient-details').getByRole('button', { name: 'Invite patient' }).click();
  await expect(page.getByLabel('Last name').first()).toHaveValue('Whitehead');
}

export async function askSupport(page: Page): Promise<void> {
  await goTo(page, '/user/profile', 'app-profile');
  await goTo(page, '/support', 'app-support');
  await pages(page).getByLabel('Subject').fill(typed);
}

export async function readPatientsDocument(page: Page): Promise<void> {
  await goTo(page, '/patient-activity', 'app-patient-listing li');
  await search(page, 'Santos');
  // Waits for the search to narrow the list to one. The click below names no particular row and
  // would fail with several.
  await expect(page.locator('app-patient-listing li')).toHaveCount(1);
  await page.locator('app-patient-listing li').click();
  await page.getByRole('link', { name: 'Documents' }).click();
  await page.getByText('Plan of care', { exact: true }).first().click();
  await page.getByRole('button', { name: 'Tap to view the PDF' }).click();
}
