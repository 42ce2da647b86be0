/*
 * Plays a form from its opening to its end, on a local platform whose records, faults and sockets
 * the tests reach directly. The form itself lives in formFrame, with Submit, Save As Draft and
 * Send; buttons such as Edit, Try again and Clear form belong to the app's page around it. A test
 * usually enters by a worklist, works in the frame, and then compares what the pages show with the
 * record in platform.world.forms. A fault is set before the step it is to disturb, and ended by
 * the test where recovery is to be seen.
 */
import { demoForms } from '../../local-platform/areas/forms/demo-forms';
import { addForm } from '../../local-platform/areas/forms/entries';
import { switchOn } from '../../local-platform/world/settings';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import { anotherPage } from '../chat-room/room-page';
import { expectAccessible } from '../support/accessibility';
import { answerAlert, closeMessage, untilFramesTakeClicks } from '../support/alerts';
import { button } from '../support/controls';
import { forgetTabSession } from '../support/session';
import { expect, test } from '../support/test';
import { expectNoToast } from '../support/toasts';
import { fillWeeklyCheck, formFrame, openForm, openWorklist, sign, tapRow } from './form-page';
import { formRows, pickForm } from './lists';

test('the patient fills, signs and submits; the nurse reads the answers', async ({
  page,
  platform,
}) => {
  const form = formFrame(page);
  await openWorklist(page, platform, 'patient', 'pending');
  await openForm(page, 'Weekly symptom check');
  // The tags are typed as plain characters and must come back as such. If the nurse's page took
  // them for markup, the cell would be named 'Tired, but better' and not be found.
  await form.getByLabel('How do you feel?').fill('Tired, <b>but</b> better');
  await button(form, 'Submit').click();
  // One answer of three is given: the text is there, but the choice and the signature are missing,
  // which makes two messages.
  await expect(form.getByText('This field is required.')).toHaveCount(2);
  await expectAccessible(page);
  await form.getByLabel('No', { exact: true }).check();
  await sign(page, form);
  await button(form, 'Submit').click();
  await closeMessage(page, 'Your form has been submitted.');
  await expect(page).toHaveURL('/form-center/pending-forms');
  await expect(formRows(page)).toHaveCount(0);
  // Turning the whole query into one string searches the names and the values of its parameters
  // alike, whichever of them might carry the text.
  const [{ query }] = platform.received(ApiEndpoints.embed);
  expect(JSON.stringify(query)).not.toContain('session-');

  await forgetTabSession(page);
  await openWorklist(page, platform, 'nurse', 'completed');
  await tapRow(page, 'Weekly symptom check');
  await expect(page.getByRole('cell', { name: 'Tired, <b>but</b> better' })).toBeVisible();
  await expect(page.getByRole('img', { name: 'signature' })).toBeVisible();
  await expect(button(page, 'Edit')).toHaveCount(0);
  await expectAccessible(page);
});

test('a submission counts although its report found no connection', async ({ page, platform }) => {
  await openWorklist(page, platform, 'patient', 'pending');
  await tapRow(page, 'Weekly symptom check');
  // Both events must be lost from the start, as fillWeeklyCheck ends with the submission. The
  // frame then reports success while the app around it has heard nothing; the app's own message,
  // worded differently, is expected after the connection has been renewed.
  platform.faults.swallowEvent(SocketEvents.activityTrack);
  platform.faults.swallowEvent(SocketEvents.submittedData);
  await fillWeeklyCheck(page);
  await expect(formFrame(page).getByText('Your form has been submitted.')).toBeVisible();
  // The next connection must not take long: to the browser, expectations are taps of the user.
  platform.sockets.drop();
  await closeMessage(page, 'This form has been submitted.');
  await expect(formRows(page)).toHaveCount(0);
});

test("the sender's open page shows the answers once they have come", async ({
  browser,
  page,
  platform,
}) => {
  await openWorklist(page, platform, 'nurse', 'pending');
  await tapRow(page, 'Weekly symptom check');
  await expect(page.getByText('This form waits for its recipient.')).toBeVisible();
  await expect(formFrame(page).getByLabel('How do you feel?')).toBeVisible();

  const patientPage = await anotherPage(browser, platform);
  await openWorklist(patientPage, platform, 'patient', 'pending');
  await tapRow(patientPage, 'Weekly symptom check');
  await expect(formFrame(patientPage).getByLabel('How do you feel?')).toBeVisible();
  // Counting from a baseline keeps requests made before the submission from satisfying the poll.
  // Nothing is awaited between the baseline and the fault, so a request that raises the count has
  // met the outage.
  const checks = () => platform.received(ApiEndpoints.checkFormSubmited).length;
  const checksBefore = checks();
  const outage = platform.faults.fail(ApiEndpoints.checkFormSubmited, 500);
  await fillWeeklyCheck(patientPage);
  await expect.poll(checks).toBeGreaterThan(checksBefore);
  outage.end();
  // The check that failed has to be made good without a tap or a reload by the nurse: this event
  // is what the test gives her page after the outage.
  platform.sockets.send(platform.account('nurse'), SocketEvents.formPolling, {});
  await expect(page.getByRole('cell', { name: 'Much better' })).toBeVisible();
  await expect(page.getByText('This form waits for its recipient.')).toHaveCount(0);
  // She has asked for nothing that could fail.
  await expectNoToast(page);
});

test('a draft is reopened and submitted, and the submission edited', async ({ page, platform }) => {
  const form = formFrame(page);
  await openWorklist(page, platform, 'nurse', 'draft');
  await openForm(page, 'Catheter site assessment');
  await expect(form.getByLabel('Notes')).toHaveValue(/Slight redness/);
  await form.getByLabel('Skin').selectOption('Red');
  await button(form, 'Submit').click();
  await closeMessage(page, 'Your form has been submitted.');

  await page.goto('/form-center/pending-forms');
  await tapRow(page, 'Catheter site assessment');
  await button(page, 'Edit').click();
  await form.getByLabel('Skin').selectOption('Intact');
  await untilFramesTakeClicks(page);
  await button(form, 'Submit').click();
  await expect(page).toHaveURL('/form-center/pending-forms');
  // The edit goes into the record that was the draft before: its answer for Skin turns from 'Red'
  // to 'Intact', and the form goes on waiting as pending.
  const edited = platform.world.forms.find(({ id }) => id === 2002);
  expect(edited).toMatchObject({ state: 'pending', answers: { element_1: 'Intact' } });
});

test('two nurses fill in one draft, and both find all of it', async ({
  browser,
  page,
  platform,
}) => {
  const { world } = platform;
  switchOn(world, ConfigKeys.enableCollaborateEdit);
  // This is the record itself and not a page's view of it, so its answers can be read again after
  // the saves below.
  const draft = world.forms.find(({ id }) => id === 2002);
  const colleague = await anotherPage(browser, platform);
  for (const [tab, account] of [[page, 'nurse'] as const, [colleague, 'scheduler'] as const]) {
    await openWorklist(tab, platform, account, 'draft');
    await openForm(tab, 'Catheter site assessment');
  }
  await formFrame(page).getByLabel('Skin').selectOption('Red');
  await formFrame(colleague).getByLabel('Notes').fill('Warm to the touch');
  // The order of the saves is the point. The colleague's page was opened before 'Red' was saved,
  // and the nurse's second save comes from a page opened before the note was changed. If a save
  // simply replaced the record with what its own page had loaded, one of the two answers would be
  // lost.
  for (const tab of [page, colleague, page]) {
    await untilFramesTakeClicks(tab);
    await button(formFrame(tab), 'Save As Draft').click();
    await closeMessage(tab, 'has been saved as a draft');
  }
  const answers = Object.values(draft?.answers ?? {});
  expect(answers).toEqual(expect.arrayContaining(['Red', 'Warm to the touch']));
  await button(formFrame(page), 'Submit').click();
  await closeMessage(page, 'Your form has been submitted.');
  // The colleague's tab still holds the form as a draft, although the nurse has just submitted it.
  // The late save has to be refused, and the refusal appears within the frame.
  await button(formFrame(colleague), 'Save As Draft').click();
  await expect(formFrame(colleague).getByRole('alert')).toContainText('was submitted or deleted');
  await colleague.context().close();
});

test("a submission leaves the same form open in the user's other window", async ({
  page,
  platform,
}) => {
  const { world, sockets } = platform;
  const fields = { formId: demoForms.catheterSite, state: 'draft', recipientId: 34 } as const;
  const draft = addForm(world, { ...fields, patientId: 61, submissionId: 7 });
  await openWorklist(page, platform, 'nurse', 'draft');
  // A page of the same browser context shares its cookies and local storage, so this window opens
  // the list without signing in again.
  const other = await page.context().newPage();
  await other.goto('/form-center/draft-forms');
  // The index gives the windows different rows: the first takes row 0, the second row 1. They hold
  // two drafts of the same form, not one draft twice.
  for (const [index, tab] of [page, other].entries()) {
    await expect(formRows(tab)).toHaveCount(2);
    await formRows(tab).nth(index).getByRole('button').first().click();
    await formFrame(tab).getByLabel('Skin').selectOption('Red');
  }
  // Those who come back have new names, and the server no longer tells them apart.
  sockets.drop();
  // Both windows must be connected again before anything is submitted. A window that is still
  // offline could not hear of the other's submission, and its staying open would prove nothing.
  await expect.poll(() => sockets.devicesOf(platform.account('nurse'))).toHaveLength(2);

  // The draft kept in the variable is the one in the first window, which submits last. So the
  // checks at the head of the second round show that the other window's submission has neither
  // changed this record nor moved this window away from its form.
  for (const tab of [other, page]) {
    expect(draft.state).toBe('draft');
    await expect(tab).toHaveURL('/form-center/view-forms');
    await untilFramesTakeClicks(tab);
    await button(formFrame(tab), 'Submit').click();
    await closeMessage(tab, 'Your form has been submitted.');
    await expect(tab).toHaveURL('/form-center/draft-forms');
  }
  expect(draft).toMatchObject({ state: 'pending', answers: { element_1: 'Red' } });
});

test('a new fill survives outages, is cleared, and makes one draft', async ({ page, platform }) => {
  const form = formFrame(page);
  // The two requests are mended one at a time. With the first one working again, a retry gets as
  // far as showing the frame, but Try again must still be offered, because the page inside the
  // frame fails. The form can be filled after the second fault has ended too.
  const noTicket = platform.faults.fail(ApiEndpoints.machformAuthentication, 500);
  const noPage = platform.faults.fail(ApiEndpoints.embed, 500);
  await pickForm(page, platform, 'Mileage log');
  await expect(button(page, 'Try again')).toBeVisible();
  noTicket.end();
  await button(page, 'Try again').click();
  await expect(page.locator('#form-view-frame')).toBeVisible();
  await expect(button(page, 'Try again')).toBeVisible();
  noPage.end();
  await button(page, 'Try again').click();

  for (const miles of ['12', '14']) {
    await form.getByLabel('Miles driven').fill(miles);
    await button(form, 'Save As Draft').click();
    await closeMessage(page, 'Mileage log has been saved as a draft.');
  }
  // The expected array also fixes the number of drafts. Saving 12 and then 14 must leave one
  // record with '14'; a second save that made a new draft would give two and fail.
  const drafts = platform.world.forms.filter(({ formId }) => formId === demoForms.mileage);
  expect(drafts).toMatchObject([{ state: 'draft', answers: { element_1: '14' } }]);
  await button(page, 'Clear form').click();
  await answerAlert(page, 'Clear form');
  await expect(form.getByLabel('Miles driven')).toHaveValue('');
});

test('the sender of a pending form can not submit it, even by keyboard', async ({
  page,
  platform,
}) => {
  await openWorklist(page, platform, 'nurse', 'pending');
  await tapRow(page, 'Weekly symptom check');
  await expect(page.getByText('waits for its recipient')).toBeVisible();
  await expect(page.locator('#form-view-frame')).toHaveCSS('pointer-events', 'none');
  // Switching off pointer events stops the mouse, not the keyboard: press() focuses the button and
  // sends Enter to it. The refusal therefore has to come from the form's page, in its own alert.
  await button(formFrame(page), 'Submit').press('Enter');
  await expect(formFrame(page).getByRole('alert')).toContainText('not yours to fill in');
});

test('a form that is cancelled while it is open takes no answers', async ({ page, platform }) => {
  const form = formFrame(page);
  await openWorklist(page, platform, 'patient', 'pending');
  await openForm(page, 'Weekly symptom check');
  await form.getByLabel('How do you feel?').fill('Better');
  await form.getByLabel('No', { exact: true }).check();
  await sign(page, form);
  const sending = platform.world.forms.find(({ id }) => id === 2001)!;
  // The cancellation is written straight into the record after the form has been filled, and no
  // event is sent to tell the page. So the submission itself has to find it out.
  sending.cancellation = { byId: sending.senderId, at: sending.sentAt, reason: '' };
  await button(form, 'Submit').click();
  await expect(form.getByRole('alert')).toContainText('This form has been canceled.');
  await expect(form.getByLabel('How do you feel?')).toHaveValue('Better');
  // A cancellation is kept beside the state and does not replace it, hence still 'pending'. The
  // answers stay empty in the record, while the patient's words stay in the page.
  expect([sending.state, sending.answers]).toEqual(['pending', {}]);
});

test("a canceled form in a caregiver's archive says so, and can't be filled in", async ({
  page,
  platform,
}) => {
  // The defaults of addForm make this a weekly symptom check, the name by which the row is found.
  // Apart from the recipient, the cancellation is all that the test sets to bring it into the
  // archive.
  const form = addForm(platform.world, { recipientId: 71 });
  form.cancellation = { byId: form.senderId, at: form.sentAt, reason: '' };
  await openWorklist(page, platform, 'caregiver', 'archived');
  await tapRow(page, 'Weekly symptom check');
  await expect(page.getByRole('status')).toContainText(['This form was canceled.']);
  await expect(page.locator('#form-view-frame')).toHaveCount(0);
  await expectAccessible(page);
});

// Makes one test for each mode. In 'api' the app itself asks once for the reminder and once for
// the push message; in 'sqs' it asks for neither, and its message says that the sending is still
// going on.
for (const [mode, message, reminders] of [
  ['api', 'has been sent.', 1],
  ['sqs', 'is being sent.', 0],
] as const) {
  test(`what staff have filled goes to the patient in the ${mode} mode`, async ({
    page,
    platform,
  }) => {
    const { world } = platform;
    world.tenant.config[ConfigKeys.formSendMode] = mode;
    const sending = addForm(world, { formId: demoForms.consent, state: 'draft', submissionId: 7 });
    await openWorklist(page, platform, 'nurse', 'draft');
    // The form's page carries the connection that hears of its end.
    await platform.sockets.untilJoined(platform.account('nurse'));
    await openForm(page, 'Consent to therapy');
    await formFrame(page).getByLabel('Therapy *').first().fill('Antibiotics');
    await button(formFrame(page), 'Send').click();
    await closeMessage(page, message);
    await expect(page).toHaveURL('/form-center/pending-forms');
    expect(sending).toMatchObject({ state: 'pending', answers: { element_1: 'Antibiotics' } });
    // The requests are polled for, as they may arrive later than the change of address that was
    // awaited above.
    for (const endpoint of [ApiEndpoints.initiateFormReminder, ApiEndpoints.pushNotification]) {
      await expect.poll(() => platform.received(endpoint)).toHaveLength(reminders);
    }
  });
}

test('a partner launch ends at the partner', async ({ page, platform }) => {
  const partner = platform.world.links.to('partner');
  await page.goto(partner);
  await page.getByRole('link', { name: 'Fill in Home visit note' }).click();
  await page.getByRole('link', { name: 'Continue as Ann Lee' }).click();
  await formFrame(page).getByLabel('Blood pressure').fill('120/80');
  await expect(page.locator('#footer-back')).toHaveCount(0);
  await platform.sockets.untilJoined(platform.account('nurse'));
  await untilFramesTakeClicks(page);
  await button(formFrame(page), 'Submit').click();
  await expect(page).toHaveURL(partner);
  // The launch adds its form at the end of the world's list, so the last entry is the one just
  // submitted. It is completed at once, and does not wait as pending for a recipient. The
  // patient's data is stored as JSON text within the partner's data and needs parsing first.
  const { state, patientId, partnerData } = platform.world.forms.at(-1)!;
  expect([state, patientId]).toEqual(['completed', 61]);
  expect(JSON.parse(partnerData!['patientData'])).toMatchObject({ displayName: 'Maria Santos' });
});
