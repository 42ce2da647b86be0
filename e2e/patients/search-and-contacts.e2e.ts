/*
 * Follows a scheduler from a patient search to the patient's details, and from there to an
 * invitation or to her alternate contacts. Every test signs in on an address that already holds
 * the search text, and the helpers then open Nora and reach her contacts, either to invite one or
 * to manage them. The two ways start from different addresses, one of them below the add page.
 * Checks cover the page and also the requests and reports that reached the platform.
 */
import type { Page } from '@playwright/test';
import { changeSettings } from '../../local-platform/areas/configuration';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { expectAccessible } from '../support/accessibility';
import { answerAlert, closeMessage } from '../support/alerts';
import { setDeviceTime } from '../support/device-time';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import { expectToast } from '../support/toasts';

/**
 * Serves both to make the patient search fail and to count and read its requests.
 */
const search = ApiEndpoints.checkPatientForCaregiverDocument;

/**
 * A plain string matches any part of the name, whatever its case. Where one name contains another,
 * an exact match is needed.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });
const patients = (page: Page) => page.locator('app-patients-list li');
/**
 * Earlier pages stay in the document beneath the current one, so only visible details count.
 */
const details = (page: Page) => page.locator('app-patient-details:visible');
const contacts = (page: Page) => page.locator('app-alternate-contact-list:visible li');

async function openContactsOfNora(page: Page): Promise<void> {
  await button(page, /Nora Whitaker/).click();
  await button(page, 'Invite alternate contact').click();
  await expect(contacts(page).first()).toContainText('Mark Whitaker');
}

/** The patient's form leads to the list once it has saved her. */
async function manageContactsOfNora(page: Page): Promise<void> {
  await button(page, /Nora Whitaker/).click();
  await button(page, 'Edit Patient').click();
  await button(page, 'Save patient details').click();
  await answerAlert(page, 'Save');
  await closeMessage(page, 'The patient was updated.');
  // This button belongs to the list of contacts, so seeing it means that the form has been left.
  await expect(button(page, 'Add alternate contact')).toBeVisible();
}

/**
 * The button in the row and the one that confirms in the alert bear the same name, so one word
 * serves both. It is matched exactly because Activate is also a part of Inactivate.
 */
async function changeContact(page: Page, name: string, action: string): Promise<void> {
  await contacts(page)
    .filter({ hasText: name })
    .getByRole('button', { name: action, exact: true })
    .click();
  await answerAlert(page, action);
}

test('a scheduler pages through a search and reads one patient after another', async ({
  page,
  platform,
}) => {
  await setDeviceTime(page, { timeZone: 'America/Los_Angeles' });
  await openSignedIn(page, platform, 'scheduler', '/user/search-patients/whit');
  await expect(patients(page)).toHaveCount(10);
  // West of UTC, a birth date converted as an instant would read 12-31-1959.
  await expect(patients(page).first()).toContainText(/Nora Whitaker\s+\(01-01-1960\)/);
  await expectAccessible(page);

  const outage = platform.faults.fail(search, 500);
  await patients(page).last().scrollIntoViewIfNeeded();
  await expect(button(page, 'Try again')).toBeVisible();
  // A failed second page must not take away the ten patients of the first.
  await expect(patients(page)).toHaveCount(10);
  outage.end();
  await button(page, 'Try again').click();
  await expect(patients(page)).toHaveCount(14);
  // The first page, the failed one and its retry. The retry repeats offset 10; moving on to 20
  // would skip the last four of the 14 patients.
  expect(platform.received(search).map(({ body }) => body)).toMatchObject(
    [0, 10, 10].map((offset) => ({ searchText: 'whit', siteIds: '0', offset })),
  );

  await button(page, /Vera Whitworth/).click();
  await expect(page.getByRole('note')).toContainText('Only that branch can invite them.');
  // Vera belongs to another branch, so Cancel must be the only button and no invitation can start
  // here.
  await expect(details(page).locator('.buttons button')).toHaveText(['Cancel']);
  await expectAccessible(page);
  await button(page, 'Cancel').click();

  await button(page, /Oscar Whitehead/).click();
  // The two labels follow each other directly because Oscar has no birth date, and the gap must
  // stay empty.
  await expect(details(page)).toContainText(/Oscar.*Date of birth:MRN:MR-1132.*Virtual user/);
  await button(page, 'Invite patient').click();
  await expect(page).toHaveURL('/user/invite');
  // The address changes before the pages do.
  await expect(details(page)).toHaveCount(0);
  await page.goBack();
  await expect(details(page)).toContainText('Oscar');
  const searched = platform
    .received(search)
    .map(({ body }) => (body as { searchText: string }).searchText);
  // Still the three requests from the paging above: going back shows Oscar again without a new
  // search.
  expect(searched.filter((text) => text === 'whit')).toHaveLength(3);
  // One report for Vera and one for Oscar.
  await expect.poll(() => platform.reported('Select Patient')).toHaveLength(2);
});

test('the search of the add page follows the settings of the clinic', async ({
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'scheduler', '/user/add/search-patients/o%27neill');
  await expect(page.getByText('Add people').filter({ visible: true })).toBeVisible();
  await expect(patients(page)).toHaveText([/Patrick O'Neill/]);

  // The new name tells a fresh list from the old one: Pat O'Neill is no part of Patrick O'Neill,
  // so the click below waits until the list has been fetched again.
  platform.world.person(110).firstName = 'Pat';
  // The change of settings is announced over the socket and would be missed by a page that has not
  // joined yet.
  await platform.sockets.untilJoined(platform.account('scheduler'));
  changeSettings(platform, { [ConfigKeys.enableMultiSite]: '0' });
  await button(page, "Pat O'Neill").click();
  await expect(details(page)).toContainText(/Branch:Larkfield Home Infusion/);
  await button(page, 'Edit Patient').click();
  await expect(page).toHaveURL('/user/add');
  await expect(page.getByRole('heading', { name: 'Edit patient' })).toBeVisible();
});

test('a contact is chosen for an invitation, unless enrolled', async ({ page, platform }) => {
  await openSignedIn(page, platform, 'scheduler', '/user/search-patients/nora');
  await openContactsOfNora(page);
  await expect(contacts(page)).toHaveText([/Enrolled.*Husband/, /Virtual.*Daughter/, /Neighbor/]);
  await expectAccessible(page);

  // Enter in place of a click shows that the entries also work from the keyboard. Mark is enrolled
  // and only gets a notice, while Sophie leads on to the invitation.
  await button(page, /Mark Whitaker/).press('Enter');
  await expectToast(page, 'This contact is enrolled already.');
  await button(page, /Sophie Whitaker/).press('Enter');
  await expect(page).toHaveURL('/user/invite');
});

test('contacts are inactivated, activated and deleted for good', async ({ page, platform }) => {
  await openSignedIn(page, platform, 'scheduler', '/user/add/search-patients/nora');
  await manageContactsOfNora(page);
  await expectAccessible(page);

  // A successful status with an empty body does not confirm the deletion, so the app has to report
  // an error and Mark has to stay.
  const refusal = platform.faults.fail(ApiEndpoints.createAlternateContact, 200, {});
  await changeContact(page, 'Mark', 'Delete');
  await closeMessage(page, 'Something went wrong');
  refusal.end();

  await changeContact(page, 'Mark', 'Inactivate');
  await closeMessage(page, 'Mark Whitaker is now inactive.');
  await changeContact(page, 'Glen', 'Activate');
  await closeMessage(page, 'Glen Porter is now active.');
  await changeContact(page, 'Sophie', 'Delete');
  await closeMessage(page, 'Sophie Whitaker is now deleted.');
  // Each pattern is tied to the end of the row: an inactive Mark offers no Invite, an active Glen
  // does. Two patterns also mean two rows, so Sophie is gone.
  const changed = [/Mark.*\sActivate\s+Delete\s*$/, /Glen.*Inactivate\s+Delete\s+Invite\s*$/];
  await expect(contacts(page)).toHaveText(changed);
  // The failed deletion of Mark must not be reported, which leaves the one of Sophie.
  await expect.poll(() => platform.reported('Alternate Contact Deleted')).toHaveLength(1);

  // Loads the app anew, so the states below have to come from the platform and not from memory.
  await page.goto('/user/add/search-patients/nora');
  await manageContactsOfNora(page);
  await expect(contacts(page)).toHaveText(changed);

  // Nora's own page still lies on the navigation stack, under the same address.
  await button(page, /Mark Whitaker/).click();
  await expect(details(page)).toContainText(/Alternate contact details.*Mark.*Husband.*Inactive/);
  await expect(details(page).locator('.buttons button')).toHaveText(['Edit', 'Cancel']);
  await button(page, 'Cancel').click();

  await button(page, 'Add alternate contact').click();
  await answerAlert(page, 'Add alternate contact');
  await expect(page).toHaveURL('/user/add');
});

test("the browser's history shows no patient of an earlier visit", async ({ page, platform }) => {
  await openSignedIn(page, platform, 'scheduler', '/user/search-patients/nora');
  await openContactsOfNora(page);

  await page.reload();
  await expect(page).toHaveURL('/user/search-patients/nora');
  await expect(patients(page)).toHaveCount(1);
  // The single request dates from before the reload. The restarted app has not asked for the
  // contacts again.
  expect(platform.received(ApiEndpoints.getAlternateContacts)).toHaveLength(1);
});
