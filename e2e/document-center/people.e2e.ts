/*
 * Checks who a document is about, who gets it and where it is filed. The tests fill the request
 * form as a nurse, with patients, admissions, recipients and copies, and compare the outcome with
 * the platform's world: its newest request, its folder files and the calls and events it has
 * received. Several tests change an earlier choice, by Back, Forward, a second search or a new
 * recipient, to see that nothing of the old one is left in the request. One test also keeps a
 * second page open as the patient.
 */
import { addPatient } from '../../local-platform/world/builders';
import { switchOff, switchOn } from '../../local-platform/world/settings';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { anotherPage } from '../chat-room/room-page';
import { pageImage } from '../document-signing/document-page';
import { expectAccessible } from '../support/accessibility';
import { answerAlert, closeMessage } from '../support/alerts';
import { button } from '../support/controls';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import { chooseSite, fillPatient, named } from '../user-enrolment/forms';
import {
  choose,
  chooseFirstSite,
  designedRequest,
  pickFiles,
  search,
  startRequest,
  topModal,
} from './new-request';

test("a document without signature is filed at the patient's site", async ({ page, platform }) => {
  const { world } = platform;
  // A function, because filing ends after the message is shown and each poll has to read the
  // folder again.
  const outgoing = () => world.folderFiles.filter(({ direction }) => direction === 'outgoing');
  // Who stamps signatures is nothing to a document without one.
  switchOff(world, ConfigKeys.signatureServerside);
  await startRequest(page, platform, 'Insurance card');
  await pickFiles(page, ['front.pdf']);
  // The first try has no patient, so the form must refuse it with a message.
  await page.getByRole('button', { name: 'Submit' }).click();
  await closeMessage(page, 'Please choose the associated patient.');

  await choose(page, 'patient', 'Tessa Whiting', 'Whiting');
  await page.locator('#next').click();
  await expect(page.getByText('Tessa Whiting has no record number')).toBeVisible();
  await answerAlert(page, 'Go back');
  // "Go back" has to stop before the upload, so no such call has reached the platform yet.
  expect(platform.received(ApiEndpoints.proofOfDeliveryMultipleUpload)).toEqual([]);

  await choose(page, 'patient', 'Maria Santos', 'Santos');
  await page.locator('#next').click();
  await closeMessage(page, 'The document was submitted.');
  await expect(page).toHaveURL('/document-center/pending-documents');
  const request = world.signatureRequests.at(-1);
  // Nobody has to sign, so the request is SIGNED from the start. Its name joins the type and the
  // file: "Insurance card" and "front.pdf" give "Insurance card - front".
  expect(request).toMatchObject({ name: 'Insurance card - front', status: 'SIGNED', siteId: 7 });
  // The copy is named after the type, the patient's last name and the record number, which is why
  // a patient without a number is objected to. Its storedName ties it to the request's own file.
  await expect.poll(outgoing).toMatchObject([
    {
      folder: 'harbour-street/signed',
      name: expect.stringMatching(/^Insurance card-Santos-MR-1061-.*\.pdf$/),
      storedName: request?.originalFile,
    },
  ]);
  await expect
    .poll(() => platform.receivedEvents('obtainSignPollingToServer'))
    .toMatchObject([{ args: [{ signed: true, notifyOnSubmitSignatureRoles: ['4'] }] }]);
});

test('a document that is sent in spite of an objection is not filed', async ({
  page,
  platform,
}) => {
  await startRequest(page, platform, 'Insurance card');
  await pickFiles(page, ['front.pdf']);
  await choose(page, 'patient', 'Tessa Whiting', 'Whiting');
  await page.locator('#next').click();
  await answerAlert(page, 'Continue anyway');
  await closeMessage(page, 'The document was submitted.');
  // The failure is reported some time after the submission. Waiting for it first gives the check
  // below its meaning, since a filing call would have been made by then.
  await expect.poll(() => platform.reported('Copy To Filing Center Failure')).toHaveLength(1);
  expect(platform.received('copyToFilingCenterAfterSignature')).toEqual([]);
});

test("the patient and the admission come first, then the patient's people", async ({
  page,
  platform,
}) => {
  test.slow();
  switchOn(platform.world, ConfigKeys.enableMultiAdmissions, ConfigKeys.enableApplessModel);
  // Beside the name that she signs in with.
  platform.account('patient').email = 'maria@new.test';
  await startRequest(page, platform, 'Release of information');
  await pickFiles(page, ['release.pdf']);
  const recipient = page.locator('#select-recipient');
  // The fields open in turn: the patient frees the admission, and the admission frees the
  // recipient. The description tells which step is next.
  await expect(recipient).toHaveAccessibleDescription('Choose the patient first.');
  await choose(page, 'patient', 'Maria Santos', 'Santos');
  await expect(recipient).toHaveAccessibleDescription('Choose the admission first.');
  await expect(recipient).toBeDisabled();
  await choose(page, 'patient-admission', 'Specialty pharmacy');
  await choose(page, 'recipient', 'Paulo Santos', 'Santos');
  // The son has no account, so a link is the only channel left for him.
  await expect(page.locator('#channel-method option')).toHaveText(['By link (no sign-in)']);

  const copies = page.locator('#select-recipients-complete');
  await copies.click();
  await topModal(page).getByLabel('Paulo Santos').check();
  await button(topModal(page), 'Next').click();
  await expect(copies).toContainText('Paulo Santos');
  await copies.click();
  // Opening the chooser again must show the earlier choice, not start from nothing.
  await expect(topModal(page).getByLabel('Paulo Santos')).toBeChecked();
  // Skip drops the choice that was made before, so the field falls back to its prompt.
  await button(topModal(page), 'Skip').click();
  await expect(copies).toHaveText('Choose recipients of the completed document');
  await copies.click();
  await topModal(page).getByLabel('Elena Santos').check();
  await button(topModal(page), 'Next').click();
  await expect(copies).toContainText('Elena Santos');
  // Back is tried on two choosers in turn. It must close just the chooser and leave the form
  // filled, so that the request below still has the son and the second admission.
  for (const field of ['recipient', 'patient-admission']) {
    await page.locator(`#select-${field}`).click();
    await expect(topModal(page)).toBeVisible();
    await page.goBack();
    await expect(page.locator('ion-modal')).toHaveCount(0);
  }
  await expect(page.locator('#channel-method')).toBeVisible();
  await expectAccessible(page);

  await page.locator('#next').click();
  // Recipient 152 is the son, who was chosen to sign. The copies go to 151 alone, because Skip
  // removed him there. The email is the one set on the account above.
  expect(await designedRequest(page, platform)).toMatchObject({
    patientId: 61,
    admissionId: 'adm-61-2',
    recipientId: 152,
    actsForPatientId: 61,
    isSentAsLink: true,
    completedDocumentRecipients: [151],
    prepopulation: {
      patient: { email: 'maria@new.test', mobile: '2125550161', gender: 'Female' },
    },
  });
});

test('a patient who was looked up shares no recipients with namesakes', async ({
  page,
  platform,
}) => {
  // Adds one more person of the same name, so that a search by name alone would find several.
  addPatient(platform.world, { firstName: 'James', lastName: 'Carter' });
  await startRequest(page, platform, 'Release of information');
  await pickFiles(page, ['release.pdf']);
  await page.locator('#select-patient').click();
  await page.locator('#add-patient-btn').click();
  await topModal(page).locator('app-invite-patient input').first().fill('James');
  await button(topModal(page), 'Search').click();
  // The date of birth tells the namesakes apart. It is written with dashes in this list and with
  // slashes on the form.
  await topModal(page).getByText('(04-12-1958)').click();
  await expect(page.locator('#select-patient')).toContainText('James Carter - 04/12/1958');

  await page.locator('#select-recipient').click();
  await search(page, 'Carter');
  // The search fits the namesakes too, but exactly one row may appear: the patient who was looked
  // up.
  await expect(topModal(page).locator('.row')).toHaveText([/^\s*James Carter - 04\/12\/1958/]);
});

test('Forward opens no draft for the patient who was replaced', async ({ page, platform }) => {
  await startRequest(page, platform, 'Delivery receipt');
  await pickFiles(page, ['receipt.pdf']);
  await choose(page, 'patient', 'James Carter - 10/03/1981', 'Carter');
  await page.locator('#next').click();
  await designedRequest(page, platform);
  await expect(page.getByText('Patient: James Carter - 10/03/1981')).toBeVisible();
  await expectAccessible(page);
  await page.goBack();
  // Same name, other date of birth: the draft in the design view is now about the wrong person.
  await choose(page, 'patient', 'James Carter - 04/12/1958', 'Carter');
  await page.goForward();
  // Forward must end on the form with the new patient, and the next tap makes a fresh request for
  // him.
  await expect(page.locator('#select-patient')).toContainText('04/12/1958');
  await page.locator('#next').click();
  await expect(page.getByText('Patient: James Carter - 04/12/1958')).toBeVisible();
  // The newest request has to carry the second patient's id, not only show his name.
  expect(await designedRequest(page, platform)).toMatchObject({ patientId: 101 });
});

test('files that are added go to whom was chosen, who is replaced only on purpose', async ({
  page,
  platform,
}) => {
  await startRequest(page, platform, 'Consent to treatment');
  // The recipient is chosen before the file is refused, and has to outlast the refusal.
  await pickFiles(page, ['one.txt'], async () => {
    await chooseFirstSite(page);
    await search(page, 'Santos');
    await topModal(page).getByText('Maria Santos - ').first().click();
  });
  const refusal = page.getByText('You can choose: PDF, DOC, DOCX, JPG, JPEG, PNG.');
  await expect(refusal).toBeVisible();
  await page.getByRole('button', { name: 'Choose a document' }).click();
  await expect(refusal).toBeHidden();
  // No callback this time: the recipient is known, so the file dialog must open without asking for
  // a site or a person.
  await pickFiles(page, ['one.pdf']);
  await page.getByRole('button', { name: 'Add files' }).click();
  await pickFiles(page, ['two.pdf']);
  await expect(page.locator('#select-recipient')).toContainText('Maria Santos');
  // Only the recipient's own field replaces the person, and a message then says for whom the
  // attached files are now.
  await page.locator('#select-recipient').click();
  await chooseFirstSite(page);
  await search(page, 'Whitmore');
  await topModal(page).getByText('Clara Whitmore - ').first().click();
  await closeMessage(page, /The attached files are now for Clara Whitmore - \d\d\//);
});

test("a request arrives in the patient's open list when it is sent, and is read there", async ({
  browser,
  page,
  platform,
}) => {
  test.slow();
  switchOff(platform.world, ConfigKeys.enableMultiSite);
  const patientPage = await anotherPage(browser, platform);
  // Only visible rows count, as hidden ones may stay in the document while another view is shown.
  const rows = patientPage.locator('app-data-list li:visible');
  await openSignedIn(patientPage, platform, 'patient', '/document-center/pending-documents');
  await expect(rows).toHaveCount(1);
  // The patient's connection has to be in place first, or the news of the request could be sent
  // before she can get it.
  await platform.sockets.untilJoined(platform.account('patient'));

  await startRequest(page, platform, 'Consent to treatment');
  await pickFiles(page, ['Pump loan.pdf']);
  await choose(page, 'recipient', 'Maria Santos - ', 'Santos');
  await page.locator('#next').click();
  // This is the platform's own object, not a copy, so readBy below shows what happens after this
  // point.
  const request = await designedRequest(page, platform);
  await expect(pageImage(page)).toBeVisible();
  await button(page, 'Add signature').click();
  await button(page, 'Send').click();

  // The new request must appear above the old one without a reload, which is why the first row is
  // opened next.
  await expect(rows).toContainText(['Pump loan', 'Consent to home infusion']);
  await rows.first().locator('button.body').click();
  await expect(pageImage(patientPage)).toBeVisible();
  // Opening it on the patient's page is what puts her id, 61, among the readers.
  expect(request?.readBy).toContain(61);
  await patientPage.locator('app-signing-header').getByRole('button', { name: 'Back' }).click();
  await expect(rows).toHaveCount(2);
  // This page has a context of its own beside the test's, so it is closed here.
  await patientPage.context().close();
});

test('a patient is registered on the spot, and the document is about her', async ({
  page,
  platform,
}) => {
  test.slow();
  await startRequest(page, platform, 'Delivery receipt');
  await pickFiles(page, ['receipt.pdf']);
  await page.locator('#select-patient').click();
  await page.locator('#add-patient-btn').click();
  // Opens the form. The button of the same name further down submits it.
  await button(page, 'Create patient').click();
  await fillPatient(page, 'Zoe Abbott', '03/07/1950', { MRN: 'MR-9' });
  await chooseSite(page, 'Eastgate');
  await button(page, 'Create patient').click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  // The new patient is taken over into the field directly, with no second search.
  await expect(page.locator('#select-patient')).toHaveText(
    'Zoe Abbott - 03/07/1950 [MRN: MR-9] (Virtual) - Eastgate',
  );

  await page.locator('#next').click();
  // The id is given out during registration, so it is looked up by name. Site 9 is the one chosen
  // in the form, and the record number and date of birth are carried over into the document's
  // fields.
  expect(await designedRequest(page, platform)).toMatchObject({
    patientId: named(platform, 'Zoe Abbott')[0].id,
    siteId: 9,
    prepopulation: { patientMrn: 'MR-9', patient: { firstName: 'Zoe', dateOfBirth: '03/07/1950' } },
  });
});
