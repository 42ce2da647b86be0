/*
 * Covers sending forms and opening them to be filled in, from the choice of form and recipients to
 * the result on the platform. Where a form is sent, the tests compare the request bodies received
 * and the forms that came into being; where one is opened, they read the state the viewer was
 * navigated with. Settings and people in the platform's world are changed before the page that
 * should see them loads. Most journeys run through a list of forms, a recipient chooser and
 * alerts, and the order of these steps depends on the form's kind and the clinic's settings.
 */
import type { Page } from '@playwright/test';
import { requireDefinition } from '../../local-platform/areas/forms/definitions';
import { demoForms } from '../../local-platform/areas/forms/demo-forms';
import { addForm, fillersOf } from '../../local-platform/areas/forms/entries';
import type { RunningPlatform } from '../../local-platform/start';
import { addCaregiver } from '../../local-platform/world/builders';
import { daysAgo } from '../../local-platform/world/clock';
import { switchOff, switchOn } from '../../local-platform/world/settings';
import { displayName } from '../../local-platform/world/user-record';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { anotherPage } from '../chat-room/room-page';
import { expectAccessible } from '../support/accessibility';
import { answerAlert, closeMessage } from '../support/alerts';
import { button, goOnWithout } from '../support/controls';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import { expectToast } from '../support/toasts';
import { fillWeeklyCheck, formFrame } from './form-page';
import {
  chooserButton,
  formRows,
  navigationState,
  pickForm,
  searchRecipients,
  tapForm,
  tickRecipient,
} from './lists';

function sentPayloads(platform: RunningPlatform) {
  // Refused sends are listed as well, in order of arrival, so after one failed try the successful
  // body is at index 1.
  return platform.received(ApiEndpoints.sendForm).map(({ body }) => body);
}

async function expectViewer(page: Page, viewData: Record<string, unknown>): Promise<void> {
  await expect(page).toHaveURL('/form-center/view-forms');
  // While it slides away, it would still take the next tap.
  await expect(page.locator('app-send-forms')).toBeHidden();
  // The state needs to contain just the parts given; whatever else the viewer was opened with is
  // ignored.
  expect(await navigationState(page)).toMatchObject({ viewData });
}

async function tapPatient(page: Page, name: string): Promise<void> {
  await searchRecipients(page, name);
  // The row is tapped by its position. Waiting until one row is left makes sure that it's the
  // person searched for and not the top of the earlier list.
  await expect(page.locator('app-recipients .row')).toHaveCount(1);
  await page.locator('#recipient-0').click();
}

test('the nurse sends a form, the patient signs it, and both see it move', async ({
  page,
  platform,
  browser,
}) => {
  test.slow();
  const patient = await anotherPage(browser, platform);
  await openSignedIn(patient, platform, 'patient', '/form-center');
  await expect(patient.locator('#pending-forms')).toContainText('1');
  // The patient's page must be listening before the nurse sends, because the count is expected to
  // rise from 1 to 2 without a reload.
  await platform.sockets.untilJoined(platform.account('patient'));

  await pickForm(page, platform, 'Weekly symptom check');
  await tickRecipient(page, 'Maria Santos');
  await expectAccessible(page);
  // The double tap must send once. The body list below is matched with its length, so a second
  // request would show.
  await chooserButton(page, 'Send').dblclick();
  await answerAlert(page, 'In the app');
  await answerAlert(page, 'Send');
  await closeMessage(page, 'Weekly symptom check has been sent.');
  await expect(page).toHaveURL('/form-center/pending-forms');
  await expect(formRows(page).first()).toContainText(/Maria Santos.*Weekly symptom check/s);
  expect(sentPayloads(platform)).toMatchObject([{ recipients: ['61'], staffFacing: 'false' }]);
  expect(platform.world.mailbox.of(platform.account('patient'))).toHaveLength(1);

  await expect(patient.locator('#pending-forms')).toContainText('2');
  await patient.locator('#pending-forms').click();
  await expect(formRows(patient)).toHaveCount(2);
  // Cancels the last row, while the new form was seen in the first. The patient's page drops from
  // two rows to one on its own, and the one that remains is filled in next.
  await formRows(page).last().getByRole('button', { name: 'Cancel' }).click();
  await page.locator('#reason-confirm').click();
  await closeMessage(page, 'has been canceled');
  await expect(formRows(patient)).toHaveCount(1);

  await formRows(patient).getByText('Weekly symptom check').click();
  await fillWeeklyCheck(patient);
  await expect(patient).toHaveURL('/form-center/pending-forms');
  // Submitting empties both lists, the patient's and the nurse's, and neither page is reloaded for
  // it.
  await expect(formRows(patient)).toHaveCount(0);
  await expect(formRows(page)).toHaveCount(0);

  await page.goto('/form-center/completed-forms');
  await formRows(page).getByText('Weekly symptom check').click();
  await expect(page.locator('app-form-details')).toContainText('Much better');
  await patient.context().close();
});

test('a form goes to whoever is chosen now, though an earlier try was given up', async ({
  page,
  platform,
}) => {
  await pickForm(page, platform, 'Weekly symptom check');
  await tickRecipient(page, 'Maria Santos');
  // Sending waits for this answer first. Holding it back leaves the try unfinished, so it can be
  // given up halfway.
  const slow = platform.faults.hold(ApiEndpoints.getIntegrationStatus);
  await chooserButton(page, 'Send').click();
  await answerAlert(page, 'In the app');
  await goOnWithout(page, slow);
  await answerAlert(page, 'Go back');
  // A second click on a ticked row takes the person out again.
  await page.getByRole('checkbox', { name: /^Maria Santos -/ }).click();
  await tickRecipient(page, 'George Whitlock');
  // The late answer to the abandoned try arrives only now, with somebody else chosen. It must not
  // revive the first send: the one body received names 62, not 61.
  slow.end();
  await chooserButton(page, 'Send').click();
  await answerAlert(page, 'In the app');
  await answerAlert(page, 'Send');
  await closeMessage(page, 'Weekly symptom check has been sent.');
  expect(sentPayloads(platform)).toMatchObject([{ recipients: ['62'] }]);
});

test('a group, a contact and a caregiver stay chosen over searches and a failed send', async ({
  page,
  platform,
}) => {
  await pickForm(page, platform, 'Weekly symptom check');
  await searchRecipients(page, 'Dorothy');
  // Someone who can't be reached is shown as a button instead of a checkbox, and tapping it
  // explains why.
  await page.getByRole('button', { name: /Dorothy Lang/ }).click();
  await expectToast(page, 'no way to reach them');

  await tickRecipient(page, 'Antibiotics');
  await searchRecipients(page, 'Maria');
  // The ids count from 0: this is the first contact under the first patient found.
  await page.locator('#select-recipient-alternate-0-0').click();
  await tickRecipient(page, 'Kenji Sato');
  await searchRecipients(page, 'Joan');
  await page.getByRole('checkbox', { name: /Joan Whitlock/ }).click();
  const chips = page.locator('app-accordion-chips');
  // A group, a contact, a patient and a caregiver make four. Taking one out through its chip
  // leaves three, although the searches in between replaced the rows on screen.
  await expect(chips).toContainText('4');
  await chips.locator('summary').click();
  await chips.getByRole('button', { name: /Kenji/ }).click();

  const outage = platform.faults.fail(ApiEndpoints.sendForm, 500);
  await chooserButton(page, 'Send').click();
  await answerAlert(page, 'Send');
  await closeMessage(page, "We couldn't send Weekly symptom check.");
  outage.end();
  await chooserButton(page, 'Send').click();
  await answerAlert(page, 'Send');
  await closeMessage(page, 'has been sent');

  // Index 1 is the retry after the refused send. A contact or caregiver goes out joined to the
  // patient concerned, as in '71--62'; the group travels separately by its tag.
  expect(sentPayloads(platform)[1]).toMatchObject({
    recipients: ['71--62', '151--61'],
    tagRecipients: '601',
  });
  const sent = platform.world.forms.slice(-3);
  // The group's tag became a form for 103. Nothing went to 114, who was removed through the chip.
  expect(sent.map(({ recipientId }) => recipientId)).toEqual([71, 151, 103]);
});

test('a clinic without links sends no form to a contact without an account', async ({
  page,
  platform,
}) => {
  // Without links a form can reach people with an account only, so of one patient's two contacts
  // one can still be ticked and the other can't.
  switchOff(platform.world, ConfigKeys.enableApplessModel);
  await pickForm(page, platform, 'Weekly symptom check');
  await searchRecipients(page, 'Maria Santos');
  await expect(page.getByRole('checkbox', { name: /Elena Santos/ })).toBeEnabled();
  await page.getByRole('button', { name: /Paulo Santos.*has no account/ }).click();
  await expectToast(page, 'no way to reach them');
  await expect(chooserButton(page, 'Send')).toBeDisabled();
});

test('a patient without a record number gets the form only on insisting', async ({
  page,
  platform,
}) => {
  await pickForm(page, platform, 'Supply count');
  await tickRecipient(page, 'Tessa Whiting');
  await chooserButton(page, 'Send').click();
  await expect(page.locator('ion-alert')).toContainText('has no record number');
  await answerAlert(page, 'Go back');
  // Going back must leave no trace on the platform. The choice itself stays, as Send can be
  // pressed again without ticking anyone.
  expect(sentPayloads(platform)).toEqual([]);

  await chooserButton(page, 'Send').click();
  await answerAlert(page, 'Continue anyway');
  await answerAlert(page, 'Send');
  await closeMessage(page, 'has been sent');
});

test('staff fill asks for the copies; going back there empties the selection', async ({
  page,
  platform,
}) => {
  await pickForm(page, platform, 'Consent to therapy');
  const copies = page.locator('app-completed-document-recipients');
  // The whole path is repeatable, because coming back from the copies leaves nobody chosen and
  // Next disabled until someone is ticked again.
  const next = async () => {
    await tickRecipient(page, 'Maria Santos');
    await chooserButton(page, 'Next').click();
    await answerAlert(page, /^By link/);
    await expect(copies.getByRole('checkbox').first()).toBeVisible();
  };
  await next();
  await copies.getByRole('button', { name: 'Back' }).click();
  await expect(chooserButton(page, 'Next')).toBeDisabled();

  await next();
  await copies.getByRole('checkbox', { name: 'Maria Santos' }).click();
  await copies.locator('#user-0').click();
  await expectAccessible(page);
  await copies.getByRole('button', { name: 'Next' }).click();
  // Ids are passed on as strings. Those who get a copy are kept apart from the recipient, who may
  // be among them, as 61 is here.
  await expectViewer(page, {
    form: { id: String(demoForms.consent), staffFilling: 'true' },
    recipient: { userid: '61' },
    facing: 'patient',
    interactionChannel: 'appless',
    copyOfRecipient: ['151', '61'],
  });
});

test('with admissions, choosing one starts the send, and each form belongs to its own', async ({
  page,
  platform,
}) => {
  switchOn(platform.world, ConfigKeys.enableMultiAdmissions);
  const admissions = page.locator('ion-modal.common-advanced-select');
  await pickForm(page, platform, 'Supply count');
  await tickRecipient(page, 'Maria Santos');
  // Closing the dialog without an admission takes the tick back, so nobody stays chosen without
  // one.
  await admissions.locator('#back, #close').click();
  await expect(chooserButton(page, 'Send')).toBeDisabled();
  await expect(page.locator('#select-recipient-0')).not.toBeChecked();

  // Matches ids that begin with the patient's number, so 61 accepts 'adm-61-' followed by anything
  // and refuses an admission of 62.
  const admissionOf = (patientId: number) => expect.stringMatching(`^adm-${patientId}-`);
  // The tick is on the contact, 151, but the admission belongs to the patient, 61. Both the status
  // request and the finished form have to show that.
  await page.locator('#select-recipient-alternate-0-0').click();
  await admissions.locator('ion-content').getByRole('button').first().click();
  await answerAlert(page, 'In the app');
  await answerAlert(page, 'Cancel');
  expect(platform.received(ApiEndpoints.getIntegrationStatus)[0].body).toMatchObject({
    patient_id: '61',
    admissionId: admissionOf(61),
  });

  const outage = platform.faults.fail(ApiEndpoints.sendForm, 500);
  await tickRecipient(page, 'George Whitlock');
  await admissions.locator('ion-content').getByRole('button').first().click();
  // The channel was asked for with the first recipient and isn't asked again after the second;
  // this time the alert is the final one.
  await answerAlert(page, 'Send');
  await closeMessage(page, "We couldn't send Supply count.");
  outage.end();
  await chooserButton(page, 'Send').click();
  await answerAlert(page, 'Send');
  await closeMessage(page, 'has been sent');
  // Two forms came from one send, and neither took over the other's admission.
  expect(platform.world.forms.slice(-2)).toMatchObject([
    { recipientId: 62, admissionId: admissionOf(62) },
    { recipientId: 151, admissionId: admissionOf(61) },
  ]);
});

test('a staff form opens for the user, a listed patient or one who is looked up', async ({
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'nurse', '/form-center/send-forms');
  await expect(page.locator('#form-0')).toContainText('Catheter site assessment');
  await expectAccessible(page);
  // Capitals in the search find 'Mileage log' too, so letter case doesn't matter.
  await page.locator('#search-forms').fill('MILE');
  await expect(page.locator('app-send-forms li')).toHaveCount(1);
  await tapForm(page, 'Mileage log');
  // This form concerns no patient: it opens right after the tap, with no recipient chooser in
  // between.
  await expectViewer(page, { facing: 'staff', recipient: { patientAssociation: false } });

  await page.goBack();
  await tapForm(page, 'Home visit note');
  await tapPatient(page, 'Dorothy');
  await expectViewer(page, { facing: 'staff', recipient: { userid: '133' } });

  await page.goBack();
  await tapForm(page, 'Home visit note');
  await page.locator('#add-patient-btn').click();
  const modal = page.locator('app-add-virtual-patient');
  const find = async (text: string) => {
    await modal.locator('app-invite-patient input').first().fill(text);
    await modal.getByRole('button', { name: 'Search' }).click();
  };
  await expect(modal.locator('app-invite-patient input').first()).toBeVisible();
  await expectAccessible(page);
  await find('Whitcomb');
  await modal.locator('#patient-0').click();
  // The patient found at another branch can't be used. The dialog stays open and one step back
  // leads to a new search.
  await closeMessage(page, 'another branch');
  await modal.locator('#back').click();
  await find('Kenji');
  await modal.locator('#patient-0').click();
  await expectViewer(page, {
    form: { name: 'Home visit note' },
    facing: 'staff',
    recipient: { displayname: 'Kenji Sato' },
  });
});

test('a practitioner form is about a patient whose draft is pointed out first', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  const draft = { formId: demoForms.planOfCare, recipientId: 42, patientId: 61 };
  // The draft is for practitioner 42 about patient 61. At 45 days it's old enough to be missing
  // from the list until the app is told to show it.
  addForm(world, { ...draft, state: 'draft', sentAt: daysAgo(45) });
  // Changes the definition in this test's world, which adds the step that asks who gets a copy.
  requireDefinition(world, demoForms.planOfCare).sendsCopies = true;
  const copies = page.locator('app-completed-document-recipients');
  await openSignedIn(page, platform, 'nurse', '/form-center/draft-forms');
  const bar = page.locator('app-search-bar');
  await button(bar, 'Search').click();
  await bar.locator('input').fill('catheter');
  await bar.locator('input').press('Enter');
  await button(page, 'Send forms').click();
  await tapForm(page, 'Plan of care review');
  await tapPatient(page, 'Maria');
  await button(copies, 'Skip').click();
  await answerAlert(page, 'Go to drafts');
  // It is older than what the list shows by itself, and not what was searched for.
  await expect(formRows(page).last()).toContainText(/Plan of care review.*Maria Santos/s);
  // The earlier search for 'catheter' would have hidden the draft, so going to it has closed the
  // search bar.
  await expect(bar.locator('input')).toHaveCount(0);
  await button(bar, 'Search').click();
  await bar.locator('input').fill('review');
  await bar.locator('input').press('Enter');
  await expect(formRows(page)).toHaveCount(1);
  await button(page, 'Send forms').click();
  await expect(page.locator('app-send-forms #form-0')).toBeVisible();
  await expect(page.locator('app-form-types')).toBeHidden();
  await page.goBack();
  await expect(formRows(page)).toHaveCount(1);
  // Returning by the browser's history is different: the search and its single result are still
  // there.
  await expect(bar.locator('input')).toHaveValue('review');

  await page.getByRole('button', { name: 'Send forms' }).click();
  await tapForm(page, 'Plan of care review');
  await tapPatient(page, 'Maria');
  await copies.getByRole('checkbox', { name: 'Elena Santos' }).click();
  await button(copies, 'Next').click();
  // The same draft is pointed out again, and this time the nurse goes on with a new form in spite
  // of it.
  await answerAlert(page, 'Continue');
  await tickRecipient(page, 'Helen Strand');
  await tickRecipient(page, 'Omar Haddad');
  await chooserButton(page, 'Send').click();
  await answerAlert(page, 'Send');
  await closeMessage(page, 'has been sent');
  await expect(formRows(page).first()).toContainText(/Helen Strand.*Patient: Maria Santos/s);
  // One request covers both practitioners. The patient is listed once and applies to both of them,
  // and the ids arrive as 41, 42 although 42 was ticked first.
  expect(sentPayloads(platform)).toMatchObject([
    { recipients: ['41', '42'], practitioner: 1, practitionerAssociatePatient: ['61'] },
  ]);
  const sent = world.forms.slice(-2);
  // The copy for 151 was chosen before the practitioners and has to end up on both forms.
  expect(sent.map(({ copyRecipientIds }) => copyRecipientIds)).toEqual([[151], [151]]);
});

test('staff fill their part of a practitioner form, with a patient or without', async ({
  page,
  platform,
}) => {
  const choosePractitioner = async () => {
    await tickRecipient(page, 'Helen Strand');
    await chooserButton(page, 'Next').click();
    await answerAlert(page, 'In the app');
  };
  await pickForm(page, platform, 'Order clarification');
  await tapPatient(page, 'Maria');
  await tickRecipient(page, 'Omar Haddad');
  await tickRecipient(page, 'Helen Strand');
  await chooserButton(page, 'Next').click();
  // With two practitioners chosen the form would go out as it is, so the alert warns that the
  // staff's part is empty. With one, as further down, Next leads to the viewer instead.
  await expect(page.getByRole('alertdialog')).toContainText(
    /Your part of Order clarification is still empty.*Helen Strand.*Omar Haddad/,
  );
  await answerAlert(page, 'Cancel');
  await chooserButton(page, 'Clear all').click();
  await choosePractitioner();
  // The practitioner is the recipient and the patient comes along separately, so 42 and 61 must
  // not change places.
  await expectViewer(page, {
    recipient: { userid: '42', patientAssociation: true },
    associatedPatient: { userid: '61' },
  });

  await page.goBack();
  await tapForm(page, 'Referral feedback');
  await choosePractitioner();
  // No patient was asked for here, so the practitioner is passed by id and the viewer is told that
  // no patient belongs to the form.
  await expectViewer(page, { practitionerId: '42', recipient: { patientAssociation: false } });
});

test('with the patient chosen first, any form opens for that patient', async ({
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'nurse', '/form-center/form-flow');
  // With the setting off, this address leads straight to the list of forms, even when it's typed
  // in.
  await expect(page).toHaveURL('/form-center/send-forms');

  switchOn(platform.world, ConfigKeys.enablePatientDrievenFlowForms);
  // A full load makes the app read the setting that has just been changed.
  await page.goto('/form-center');
  await page.getByRole('button', { name: 'Send forms' }).click();
  await expect(page.locator('app-forms')).toBeHidden();
  await expectAccessible(page);
  await page.getByText('Choose the patient first').click();
  await tapPatient(page, 'Kenji');
  await tapForm(page, 'Supply count');
  await expectViewer(page, { facing: 'patient', recipient: { userid: '114' } });
});

async function chooseFirst(page: Page, platform: RunningPlatform, name: string): Promise<void> {
  // Comes before signing in, so that the app finds the choice of order switched on when it loads.
  switchOn(platform.world, ConfigKeys.enablePatientDrievenFlowForms);
  await openSignedIn(page, platform, 'nurse', '/form-center/form-flow');
  await page.getByText('Choose the patient first').click();
  await tapPatient(page, name);
  await tapForm(page, 'Supply count');
}

// The third column says whether the clinic sends links. Two of the patients can't be reached even
// with links, the third just because there are none.
for (const [name, why, sendsLinks] of [
  ['Dorothy Lang', 'has no address', true],
  ['Irene Kowalski', 'has unsubscribed from all', true],
  ['Alice Whitney', 'has no account where no links are sent', false],
] as const) {
  test(`with the patient chosen first, ${name}, who ${why}, gets no form to fill in`, async ({
    page,
    platform,
  }) => {
    if (!sendsLinks) switchOff(platform.world, ConfigKeys.enableApplessModel);
    await chooseFirst(page, platform, name);
    await closeMessage(page, `${name} can't get this form`);
    // The patient stays chosen after the refusal. A form that staff fill in needs no way to reach
    // the patient, so it opens for the same person.
    await tapForm(page, 'Home visit note');
    await expectViewer(page, { facing: 'staff', recipient: { displayname: name } });
  });
}

// The ids are those who may fill in the form in the end, in order. Only the second row has a
// choice, because there the nurse is asked which contact should get it.
for (const { name, who, ids, choice } of [
  { name: 'Lily Chen', who: 'all her caregivers', ids: [105, 72, 9001] },
  { name: 'Maria Santos', who: 'the chosen contact', ids: [151], choice: /Elena/ },
]) {
  test(`without links, a form that ${name} can't get goes to ${who}`, async ({
    page,
    platform,
  }) => {
    const { world } = platform;
    switchOff(world, ConfigKeys.enableApplessModel);
    const patient = world.people.find((one) => displayName(one) === name)!;
    // Without an account, and with links switched off, nothing can reach the patient directly, so
    // the form has to go to somebody else.
    patient.account = 'none';
    // Adds one more caregiver, 9001, to show that the form goes to the whole group, including one
    // that the demo world didn't have.
    if (!choice) addCaregiver(world, [patient], { id: 9001 });
    await chooseFirst(page, platform, name);
    if (choice) await answerAlert(page, choice);
    // The viewer still names the patient. Who gets the form instead shows only after it has been
    // sent.
    await expectViewer(page, { facing: 'patient', recipient: { displayname: name } });
    await platform.sockets.untilJoined(platform.account('nurse'));
    await formFrame(page).getByLabel('Saline syringes left').first().fill('3');
    await button(formFrame(page), 'Send').click();
    await expect(page).toHaveURL('/form-center/pending-forms');
    const sent = world.forms.at(-1)!;
    expect(sent).toMatchObject({ state: 'pending', patientId: patient.id });
    // The comparison is exact, so an extra person or the patient among the fillers would fail it.
    expect(fillersOf(world, sent).map(({ id }) => id)).toEqual(ids);
  });
}
