/*
 * Walks a nurse through the choosers that come before a signature request: sites, recipients,
 * delegated staff, patients, admissions and the files of a folder. The tests arrange the
 * platform's world first, by switches, sites or roles, then start a request and go through the
 * source sheet to a file. Many of them end in the design view, where the ids of the newest request
 * show whom and which site the choices led to. The others hold or fail a call, or leave a chooser
 * early, and check that it can be used again.
 */
import type { Page } from '@playwright/test';
import { demoTypes } from '../../local-platform/areas/documents/demo-documents';
import { addFolderFile } from '../../local-platform/areas/documents/folders';
import { addCaregiver } from '../../local-platform/world/builders';
import { switchOff, switchOn } from '../../local-platform/world/settings';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { expectAccessible } from '../support/accessibility';
import { button, goOnWithout, leadTo } from '../support/controls';
import { expect, test } from '../support/test';
import { expectToast } from '../support/toasts';
import {
  choose,
  chooseFirstSite,
  designedRequest,
  pickFiles,
  startRequest,
  search,
  tapSource,
  topModal,
} from './new-request';

/**
 * A plain string matches any part of the name and ignores case, so tests that need the start of a
 * row pass a pattern with ^. The topmost modal is looked up anew at each use.
 */
const row = (page: Page, name: string | RegExp) => topModal(page).getByRole('button', { name });
const files = (page: Page) => page.locator('app-existing-file-list [id^="item-"]');

async function send(page: Page): Promise<void> {
  // A chooser that is still closing could take the click that is meant for the form.
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await page.locator('#next').click();
}

test('a recipient is searched for at a site, and must be within reach', async ({
  page,
  platform,
}) => {
  await startRequest(page, platform, 'Consent to treatment');
  // The callback runs after the tap on the source and before the file dialog opens, so the steps
  // inside it act on the chooser.
  await pickFiles(page, ['Consent.pdf'], async () => {
    await expect(topModal(page).locator('#site-dropdown')).toBeVisible();
    await expect(page.locator('#search-recipients')).toHaveCount(0);
    await chooseFirstSite(page);
    await expect(page.getByText('Search for the people who should get this.')).toBeVisible();
    await expect(page.locator('#search-recipients')).toBeFocused();

    await search(page, platform.world.person(133).lastName);
    await expect(page.locator('.disabled-user')).toContainText("Can't be reached: unsubscribed");
    // Unlike click, press does not wait for an element to be enabled, so it can reach a row that
    // is marked as disabled.
    await page.locator('.disabled-user').press('Enter');
    await expectToast(page, 'there is no way to reach them');
    await search(page, 'Santos');
    await expect(row(page, /Elena Santos - Daughter/)).toBeVisible();
    await expectAccessible(page);
    await row(page, /Elena Santos - Daughter/).click();
  });
  await send(page);
  // The request has the person who was tapped last, not the one who was refused, and the site that
  // was chosen before the search.
  expect(await designedRequest(page, platform)).toMatchObject({ recipientId: 151, siteId: 7 });
});

test('where no links are sent, a relative without an account gets no document', async ({
  page,
  platform,
}) => {
  switchOff(platform.world, ConfigKeys.enableApplessModel);
  await startRequest(page, platform, 'Consent to treatment');
  await pickFiles(page, ['Consent.pdf'], async () => {
    await chooseFirstSite(page);
    await search(page, 'Santos');
    // He stays in the list with the reason, and a try at him leaves the list open for the next
    // choice.
    await expect(row(page, /Paulo Santos - Son/)).toContainText("Can't be reached: has no account");
    await row(page, /Paulo Santos - Son/).press('Enter');
    await expectToast(page, 'there is no way to reach them');
    await row(page, /Elena Santos - Daughter/).click();
  });
  await send(page);
  expect(await designedRequest(page, platform)).toMatchObject({ recipientId: 151 });
});

test("a caregiver of two signs for an admission of the chosen patient's", async ({
  page,
  platform,
}) => {
  const { world } = platform;
  switchOn(world, ConfigKeys.enableMultiAdmissions);
  // One caregiver of two patients gives two rows, and each begins with the patient. The row that
  // is tapped therefore decides both who signs and for whom.
  const caregiver = addCaregiver(world, [world.person(105), world.person(61)], {
    lastName: 'Quill',
  });
  await startRequest(page, platform, 'Consent to treatment');
  await pickFiles(page, ['Consent.pdf'], async () => {
    await chooseFirstSite(page);
    await search(page, 'Quill');
    await expect(row(page, /^Lily Chen .*Quill.* 05\/14\/2016 .*MR-1105/)).toBeVisible();
    await row(page, /^Maria Santos .*Quill.* 03\/07\/1950 .*MR-1061/).click();
  });
  await page.locator('#select-patient-admission').click();
  await topModal(page).getByText('Specialty pharmacy').click();
  await send(page);
  // The signer and the patient are kept apart: recipientId is the caregiver, while
  // actsForPatientId and the admission belong to patient 61.
  expect(await designedRequest(page, platform)).toMatchObject({
    recipientId: caregiver.id,
    actsForPatientId: 61,
    admissionId: 'adm-61-2',
  });
});

test('delegated staff are listed at once, and the document is of their site', async ({
  page,
  platform,
}) => {
  const colleague = platform.world.person(36);
  // Site 9 differs from the nurse's usual result of 7, so a 9 in the request can only have come
  // from the colleague.
  colleague.siteIds = [9];
  await startRequest(page, platform, 'Medication review');
  await pickFiles(page, ['Review.pdf'], async () => {
    // Capitals show that the search does not depend on case.
    await topModal(page).getByRole('searchbox').fill(colleague.lastName.toUpperCase());
    await expect(page.locator('app-people-list .row')).toHaveCount(1);
    await row(page, colleague.lastName).click();
  });
  await send(page);
  expect(await designedRequest(page, platform)).toMatchObject({ associateId: 36, siteId: 9 });
});

test('the filing center, too, offers as delegated staff only who can sign', async ({
  page,
  platform,
}) => {
  const type = platform.world.requestTypes.find(({ id }) => id === demoTypes.delegatedStaff)!;
  // The two role fields get different values, so that the list of people shows which of them
  // counts for delegated staff.
  Object.assign(type, { signatureByRoles: '3', associateUserSignatureByRoles: '2' });
  const nurses = [/^\s*Daniel Kim/, /^\s*Grace Mbeki/, /^\s*Priya Nair/];
  await startRequest(page, platform, type.name);
  await tapSource(page, '#action-filing');
  // An array asks for exactly these rows in this order, so one person too many would fail as well.
  await expect(page.locator('app-people-list .row')).toHaveText(nurses);
  await row(page, 'Priya Nair').click();
  // A click needs exactly one match, so this also shows that the folder offers a single file.
  await files(page).click();
  await send(page);
  expect(await designedRequest(page, platform)).toMatchObject({ associateId: 38, siteId: 7 });
});

test('the filing center forgets a person whose folder could not be found, or not soon', async ({
  page,
  platform,
}) => {
  await startRequest(page, platform, 'Consent to treatment');
  await tapSource(page, '#action-filing');
  await chooseFirstSite(page);
  await search(page, 'Carter');
  const outage = platform.faults.fail('getSiteDetails', 500);
  await row(page, /^James Carter/).click();
  await expectToast(page, 'Something went wrong');
  // The failure has to end before the second try, which is to meet a slow call and not a failing
  // one.
  outage.end();

  const slow = platform.faults.hold('getSiteDetails');
  await row(page, /^James Carter/).click();
  await goOnWithout(page, slow);
  await expectToast(page, 'Something went wrong');
  // Searching again works while the first call is still held, so giving up has freed the chooser.
  await search(page, 'Santos');
  await expect(row(page, /^Maria Santos - /)).toBeVisible();
  // The late answer for the first person is let through before the second is tapped, and the files
  // must still appear for her.
  slow.end();
  await row(page, /^Maria Santos - /).click();
  await expect(files(page).first()).toBeVisible();
});

test('who has one site and does not wait for its folder is back at the choice of a source', async ({
  page,
  platform,
}) => {
  // With no recipient roles and a single site there is nothing to ask first, so the tap on the
  // source loads the folder directly.
  platform.world.requestTypes[0].allowRecipientRoles = false;
  platform.account('nurse').siteIds = [7];
  await startRequest(page, platform, 'Consent to treatment');
  const slow = platform.faults.hold('getSiteDetails');
  await tapSource(page, '#action-filing');
  await goOnWithout(page, slow);
  // The answer arrives after the nurse has given up, and must not bring the chooser back.
  slow.end();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await tapSource(page, '#action-filing');
  await expect(files(page).first()).toBeVisible();
});

test("the filing center pages through patients, and opens the admission's folder", async ({
  page,
  platform,
}) => {
  switchOn(platform.world, ConfigKeys.enableMultiAdmissions);
  const [admission] = platform.world.admissions.filter(({ patientId }) => patientId === 61);
  // The admission is moved to a site other than the patient's, so the file and the request show
  // which of the two was followed.
  admission.siteId = 9;
  await startRequest(page, platform, 'Delivery receipt');
  await tapSource(page, '#action-filing');
  const people = page.locator('app-people-list .row');
  await expect(people).toHaveCount(20);
  await row(page, /Load more/i).click();
  // Counting starts at 0, so this is the 21st row, the first one beyond the page of 20.
  await expect(people.nth(20)).toBeVisible();

  await search(page, 'Maria Santos');
  await row(page, /^Maria Santos/).click();
  await topModal(page).getByText(admission.name).click();
  const site = platform.world.sites.find(({ id }) => id === 9);
  // The file's name contains the site's, which proves that the folder of site 9 was opened.
  await expect(files(page)).toContainText([`Delivery receipt ${site?.name}.pdf`]);
  await expectAccessible(page);
  await files(page).click();
  await send(page);
  expect(await designedRequest(page, platform)).toMatchObject({
    patientId: 61,
    admissionId: admission.id,
    siteId: 9,
  });
});

test("a removed file of the filing center doesn't decide the admission any more", async ({
  page,
  platform,
}) => {
  switchOn(platform.world, ConfigKeys.enableMultiAdmissions);
  await startRequest(page, platform, 'Delivery receipt');
  await tapSource(page, '#action-filing');
  await search(page, 'Maria Santos');
  await row(page, /^Maria Santos/).click();
  await topModal(page).getByText('Home infusion').click();
  await files(page).click();
  // The file came from one admission's folder, so the field is fixed to it until the file is
  // removed.
  await expect(page.locator('#select-patient-admission')).toBeDisabled();
  await button(page, 'Remove the document').click();
  await page.locator('#obtain-sign-snap').click();
  await pickFiles(page, ['receipt.pdf']);
  // The click inside waits for the field to be enabled, so this step fails if the removed file
  // still holds it.
  await choose(page, 'patient-admission', 'Specialty pharmacy');
  await send(page);
  expect(await designedRequest(page, platform)).toMatchObject({ admissionId: 'adm-61-2' });
});

for (const [folder, option] of [
  ['filing center', '#action-filing'],
  ['document folder', '#action-document-folder'],
]) {
  test(`without multi-site the ${folder} lists its files at once`, async ({ page, platform }) => {
    const { world } = platform;
    switchOff(world, ConfigKeys.enableMultiSite);
    // The document folder is offered only with this switch, while the filing center needs none
    // here.
    if (folder === 'document folder') switchOn(world, ConfigKeys.enableDocumentManagement);
    addFolderFile(world, { name: 'Fax 17.pdf', typeId: demoTypes.recipient });
    await startRequest(page, platform, 'Consent to treatment');
    await tapSource(page, option);
    // The second item shows that the folder has more than one file, so the single one after the
    // search is a result of filtering.
    await expect(files(page).nth(1)).toBeVisible();
    await search(page, 'fax');
    await expect(files(page)).toHaveCount(1);
    await row(page, 'Fax 17.pdf').click();

    await expect(page.locator('ion-modal')).toHaveCount(0);
    // Without multi-site no person was asked for on the way to the file, so the recipient is
    // chosen on the form.
    await page.locator('#select-recipient').click();
    await row(page, /^Maria Santos - /).click();
    await send(page);
    // The request takes its name from the file, without the ending: "Fax 17.pdf" becomes "Fax 17".
    expect(await designedRequest(page, platform)).toMatchObject({
      recipientId: 61,
      name: 'Fax 17',
    });
  });
}

test('a site without a folder has an empty list, which closes the chooser too', async ({
  page,
  platform,
}) => {
  // Without mappings no site leads to a folder, so the list has only its status text to show.
  platform.world.folderMappings = [];
  platform.world.requestTypes[0].allowRecipientRoles = false;
  await startRequest(page, platform, 'Consent to treatment');
  await tapSource(page, '#action-filing');
  await chooseFirstSite(page);
  await expect(page.locator('app-existing-file-list').getByRole('status')).toBeVisible();
  // Closing the empty list has to end the whole chooser, not go back to the choice of a site.
  await page.locator('app-existing-file-list app-header-plain button').click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await expect(page.locator('#obtain-sign-snap')).toBeVisible();
});

test('Back closes only the chooser, which otherwise goes with its page', async ({
  page,
  platform,
}) => {
  await startRequest(page, platform, 'Consent to treatment');
  const sites = topModal(page).locator('#site-dropdown');
  await tapSource(page, '#action-filing');
  await expect(sites).toBeVisible();
  await page.goBack();
  await expect(sites).toHaveCount(0);
  // This works only if Back has left the nurse on the request page with the source sheet at hand.
  await tapSource(page, '#action-filing');
  await expect(sites).toBeVisible();
  // Going to the same address anew must take the open chooser away with the old page, or it would
  // lie over the new one.
  await leadTo(page, '/document-center/request-signature');
  await expect(page.locator('app-select-document')).toHaveCount(0);
  await expect(page.locator('ion-modal, ion-action-sheet')).toHaveCount(0);
  await page.getByRole('button', { name: 'Consent to treatment', exact: true }).click();
  await expect(page.locator('#action-filing')).toBeVisible();
});
