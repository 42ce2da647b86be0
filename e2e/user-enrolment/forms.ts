/*
 * Fills in and confirms the enrolment forms through the names that a user sees, and looks up what
 * the platform received and stored. The helpers build on one another: patients are filled in by
 * way of `fill`, and `submit` presses a button and leaves the question to `agreeTo`.
 */
import type { Page } from '@playwright/test';
import type { RunningPlatform } from '../../local-platform/start';
import { answerAlert } from '../support/alerts';
import { button } from '../support/controls';
import { expect } from '../support/test';

/**
 * Exact, so that "First name" doesn't also find "Patient's first name".
 */
export const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });
export const toggle = (page: Page, name: string | RegExp) => page.getByRole('switch', { name });

export async function fill(page: Page, values: Record<string, string>): Promise<void> {
  // One after another, in the order of the keys, as focus and typing can't be shared.
  for (const [name, value] of Object.entries(values)) await field(page, name).fill(value);
}

export function fillPatient(page: Page, name: string, born: string, more = {}): Promise<void> {
  // Expects two words: "Zoe Abbott" gives Zoe and Abbott, and a third word would be dropped.
  const [first, last] = name.split(' ');
  return fill(page, {
    "Patient's first name": first,
    "Patient's last name": last,
    "Patient's date of birth": born,
    ...more,
  });
}

export async function chooseRole(page: Page, label: string): Promise<void> {
  await page.getByRole('combobox', { name: 'Role' }).selectOption({ label });
}

/**
 * The default finds both "Site *" and "Sites *". Nothing is pressed after the choice, unlike in
 * `chooseSites`, which ends with "Done".
 */
export async function chooseSite(page: Page, site: string, picker = /^Sites? \*/): Promise<void> {
  await button(page, picker).click();
  await page.getByRole('checkbox', { name: site }).click();
}

export async function chooseSites(page: Page, ...sites: string[]): Promise<void> {
  await button(page, /^Sites \*/).click();
  for (const name of sites) await page.getByRole('checkbox', { name }).click();
  await button(page, 'Done').click();
}

export async function chooseTag(page: Page, name: string): Promise<void> {
  await field(page, 'Tags').fill(name);
  await field(page, 'Tags').press('Enter');
  await page.getByRole('checkbox', { name }).check();
  await button(page, 'Done').click();
  // Waits until the dialog has gone, as it would lie over the next control.
  await expect(page.locator('ion-modal')).toHaveCount(0);
}

/**
 * Anchored at both ends, so "Cancel" or a longer label never counts as agreeing.
 */
const deeds = /^(Save|Continue|Invite|Delete and invite|Add patient|Use this patient|Same person)$/;

/** Presses the button, and agrees to the question that follows. */
export async function submit(
  page: Page,
  question: string | RegExp,
  name = 'Submit',
): Promise<void> {
  await button(page, name).click();
  await agreeTo(page, question);
}

export async function agreeTo(page: Page, question: string | RegExp): Promise<void> {
  // Checked before answering, so an unexpected question fails the test instead of being agreed to.
  await expect(page.locator('ion-alert')).toContainText(question);
  await answerAlert(page, deeds);
}

export async function pickDuplicate(page: Page, name: RegExp): Promise<void> {
  await pickDuplicateOnly(page, name);
  // Until a patient's record is there, the app lies under a veil, which `fill` would type through.
  await expect(button(page, 'Submit')).toBeEnabled();
}

/** Leaves the patient's record on its way. */
export async function pickDuplicateOnly(page: Page, name: RegExp): Promise<void> {
  await page.getByRole('radio', { name }).check();
  await button(page, 'Continue').click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
}

export function lastBody(platform: RunningPlatform, endpoint: string): unknown {
  // The newest call counts; without one the result is undefined.
  return platform.received(endpoint).at(-1)?.body;
}

export function named({ world }: RunningPlatform, name: string) {
  // Keeps everyone of that name, so a test can notice duplicates; nobody gives an empty array.
  return world.people.filter(({ firstName, lastName }) => `${firstName} ${lastName}` === name);
}

export async function openFromSearch(page: Page, name: string, action: string): Promise<void> {
  await page.getByRole('searchbox', { name: 'Search patients' }).fill(name);
  await button(page, 'Search').click();
  // The name becomes a pattern, because the button's label may hold more than the name.
  await button(page, new RegExp(name)).click();
  await button(page, action).click();
}

/**
 * Stops before submitting, so that a test can change the form first.
 */
export async function beginNewPatient(
  page: Page,
  name: string,
  born: string,
  more = {},
): Promise<void> {
  await button(page, 'Invite patient').click();
  await chooseSite(page, 'Harbour Street');
  await fillPatient(page, name, born, more);
}
