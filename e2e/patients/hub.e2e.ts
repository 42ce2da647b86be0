/*
 * Drives the patient area of the app in a browser against a local platform that each test can
 * reach into. A test signs in as the nurse, acts through the page, and then checks what the page
 * shows, what the platform holds, or which requests and reports it got. Changes made straight in
 * platform.world play the part of other people working on the same records. A fault is always set
 * before the click that is to meet it, and one that has to be ended is ended before the retry that
 * is to succeed.
 */
import type { Page } from '@playwright/test';
import { addPatientDocument } from '../../local-platform/areas/patients/patient-documents';
import type { RunningPlatform } from '../../local-platform/start';
import { addPatient } from '../../local-platform/world/builders';
import { switchOff, switchOn } from '../../local-platform/world/settings';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { anotherPage } from '../chat-room/room-page';
import { expectAccessible } from '../support/accessibility';
import { answerAlert, closeMessage } from '../support/alerts';
import { button, openTab } from '../support/controls';
import { setDeviceTime } from '../support/device-time';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import { expectToast } from '../support/toasts';
import { expectKept } from '../support/unsaved-input';

/**
 * Finds the value that belongs to a label in a definition list. The pattern is anchored at both
 * ends and allows one colon, so a longer label with the same beginning does not match. The label
 * goes into the pattern unescaped and must hold no special characters. Only visible entries count,
 * because a page that was left can stay in the document.
 */
const fact = (page: Page, label: string) =>
  page
    .locator('dl > div:visible', { has: page.getByText(new RegExp(`^${label}:?$`)) })
    .locator('dd');

/**
 * Expects the search box to be closed: the first click opens it, the second one, on a button of
 * the same name, sends the text.
 */
async function search(page: Page, text: string): Promise<void> {
  await button(page, 'Search').click();
  await page.getByRole('searchbox').fill(text);
  await button(page, 'Search').click();
}

/**
 * Saves the address that is being edited. Its list fetches it before and after, and the second answer
 * would fold it again if somebody had changed it meanwhile.
 */
async function saveAddress(page: Page, platform: RunningPlatform): Promise<void> {
  const fetched = () => platform.received('getAddressSearchData').length;
  // The count has to be read before the click, or the first of the two fetches could already be in
  // it. With 3 requests so far, the poll at the end waits for 5.
  const before = fetched();
  await button(page, 'Update').click();
  await closeMessage(page, 'The address was updated.');
  await expect.poll(fetched).toBe(before + 2);
}

test('a nurse finds a patient and reads her record and a document', async ({ page, platform }) => {
  // A locator is looked up again at each use, so this one stays valid while the list grows, is
  // searched and is drawn anew.
  const rows = page.locator('app-patient-listing').getByRole('listitem');
  // West of UTC, where a birth date taken for an instant would fall on the day before.
  await setDeviceTime(page, { timeZone: 'America/Los_Angeles' });
  await page.setViewportSize({ width: 390, height: 844 });
  await openSignedIn(page, platform, 'nurse', '/patient-activity');
  await expect(rows).toHaveCount(10);
  await expectAccessible(page);
  // Reaching the last of the ten rows is what loads the next ten.
  await rows.last().scrollIntoViewIfNeeded();
  await expect(rows).toHaveCount(20);

  await search(page, 'maria santos');
  // An array of one pattern also demands exactly one row, which the click below needs, since a
  // click on several matches is refused. The age is left open because it grows with the calendar.
  await expect(rows).toHaveText([/Maria Santos.*On service.*Female.*03\/07\/1950, \d+ yrs/]);
  await rows.click();
  await expect(page.getByRole('heading', { name: 'Maria Santos' })).toBeVisible();
  await expectAccessible(page);

  // Set before the link is followed, because the record is requested as its page opens. It has to
  // end before the retry, which would fail as well.
  const outage = platform.faults.fail('getPatientDetails', 500);
  await page.getByRole('link', { name: 'Demographic profile' }).click();
  await expect(page.getByText("We couldn't load this patient's record.")).toBeVisible();
  outage.end();
  await button(page, 'Try again').click();
  // Midnight UTC on 7 March 1950 is 16:00 on 6 March in Los Angeles, so a date converted as an
  // instant would read 03/06/1950 here.
  await expect(fact(page, 'Date of birth')).toHaveText('03/07/1950');
  await expect(page.getByRole('tab')).toHaveCount(3);
  await expectAccessible(page);
  await openTab(page, 'Allergies');
  await expect(fact(page, 'Allergies')).toHaveText('Penicillin');
  await expect(page.locator('app-patient-heading')).toContainText(/Maria Santos.*03\/07\/1950/);
  await page.goBack();

  await page.getByRole('link', { name: 'Documents' }).click();
  // The exact match leaves out longer texts such as the file name, and the first one is taken in
  // case the title occurs more than once.
  await page.getByText('Plan of care', { exact: true }).first().click();
  await expect(fact(page, 'File name')).toHaveText('Plan of care.pdf');
  await expectAccessible(page);
  await button(page, 'Tap to view the PDF').click();
  await expect(page.locator('app-advanced-viewer canvas')).toBeVisible();
  // The array has one entry, so the file must have been requested exactly once, and with success.
  expect(platform.received('/api/cmis/88003.json')).toMatchObject([{ query: {}, status: 200 }]);
});

test('the search outlives the app until it is closed', async ({ page, platform }) => {
  const rows = page.locator('app-patient-listing').getByRole('listitem');
  const toast = page.locator('ion-toast');
  // Decides the end of this test: without the document center a row leads straight to the
  // demographic profile, and the address of the documents is refused.
  switchOff(platform.world, ConfigKeys.enableDocumentCenter);
  await openSignedIn(page, platform, 'nurse', '/patient-activity');
  await search(page, 'carter');
  await expect(rows).toHaveCount(2);
  addPatient(platform.world, { lastName: 'Carter' });
  // The event is sent directly in place of the pulling gesture. The third Carter exists only on
  // the platform until then, so a count of 3 proves a new request that still carries the search
  // text.
  await page.locator('ion-refresher').dispatchEvent('ionRefresh');
  await expect(rows).toHaveCount(3);

  await page.reload();
  await expect(rows).toHaveCount(3);
  await expect(page.getByRole('searchbox')).toHaveValue('carter');
  // After the restart a toast accompanies the restored search, and it has to go when the search is
  // closed.
  await expect(toast).toHaveCount(1);
  await button(page, 'Close search').click();
  await expect(toast).toHaveCount(0);
  // The tenth row can only exist once the full list is back, as the search had three.
  await expect(rows.nth(9)).toBeAttached();

  // A second restart shows that closing also removed the remembered text. Otherwise the three
  // Carters would return.
  await page.reload();
  await expect(rows.nth(9)).toBeAttached();
  await rows.first().click();
  await expect(page).toHaveURL(/demographic-profile\/\d+$/);
  await page.goto('/patient-activity/documents/61');
  await expect(page).toHaveURL('/access-denied');
});

test('documents: a failure is no "no data", the ten newest show, and a search can be undone', async ({
  page,
  platform,
}) => {
  const titles = page.locator('summary b');
  // Eleven notes are one more than the list shows at first, so ten titles with Note 11 on top
  // leave at least one note out.
  for (let number = 1; number <= 11; number++) {
    addPatientDocument(platform.world, platform.account('patient'), {
      description: `Note ${number}`,
    });
  }
  const outage = platform.faults.fail('getPatientDocuments', 500);
  await openSignedIn(page, platform, 'nurse', '/patient-activity/documents/61');
  await expect(page.getByText("We couldn't load this list.")).toBeVisible();
  outage.end();
  await button(page, 'Try again').click();
  await expect(titles).toHaveCount(10);
  await expect(titles.first()).toHaveText('Note 11');

  await search(page, 'billing');
  // The title does not contain the word, so the search has to look at more than titles.
  await expect(titles).toHaveText(['Insurance card']);
  // The box is still open after the first search. The search helper would send the old text with
  // its first click, so the box is filled directly.
  await page.getByRole('searchbox').fill('x-ray');
  await button(page, 'Search').click();
  await expect(page.getByText('Nothing found for “x-ray”.')).toBeVisible();
  await button(page, 'Close search').click();
  await expect(titles).toHaveCount(10);
});

test('an admission opens with its own details and addresses', async ({ page, platform }) => {
  const rows = page.locator('app-admission-list').getByRole('listitem');
  const addresses = page.locator('app-admission-details summary');
  switchOn(platform.world, ConfigKeys.enableMultiAdmissions);
  await openSignedIn(page, platform, 'nurse', '/patient-activity/demographic-profile/61');
  await openTab(page, 'Admission details');
  const failure = page.getByText("We couldn't load this admission.");
  // The platform handles this request but its answer never arrives. The fault covers one request
  // and needs no end.
  platform.faults.loseReply('adm-61-2');
  await rows.filter({ hasText: 'Specialty pharmacy' }).click();
  await expect(failure).toBeVisible();
  // The second kind of failure is a successful status with nothing in the body. It has to show the
  // same message, not an admission with blank fields.
  const emptyAnswer = platform.faults.fail('adm-61-2', 200, {});
  await button(page, 'Try again').click();
  // The message from the first attempt may still be on the screen, so the check below means
  // something only after the second request has reached the platform.
  await expect.poll(() => platform.received('adm-61-2')).toHaveLength(2);
  await expect(failure).toBeVisible();
  emptyAnswer.end();
  await button(page, 'Try again').click();
  await expect(fact(page, 'Admission ID')).toHaveText('EXT-61-2');
  await expect(fact(page, 'End date')).toBeEmpty();
  await expectAccessible(page);
  await openTab(page, 'Addresses');
  await expect(addresses).toHaveText(['5 Chandler Court', '18 Alder Lane']);

  // The second admission has one address where the first had two, so anything carried over from
  // the earlier visit would show up in the list.
  await page.goBack();
  await rows.filter({ hasText: 'Home infusion' }).click();
  await expect(fact(page, 'Admission ID')).toHaveText('EXT-61-1');
  await openTab(page, 'Addresses');
  await expect(addresses).toHaveText(['18 Alder Lane']);

  // The history brings the state back, as it would for whoever signs in next.
  await page.reload();
  // Without its state the page cannot tell which admission was open, and it leads to the patient
  // list.
  await expect(page).toHaveURL('/patient-activity/listing');

  await page.goto('/patient-activity/demographic-profile/104');
  await openTab(page, 'Admission details');
  // The preset period lets two admissions through. With All the first page holds 25, and scrolling
  // adds the remaining 3 to make 28.
  await expect(rows).toHaveCount(2);
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Period' }).click();
  await page.locator('ion-popover').getByText('All').click();
  await button(page, 'Apply').click();
  await expect(rows).toHaveCount(25);
  await rows.last().scrollIntoViewIfNeeded();
  await expect(rows).toHaveCount(28);
});

test('what the nurse changes of an address, the scheduler sees', async ({
  browser,
  page,
  platform,
}) => {
  const path = '/patient-activity/demographic-profile/61';
  // Allows signs after the word, such as a mark for a required field, but no further words, so
  // Address type is not matched.
  const street = page.getByRole('textbox', { name: /^Address\W*$/ });
  const message = page.locator('app-common-message');
  await openSignedIn(page, platform, 'nurse', path);
  await openTab(page, 'Addresses');
  await page.locator('summary', { hasText: '18 Alder Lane' }).click();
  await button(page, 'Edit').click();
  await expect(page.getByLabel('Address type')).toBeFocused();
  // A lone space has to count as empty, or a blank street could be saved.
  await street.fill(' ');
  await expect(button(page, 'Update')).toBeDisabled();
  await street.fill('20 Alder Lane');
  await page.getByLabel('Address type').selectOption('Main');
  await expectAccessible(page);

  // The refusal comes inside an answer with status 200. Only the status in the body says 409, so a
  // page that looked at the HTTP status alone would report success.
  const refusal = platform.faults.fail(ApiEndpoints.deleteUpdatePatientAddress, 200, {
    status: 409,
    statusMessage: 'The record is locked.',
  });
  await button(page, 'Update').click();
  await expectToast(page, 'The record is locked.');
  await expectKept(page, ['back', 'arrow', 'menu']);
  // Changing the tab would drop the form too, so it has to ask like the other ways out, and the
  // typed street must survive the answer.
  await openTab(page, 'Demographics');
  await answerAlert(page, 'Keep editing');
  await expect(street).toHaveValue('20 Alder Lane');
  refusal.end();
  await button(page, 'Update').click();
  await closeMessage(page, 'The address was updated.');
  await expect(message).toHaveCount(0);
  await expect(street).toHaveCount(0);

  await page.locator('summary', { hasText: '5 Chandler Court' }).click();
  await button(page, 'Remove').click();
  await answerAlert(page, 'Remove');
  await expect(page.locator('summary')).toHaveText(['20 Alder Lane']);
  // Reports arrive on their own time, so they are polled. Until the first one is there, the
  // optional access gives undefined and does not throw.
  await expect
    .poll(() => platform.reported('Patient Address deleted')[0]?.['activityDescription'])
    .toContain('the Shipping address of Maria Santos');
  // One report for two attempts: the refused update must not be reported as a change.
  await expect.poll(() => platform.reported('Patient Address update')).toHaveLength(1);

  const other = await anotherPage(browser, platform);
  await openSignedIn(other, platform, 'scheduler', path);
  await openTab(other, 'Addresses');
  await expect(other.locator('summary')).toHaveText(['20 Alder Lane']);
  await expect(other.locator('summary').getByRole('img')).toHaveAttribute('src', /Main\.png$/);

  // Fills the form without saving it, so that two people can hold open edits of the same address
  // at once.
  const change = async (editor: Page, label: string, value: string) => {
    await editor.locator('summary').click();
    await button(editor, 'Edit').click();
    await editor.getByLabel(label).fill(value);
  };
  // Filtering keeps the stored object itself, so the check further down reads what the platform
  // has written into it.
  const [address] = platform.world.patientAddresses.filter(({ patientId }) => patientId === 61);
  await change(page, 'City', 'Salem');
  await change(other, 'ZIP code', '01970');
  await saveAddress(other, platform);
  // The nurse's form was opened before the scheduler saved and still holds the old ZIP code. Her
  // save may carry only the city she changed, or it would undo 01970.
  await saveAddress(page, platform);
  expect(address).toMatchObject({ line1: '20 Alder Lane', city: 'Salem', zipCode: '01970' });
  // Now both have changed the same field: the nurse saved Salem and the scheduler enters Boston.
  // The app has to show the other value and ask, and Cancel leaves the form open.
  await change(other, 'City', 'Boston');
  await button(other, 'Update').click();
  await expect(other.getByRole('alertdialog')).toContainText('City: Salem');
  await answerAlert(other, 'Cancel');
  // Empties the store while the form is open. The update has nothing left to change, and the typed
  // city must stay in the form.
  platform.world.patientAddresses = [];
  await button(other, 'Update').click();
  await closeMessage(other, 'Somebody has removed or changed this address');
  await expect(other.getByLabel('City')).toHaveValue('Boston');

  // The nurse's list still shows the address that is gone from the store. Removing it gives a
  // message and has to clear the row.
  await page.locator('summary').click();
  await button(page, 'Remove').click();
  await answerAlert(page, 'Remove');
  await closeMessage(page, 'This address no longer exists.');
  await expect(page.locator('summary')).toHaveCount(0);
  await other.context().close();
});

test('to save one address drops nothing that is typed in another', async ({ page, platform }) => {
  const { world } = platform;
  await openSignedIn(page, platform, 'nurse', '/patient-activity/demographic-profile/61');
  await openTab(page, 'Addresses');
  // Ties each button and field to one address, because two forms with the same labels are open at
  // once below.
  const row = (street: string) =>
    page.locator('app-address-row').filter({ has: page.locator('summary', { hasText: street }) });
  const [home, postal] = [row('18 Alder Lane'), row('5 Chandler Court')];
  for (const one of [home, postal]) {
    await one.locator('summary').click();
    await button(one, 'Edit').click();
    await one.getByLabel('City').fill('Salem');
  }
  // Changes the address that is being typed in and adds a third one, so the list fetched after the
  // first save differs from the one on the screen. The new entry needs an id of its own, as the
  // rest is copied.
  const stored = world.patientAddresses.find(({ line1 }) => line1 === '5 Chandler Court')!;
  stored.zipCode = '01970';
  world.patientAddresses.push({ ...stored, id: world.nextId(), line1: '9 Mill Road' });
  await button(home, 'Update').click();
  // Once the new row is there, the fetched list has been drawn. Checking the typed city earlier
  // would prove nothing.
  await expect(row('9 Mill Road')).toHaveCount(1);
  const city = postal.getByLabel('City');
  await expect(city).toHaveValue('Salem');

  // An answer that is lost changes nothing in what is being typed.
  await closeMessage(page, 'The address was updated.');
  platform.faults.loseReply(ApiEndpoints.deleteUpdatePatientAddress);
  await button(postal, 'Update').click();
  await closeMessage(page, 'may have worked already');
  // The update took effect although its answer was lost, and it left the ZIP code alone that was
  // set behind the form.
  expect(stored).toMatchObject({ city: 'Salem', zipCode: '01970' });
  await city.fill('Lynn');
  // The store already holds Salem from the lost attempt. The page must not take its own value for
  // a colleague's change, so the form has to close without a question.
  await button(postal, 'Update').click();
  await expect(city).toHaveCount(0);
  expect(stored).toMatchObject({ city: 'Lynn', zipCode: '01970' });
});

test('a colleague may choose a value that the nurse has saved and taken back', async ({
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'nurse', '/patient-activity/demographic-profile/61');
  await openTab(page, 'Addresses');
  const save = async (label: string, value: string) => {
    await page.locator('summary', { hasText: '18 Alder Lane' }).click();
    await button(page, 'Edit').click();
    await page.getByLabel(label).fill(value);
    await saveAddress(page, platform);
  };
  const address = platform.world.patientAddresses.find(({ line1 }) => line1 === '18 Alder Lane')!;
  // Copied now, because the saves below write into the same object.
  const { city } = address;
  for (const value of ['Salem', city]) await save('City', value);
  // A colleague picks the very value that the nurse had saved and withdrawn. If the page still
  // took Salem for a leftover of its own, saving the ZIP code would put the old city back.
  address.city = 'Salem';
  await save('ZIP code', '01970');
  expect(address).toMatchObject({ city: 'Salem', zipCode: '01970' });
});
