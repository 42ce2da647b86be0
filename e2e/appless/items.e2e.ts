/*
 * Walks through what a patient can do from a link: fill a form, sign or read a document, chat,
 * confirm a visit and use the home that lists them together. A test usually opens the newest link
 * for a path, passes the check and acts on the page, then compares the result with the local
 * platform's own data or with a nurse's page in another context. Outages are switched on before
 * the step that meets them and ended before the retry. The tests change the platform's world
 * directly, so a record has to be changed before it is mailed or announced.
 */
import type { Page } from '@playwright/test';
import { mailRequestLink } from '../../local-platform/areas/documents/request-links';
import { addRequestType } from '../../local-platform/areas/documents/request-types';
import { addSignatureRequest } from '../../local-platform/areas/documents/requests';
import { announceForm, mailFormLink } from '../../local-platform/areas/forms/announcements';
import { demoForms } from '../../local-platform/areas/forms/demo-forms';
import { addForm } from '../../local-platform/areas/forms/entries';
import { linkPatientId } from '../../local-platform/areas/links/demo-links';
import { homeLink } from '../../local-platform/areas/links/mail-link';
import { postMessage } from '../../local-platform/areas/messaging/announcements';
import { daysAgo } from '../../local-platform/world/clock';
import { switchOff } from '../../local-platform/world/settings';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { RoutePaths } from '../../src/app/core/constants/route-paths';
import { PatientStatus } from '../../src/app/core/constants/visit-schedule-constants';
import { anotherPage, enterRoom, rowWith } from '../chat-room/room-page';
import {
  confirm,
  pageImage,
  sign as signDocument,
  withoutSavedSignatures,
} from '../document-signing/document-page';
import { fillWeeklyCheck, formFrame, openWorklist } from '../form-center/form-page';
import { formRows } from '../form-center/lists';
import { expectAccessible } from '../support/accessibility';
import { answerAlert, closeMessage, untilFramesTakeClicks } from '../support/alerts';
import { button } from '../support/controls';
import { doubleText } from '../support/large-text';
import { forgetTabSession } from '../support/session';
import {
  born,
  codesSent,
  dateField,
  expect,
  expectBackToMailbox,
  linkTo,
  openFromMailbox,
  passCheck,
  test,
} from './link-steps';

const card = (page: Page, name: string) => page.getByRole('region', { name, exact: true });

// Many patients read their links on a phone, with large text.
test.use({ viewport: { width: 390, height: 844 } });

test.beforeEach(async ({ page, platform }) => {
  withoutSavedSignatures({ platform });
  await doubleText(page);
});

test('a form is filled from the mailbox, and its sender sees it', async ({
  page,
  platform,
  browser,
}) => {
  const nurse = await anotherPage(browser, platform);
  await openWorklist(nurse, platform, 'nurse', 'completed');
  const hers = formRows(nurse).filter({ hasText: 'Alice Whitney' });
  // One completed form is there from the start, so the second row at the end can only be the one
  // sent from the link; the nurse's list is not reloaded in between.
  await expect(hers).toHaveCount(1);

  await page.goto(platform.world.links.to('mail'));
  // The wait begins before the click, because a tab that opened sooner would be missed.
  const opening = page.context().waitForEvent('page');
  await page.getByRole('link', { name: 'form-appless-signview' }).click();
  const tab = await opening;
  // The large text was set on the first page alone, so the new tab needs it again.
  await doubleText(tab);
  await passCheck(tab, platform);
  await fillWeeklyCheck(tab);
  await expect(tab.getByText('Your form has been submitted.').first()).toBeVisible();
  await expect(hers).toHaveCount(2);
  await nurse.context().close();
});

test('a submitted form is changed by its link, which asks for a code again', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  const form = addForm(world, { formId: demoForms.emergencyContacts, recipientId: linkPatientId });
  mailFormLink(world, form);
  const link = linkTo(platform, RoutePaths.applessURLPathForm);
  // In the first round the form is still open and is filled directly. In the second it has been
  // submitted, so Edit comes first, and the answer "My daughter" must replace "My son" instead of
  // joining it.
  for (const contact of ['My son', 'My daughter']) {
    await page.goto(link);
    await passCheck(page, platform);
    if (form.submittedAt) await button(page, 'Edit').click();
    await formFrame(page).getByLabel('Whom shall we call first?').fill(contact);
    await untilFramesTakeClicks(page);
    await button(formFrame(page), 'Submit').click();
    // Waiting for the platform's own record also keeps the next page.goto from cutting the
    // submission off.
    await expect.poll(() => form.answers).toEqual({ element_1: contact });
  }
  // One code for each of the two rounds: having submitted the form, the patient cannot go on with
  // the first check.
  expect(codesSent(platform)).toHaveLength(2);
});

test('a document is signed from its link, which its history tells', async ({ page, platform }) => {
  await openFromMailbox(page, platform, RoutePaths.applessURLPathDoc);
  // The outage has to stand before the check is passed, since the page fetches the document right
  // afterwards.
  const outage = platform.faults.fail('signatureRequest', 500);
  await passCheck(page, platform);
  await expect(page.getByText("We couldn't open this document.")).toBeVisible();
  outage.end();
  await button(page, 'Try again').click();
  await expect(pageImage(page)).toBeVisible();
  await signDocument(page);
  // The activity reports are held until expireToken has reached the platform, so they arrive with
  // a token that no longer counts.
  const lateReports = platform.faults.hold(ApiEndpoints.trackActivity);
  await confirm(page);
  await expect(page.getByText('has been submitted.')).toHaveCount(1);
  await expect(page.getByText(/^Larkfield Home Infusion has received “[^”]+”/)).toBeVisible();
  expect(platform.world.signatureRequests.at(-1)?.status).toBe('SIGNED');
  await expect.poll(() => platform.received('expireToken')).toHaveLength(1);
  lateReports.end();
  // The late reports come back as 401. Waiting for one makes sure that the refusal has happened
  // before the history and the way back are examined.
  const refused = () => platform.requests.filter(({ status }) => status === 401);
  await expect.poll(() => refused().length).toBeGreaterThan(0);
  const history = () => platform.world.documentHistory.map(({ activityName }) => activityName);
  // The whole list is compared, so a late report that was stored in spite of the refusal would
  // show up as a third entry.
  await expect.poll(history).toEqual(['Access code sent by the app', 'Recipient verified']);
  await expectBackToMailbox(page, platform);
});

test('a document that nobody signs can be read by its link', async ({ page, platform }) => {
  const { world } = platform;
  const type = addRequestType(world, { sendDocumentWithoutSignature: true });
  // The request is already SIGNED when it is sent, so the page has nothing to ask of the patient
  // and offers the download instead.
  const request = addSignatureRequest(world, {
    typeId: type.id,
    recipientId: linkPatientId,
    status: 'SIGNED',
    isSentAsLink: true,
  });
  // linkTo takes the newest link for a path, so this mail takes precedence over the demo
  // document's link.
  mailRequestLink(world, request);
  await page.goto(linkTo(platform, RoutePaths.applessURLPathDoc));
  await passCheck(page, platform);
  await expect(pageImage(page)).toBeVisible();
  await expect(page.getByRole('link', { name: 'Download' })).toBeVisible();
});

test('a chat is answered from its link', async ({ page, platform, browser }) => {
  const nurse = await anotherPage(browser, platform);
  // The nurse is in the room before the patient writes, so the reply has to reach her open page
  // without a reload.
  await enterRoom(nurse, platform, 'nurse', platform.world.rooms.at(-1)!);
  await openFromMailbox(page, platform, RoutePaths.applessURLPathMessage);
  const outage = platform.faults.fail(ApiEndpoints.getChatMessages, 500);
  // Once connected, the chat would load without the user's help.
  platform.sockets.refuse(true);
  await passCheck(page, platform);
  await expect(page.getByText("We couldn't load this chat.")).toBeVisible();
  outage.end();
  // The outage is over but sockets are still refused, so the messages that appear now were loaded
  // by this button.
  await button(page, 'Try again').click();
  await expect(rowWith(page, 'How did you sleep')).toBeVisible();
  platform.sockets.refuse(false);
  await expect(page.locator('#socket-icon')).toBeVisible();
  await page.locator('#message-textarea').fill('Very well');
  await button(page, 'Send').click();
  await expect(rowWith(nurse, 'Very well')).toBeVisible();
  // The failed load and the retry may not add history entries: a single step back must still reach
  // the mailbox.
  await expectBackToMailbox(page, platform);
  await nurse.context().close();
});

test("Back leads from a link's chat to the patient's own page, and never into the app", async ({
  page,
  platform,
}) => {
  const link = linkTo(platform, RoutePaths.applessURLPathMessage);
  await page.goto(link);
  await passCheck(page, platform);
  // The way back depends on the check and on a setting. Code and birth date together give the
  // arrow, the birth date alone does not, and with enableApplessHome switched off even the full
  // check does not.
  const back = page.locator('#footer-back');
  await back.click();
  await expect(card(page, 'To do').getByRole('listitem')).toHaveCount(2);
  await expect(button(page, 'Menu')).toHaveCount(0);
  await expectAccessible(page);
  // Opening the chat from the home must offer the same arrow as opening it from the link, and lead
  // to the same place.
  await card(page, 'Messages').getByRole('button', { name: 'Ann Lee' }).click();
  await expect(rowWith(page, 'How did you sleep')).toBeVisible();
  await back.click();
  await expect(card(page, 'To do')).toBeVisible();

  // The birth date alone opens the chat, and nothing else.
  await page.reload();
  await dateField(page).pressSequentially(born);
  await button(page, 'Verify').click();
  await expect(rowWith(page, 'How did you sleep')).toBeVisible();
  await expect(back).toHaveCount(0);

  // Both sides have to forget: the platform its remembered devices, the browser its local storage.
  // Otherwise the link would not ask for a code and passCheck would wait in vain for the boxes.
  platform.world.rememberedUntil.clear();
  switchOff(platform.world, ConfigKeys.enableApplessHome);
  await page.evaluate(() => localStorage.clear());
  await page.goto(link);
  await passCheck(page, platform);
  await expect(rowWith(page, 'How did you sleep')).toBeVisible();
  await expect(back).toHaveCount(0);
});

test('a message that waits goes out when its link is opened again', async ({ page, platform }) => {
  const link = linkTo(platform, RoutePaths.applessURLPathMessage);
  await page.goto(link);
  await passCheck(page, platform);
  await page.locator('#message-textarea').fill('Very well');
  // Phones drop a page that is out of sight, and load it again.
  await page.reload();
  await dateField(page).pressSequentially(born);
  await button(page, 'Verify').click();
  await expect(page.locator('#message-textarea')).toHaveText('Very well');
  platform.goDown();
  await button(page, 'Send').click();
  // With the platform down the message stays in the chat as "Sending" instead of vanishing, which
  // is the state that the next visits start from.
  await expect(rowWith(page, 'Very well')).toContainText('Sending');

  await page.goto(link);
  // Opening the link during the outage may fail with an alert, but it must not discard the waiting
  // message.
  await expect(page.getByRole('alert').first()).toBeVisible();
  platform.comeBack();
  await page.goto(link);
  await dateField(page).pressSequentially(born);
  await button(page, 'Verify').click();
  // Nobody presses Send again: passing the check is what lets the waiting message go out.
  await expect(rowWith(page, 'Very well')).toContainText('Sent');
});

test('who loses a message with the session of a link hears of it', async ({ page, platform }) => {
  await page.goto(linkTo(platform, RoutePaths.applessURLPathMessage));
  await passCheck(page, platform);
  await page.locator('#message-textarea').fill('Very well');
  // A refusal before the session ends would have the page ask for it, and then not soon again.
  platform.goDown();
  await button(page, 'Send').click();
  await expect(rowWith(page, 'Very well')).toContainText('Sending');

  // The session ends while the platform is down, so the first call that gets through afterwards
  // meets an ended session with one message still waiting. That one message is the "1" in the
  // alert.
  platform.sessions.expire(platform.world.person(linkPatientId));
  platform.comeBack();
  await expect(page.getByRole('alert')).toContainText('Messages that could not be sent: 1.');
  await expectAccessible(page);
});

test('a visit opens by the code alone, and its chat never without one', async ({
  page,
  platform,
}) => {
  const visit = platform.world.visits.at(-1)!;
  await openFromMailbox(page, platform, RoutePaths.applessURLPathVisitView);
  const outage = platform.faults.fail(visit.key, 500);
  // An empty date is falsy, so passCheck types the code and leaves the birth date alone; a visit
  // does not ask for it.
  await passCheck(page, platform, '');
  const failure = page.getByText("We couldn't load this visit.");
  await expect(failure).toBeVisible();
  outage.end();
  // A successful status with an empty body must count as a failure too, not as a visit without
  // details.
  const emptyAnswer = platform.faults.fail(visit.key, 200, {});
  await button(page, 'Try again').click();
  // The failure text is still on the page from the first attempt, so checking it at once could
  // pass too early. The second request has to arrive first: one for the 500, one for the empty
  // answer.
  await expect.poll(() => platform.received(visit.key)).toHaveLength(2);
  await expect(failure).toBeVisible();
  emptyAnswer.end();
  await button(page, 'Try again').click();
  await page.locator('#patient-submit').click();
  await expect.poll(() => visit.patientStatus).toBe(PatientStatus.confirmed);
  await page.reload();
  await expect(page.getByText('Confirmed', { exact: true })).toBeVisible();
  // The reload has sent no further code; the next one is sent when the patient asks for the chat.
  expect(codesSent(platform)).toHaveLength(1);

  // Reading the visit does not entitle to its chat. The button first offers to send a code, and
  // after that second check the patient presses it again and is offered the chat itself.
  await page.locator('#btn-chat').click();
  await answerAlert(page, 'Send code');
  await passCheck(page, platform, '');
  expect(codesSent(platform)).toHaveLength(2);
  await page.locator('#btn-chat').click();
  await answerAlert(page, 'Chat');
  await expect(page.getByLabel('Write a message')).toBeVisible();
  await page.reload();
  // A reload inside the chat leads back to the visit, and from there one step back must still
  // reach the mailbox.
  await expect(page.getByText('Confirmed', { exact: true })).toBeVisible();
  await expectBackToMailbox(page, platform);
});

test('links that ask for nothing open all that their pages need', async ({ page, platform }) => {
  test.slow();
  const { world } = platform;
  // With these two settings a link asks for neither code nor birth date, so passCheck is absent
  // from this test. They have to be set before the first link is opened, and the empty list of
  // codes at the end confirms them.
  Object.assign(world.tenant.config, {
    [ConfigKeys.magiclinkVerificationExpiryTime]: '-1',
    [ConfigKeys.enablePatientIdentityValidation]: '0',
  });
  await page.goto(linkTo(platform, RoutePaths.applessURLPathForm));
  await fillWeeklyCheck(page);
  await expect(page.getByText('Your form has been submitted.').first()).toBeVisible();

  await page.goto(linkTo(platform, RoutePaths.applessURLPathDoc));
  await signDocument(page);
  await confirm(page);
  await expect(page.getByText('The document has been submitted.').first()).toBeVisible();

  await page.goto(linkTo(platform, RoutePaths.applessURLPathMessage));
  await expect(rowWith(page, 'How did you sleep')).toBeVisible();
  await page.locator('#message-textarea').fill('Very well');
  await button(page, 'Send').click();
  await expect.poll(() => world.rooms.at(-1)!.messages.at(-1)!.text).toBe('Very well');

  const [chair] = world.visitChairs;
  const [therapy] = world.therapies;
  // The visit receives just ids here, so the therapy's name that the page shows has to be looked
  // up by them, without any check having taken place.
  Object.assign(world.visits.at(-1)!, {
    locationId: chair.visitLocationId,
    chairId: chair.id,
    therapyTypeId: therapy.therapyTypeId,
    therapyId: therapy.id,
  });
  await page.goto(linkTo(platform, RoutePaths.applessURLPathVisitView));
  await expect(page.getByText(therapy.therapyName)).toBeVisible();
  await page.locator('#btn-chat').click();
  await answerAlert(page, 'Chat');
  await page.getByLabel('Write a message').fill('May I come later?');
  await button(page, 'Send').click();
  // The optional step lets the poll go on while the newest room has no message yet.
  await expect.poll(() => world.rooms.at(-1)!.messages.at(-1)?.text).toBe('May I come later?');
  expect(codesSent(platform)).toEqual([]);
});

test('the home lists all, live, and leads on to the next item', async ({ page, platform }) => {
  test.slow();
  const { world } = platform;
  // One failing call empties two cards, "To do" and "Completed", so both have to say that they
  // could not load.
  const outage = platform.faults.fail(ApiEndpoints.getMyFormWorklist, 500);
  await page.goto(linkTo(platform, RoutePaths.appLess));
  await passCheck(page, platform);
  await expect(card(page, 'To do')).toContainText("We couldn't load");
  await expect(card(page, 'Completed')).toContainText("We couldn't load");
  outage.end();
  await button(page, 'Refresh: To do').click();
  // An array demands exactly as many items in this order: the weekly form first, then the consent
  // document.
  await expect(card(page, 'To do').getByRole('listitem')).toHaveText([/Weekly/, /Consent/]);

  // A message posted before the patient's socket has joined would not arrive live, and the card
  // would stay as it was loaded.
  await platform.sockets.untilJoined(world.person(linkPatientId));
  postMessage(platform, world.rooms.at(-1)!, { fromId: 34, text: 'Are you there?' });
  await expect(card(page, 'Messages')).toContainText('Are you there?');
  // The wait is set up before the click and listens on the whole context, so it also catches a
  // file fetched by another tab.
  const saved = page
    .context()
    .waitForEvent('response', (reply) => reply.url().includes('filetoken'));
  await button(page, 'Download forms').click();
  expect((await saved).headers()['content-type']).toBe('application/pdf');
  await expect(page.locator('ion-toast:visible')).toHaveCount(0);
  await expectAccessible(page);

  await card(page, 'To do').getByRole('button', { name: 'Weekly' }).click();
  await fillWeeklyCheck(page);
  // Two items were listed and the form is done, which leaves one. "Next" opens it directly,
  // without a stop at the home.
  await expect(page.getByText('You have 1 more document(s)')).toBeVisible();
  await answerAlert(page, 'Next');
  await expect(pageImage(page)).toBeVisible();
  await signDocument(page);
  await confirm(page);
  await closeMessage(page, 'The document has been submitted.');
  // After the last item nothing is left to offer, so the message is closed and the patient is back
  // at the home.
  await expect(page).toHaveURL(/appless\/home/);

  await button(page, 'Refresh: Downloads').click();
  const download = page.waitForEvent('download');
  await button(page, 'Download document').click();
  expect((await download).suggestedFilename()).toBe('Consent to treatment.pdf');

  // A form sent 45 days ago lies before the dates that the card shows at first. The card must say
  // so instead of just looking empty, and "Show all" brings the form in.
  announceForm(platform, addForm(world, { recipientId: linkPatientId, sentAt: daysAgo(45) }));
  await expect(card(page, 'To do')).toContainText(/Nothing here from \d.* tap the dates/);
  await button(card(page, 'To do'), 'Show all').click();
  await expect(card(page, 'To do').getByRole('listitem')).toHaveText([/Weekly/]);
  const count = addForm(world, { recipientId: linkPatientId, formId: demoForms.supplyCount });
  announceForm(platform, count);
  await expect(card(page, 'To do').getByRole('listitem')).toHaveText([/Supply count/, /Weekly/]);
  await page.getByRole('button', { name: 'Period' }).click();
  await page.getByRole('radio', { name: 'Last month' }).click();
  await button(page, 'Apply').click();
  // "Last month" drops the form of 45 days ago and keeps the supply count, though both were listed
  // a moment before.
  await expect(card(page, 'To do').getByRole('listitem')).toHaveText([/Supply count/]);

  // The record is changed first and announced second, because the page reacts to the announcement.
  // The form has to move from one card to the other without a refresh.
  Object.assign(count, { state: 'completed', submittedAt: count.sentAt });
  announceForm(platform, count);
  await expect(card(page, 'Completed')).toContainText('Supply count');
  await expect(card(page, 'To do')).not.toContainText('Supply count');
});

test("a remembered home link opens its item, but never another person's home", async ({
  page,
  platform,
}) => {
  const { world } = platform;
  // The newest form that this patient has already submitted; its link must open and say that it is
  // completed.
  const done = world.forms.findLast(
    (form) => form.recipientId === linkPatientId && form.submittedAt,
  )!;
  await page.goto(linkTo(platform, RoutePaths.appLess));
  await passCheck(page, platform);
  await expect(card(page, 'To do')).toBeVisible();
  // Each row gives the flow, the item's id and what must appear. A fresh id from nextId() belongs
  // to no form, so that link ends at the home instead of an error.
  const items = [
    ['forms', done.id, page.getByText('This form has already been completed')],
    ['forms', world.nextId(), card(page, 'To do')],
    ['document', world.signatureRequests.at(-1)!.id, pageImage(page)],
    ['message', world.rooms.at(-1)!.id, rowWith(page, 'How did you sleep')],
  ] as const;
  for (const [flow, itemId, shown] of items) {
    await page.goto(homeLink(world, world.person(linkPatientId), { flow, itemId }));
    await expect(shown).toBeVisible();
  }
  // The first link and the four that follow have needed one code between them, because the device
  // is remembered.
  expect(codesSent(platform)).toHaveLength(1);

  // The token is valid but belongs to the patient with an account, not to the person of the link.
  // The tab's own session is dropped first, so the stored token is what the page finds, and it
  // must ask for a code all the same.
  const { token } = platform.sessions.open(platform.account('patient'));
  await forgetTabSession(page);
  await page.evaluate((other) => localStorage.setItem('appLessHomeToken', other), token);
  await page.goto(linkTo(platform, RoutePaths.appLess));
  await expect(page.locator('app-otp-input')).toBeVisible();
});
