/*
 * Follows one visit through its own page, where staff and patients accept, decline, complete and
 * discuss it. A test enters from the calendar, by the page's address or by a mailed link, acts on
 * the page, and then compares the screen with the record that `addVisit` returned. That record is
 * the platform's own, so changing it in place plays the part of somebody else's edit. Series need
 * the most care, as an answer may hold for the whole series, for one day or for the days still to
 * come.
 */
import type { Page, Request } from '@playwright/test';
import { linkPatientId } from '../../local-platform/areas/links/demo-links';
import { itemLink } from '../../local-platform/areas/links/mail-link';
import { clientsIn, postMessage } from '../../local-platform/areas/messaging/announcements';
import { addRoom } from '../../local-platform/areas/messaging/builders';
import { unreadTotal } from '../../local-platform/areas/messaging/inbox-list';
import { fromToday, occurrences } from '../../local-platform/areas/visits/series';
import { type Visit, addVisit, detach } from '../../local-platform/areas/visits/visits';
import type { RunningPlatform } from '../../local-platform/start';
import { pdfFile } from '../../local-platform/world/pdf';
import type { Person } from '../../local-platform/world/people';
import { switchOff, switchOn } from '../../local-platform/world/settings';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { PatientStatus, StaffStatus } from '../../src/app/core/constants/visit-schedule-constants';
import { passCheck } from '../appless/link-steps';
import { anotherPage } from '../chat-room/room-page';
import { expectAccessible } from '../support/accessibility';
import { answerAlert, closeMessage } from '../support/alerts';
import { button, goOnWithout, leavePage } from '../support/controls';
import { pickValue } from '../support/date-picker';
import { expect, test } from '../support/test';
import { expectToast } from '../support/toasts';
import { calendarPath, entries, openCalendar, viewVisit } from './calendar-page';

/**
 * Spread into `openCalendar`'s options, this opens the visit's page directly, without passing the
 * calendar.
 */
const viewOf = ({ key }: { key: string }) => ({ path: `${calendarPath}/view/${key}` });

/**
 * Follows the link made for this person and this visit, then gets past the check that stands
 * before the page.
 */
async function openLink(page: Page, platform: RunningPlatform, person: Person, { key }: Visit) {
  await page.goto(itemLink(platform.world, person, { flow: 'visit-view', itemId: key }));
  await passCheck(page, platform, '');
}

test.beforeEach(({ platform }) => {
  platform.world.visits = [];
});

test('a nurse accepts a series, a caregiver declines one day, the scheduler sees it', async ({
  page,
  browser,
  platform,
}) => {
  const { world } = platform;
  // The series falls on 8, 15 and 22 March. Each visit starts at 23:30 in Chicago, so it ends on
  // the next day, and the old reason is there to show whether a later answer overwrites it.
  const series = addVisit(world, {
    ...{ title: 'Dressing', patientId: 62, staffIds: [38, 34], patientReason: 'An old reason' },
    timeZone: 'America/Chicago',
    start: '2027-03-08T23:30',
    repeat: { type: 'weekly', interval: 1, until: '2027-03-22' },
  });
  await openCalendar(page, platform, 'nurse');
  await viewVisit(page, 'Dressing');
  await expectAccessible(page);
  await page.locator('#patient-submit').click();
  await answerAlert(page, 'All');
  await expect(page).toHaveURL(calendarPath);
  expect(series.staffStatus).toBe(StaffStatus.confirmed);

  const caregiver = await anotherPage(browser, platform);
  await openCalendar(caregiver, platform, 'caregiver');
  // Index 1 is the second visit, on the 15th. Its page keeps to Chicago time, so an hour from
  // 23:30 ends on the 16th.
  await viewVisit(caregiver, 'Dressing', 1);
  await expect(caregiver.locator('#view-start-date')).toHaveText('03/15/2027 11:30 PM');
  await expect(caregiver.locator('#view-end-date')).toHaveText('03/16/2027 12:30 AM');
  await caregiver.locator('#btn-decline').click();
  await expect(caregiver.getByRole('heading', { name: 'Decline this visit' })).toBeVisible();
  // A reason of blanks alone must not count as one, so the button stays disabled.
  await caregiver.getByLabel('Reason').fill(' ');
  await expect(caregiver.locator('#btn-save')).toBeDisabled();
  await caregiver.getByLabel('Reason').fill('At the dentist');
  // Going back closes only the form. The reason typed so far is kept and is there again when the
  // form is opened anew.
  await caregiver.goBack();
  await expect(caregiver.getByLabel('Reason')).toHaveCount(0);
  await caregiver.locator('#btn-decline').click();
  await expect(caregiver.getByLabel('Reason')).toHaveValue('At the dentist');
  await expectAccessible(caregiver);
  // The server answers with status 200 but refuses. The form has to stay open with its reason, so
  // that the same text can be sent again once the fault ends.
  const refusal = platform.faults.fail('PUT visits/{visitKey}', 200, { success: false });
  await caregiver.locator('#btn-save').click();
  await answerAlert(caregiver, 'Only this visit');
  await caregiver.getByText("We couldn't decline the visit").click();
  await expect(caregiver.locator('#decline-reason-patient')).toHaveValue('At the dentist');
  refusal.end();
  await caregiver.locator('#btn-save').click();
  await leavePage(caregiver, () => answerAlert(caregiver, 'Only this visit'));
  await expect(caregiver).toHaveURL(calendarPath);
  // The day has a record of its own now, which the page that comes back shows.
  await caregiver.goBack();
  await expect(caregiver.locator('#patient-confirmation')).toHaveText('Declined');
  await expect(caregiver.locator('#view-start-date')).toHaveText('03/15/2027 11:30 PM');
  await expect(caregiver.locator('#patient-submit')).toHaveCount(0);
  // Declining one day splits it off as a second record with its own status and reason. The series
  // keeps its status and the old reason.
  expect(world.visits.map((one) => [one.start, one.patientStatus, one.patientReason])).toEqual([
    ['2027-03-08T23:30', PatientStatus.notConfirmed, 'An old reason'],
    ['2027-03-15T23:30', PatientStatus.declined, 'At the dentist'],
  ]);
  await caregiver.close();

  const scheduler = await anotherPage(browser, platform);
  await openCalendar(scheduler, platform, 'scheduler');
  await scheduler.locator('#all-visits-button').click();
  // Two records still make three entries: the 8th and 22nd from the series and the 15th from its
  // own record, which comes second.
  await expect(entries(scheduler)).toHaveCount(3);
  await entries(scheduler).nth(1).click();
  await expect(scheduler.locator('app-view-modify-event')).toContainText('Declined');
  await scheduler.close();
});

test('a visit that has moved is accepted for the time that was read, or not at all', async ({
  page,
  platform,
}) => {
  const moved = { start: '2027-03-18T15:00', end: '2027-03-18T16:00' };
  const visit = addVisit(platform.world, { title: 'Dose', start: '2027-03-17T09:00' });
  const series = addVisit(platform.world, {
    ...{ title: 'Dressing', start: '2027-03-11T10:00' },
    repeat: { type: 'daily', interval: 1, until: '2027-03-12' },
  });
  await openCalendar(page, platform, 'nurse');
  await viewVisit(page, 'Dose');
  // The record moves without an announcement, so the page still shows the 17th when the nurse
  // accepts.
  Object.assign(visit, moved);
  await page.locator('#patient-submit').click();
  const question = page.getByRole('alertdialog');
  // The dots match whatever separates the parts of the date, and `\s` also matches the special
  // spaces that date formatting may put before PM.
  await expect(question).toContainText(/now begins on 03.18.2027\s+03:00\sPM/);
  await expectAccessible(page);
  await answerAlert(page, 'Cancel');
  expect(visit.staffStatus).toBe(StaffStatus.notConfirmed);
  await expect(page.locator('#view-start-date')).toContainText('03/18/2027');
  // Cancelling has left the new date on the page. This click accepts the time that was read, so no
  // question comes up again.
  await page.locator('#patient-submit').click();
  await expect(page).toHaveURL(calendarPath);
  expect(visit).toMatchObject({ ...moved, staffStatus: StaffStatus.confirmed });

  await viewVisit(page, 'Dressing', 1);
  const day = { start: '2027-03-12T10:00', end: '2027-03-12T11:00' };
  // The day leaves the series and moves to the 18th while its page is open. The answer for the
  // 12th then has no visit to go to, and it must not be given to the moved one.
  const detached = Object.assign(detach(platform.world, series, day), moved);
  await page.locator('#patient-submit').click();
  await answerAlert(page, 'Only this visit');
  await closeMessage(page, 'Please open it from the calendar again.');
  await expect(page).toHaveURL(calendarPath);
  expect(detached.staffStatus).toBe(StaffStatus.notConfirmed);
});

test('nurse and patient chat from the visit, and the patient confirms it', async ({
  page,
  browser,
  platform,
}) => {
  const { world } = platform;
  switchOn(world, ConfigKeys.showChatHistoryToNewParticipant);
  const earlier = Array.from({ length: 25 }, (_, place) => ({ fromId: 34, text: `No. ${place}` }));
  const room = addRoom(world, {}, earlier);
  const visit = addVisit(world, { chatRoomId: room.id });
  const patient = await anotherPage(browser, platform);
  // Collects the code that the nurse's page loads, for the check further down. `String` as the
  // second handler takes up the rejection when a body can't be read, which would otherwise surface
  // as an unhandled error.
  const scripts: string[] = [];
  page.on('response', (answer) => {
    if (answer.url().endsWith('.js')) void answer.text().then((code) => scripts.push(code), String);
  });
  // By the browser: the join may call off the first one before it has reached the server.
  const looks = new Set<Request>();
  page.on('request', (call) => {
    if (call.url().includes('socket-message.php')) looks.add(call);
  });
  page.on('requestfinished', (call) => looks.delete(call));
  page.on('requestfailed', (call) => looks.delete(call));
  await openCalendar(page, platform, 'nurse', viewOf(visit));
  await openCalendar(patient, platform, 'patient', viewOf(visit));
  const rows = (of: Page) => of.locator('app-chat-modal .message');
  for (const one of [page, patient]) {
    await one.locator('#btn-chat').click();
    await answerAlert(one, 'Chat');
    // The room has 25 messages and opens with the latest 20, which leaves five for the button that
    // loads earlier ones.
    await expect(rows(one)).toHaveCount(20);
  }
  const write = async (from: Page, text: string) => {
    await from.locator('app-chat-modal textarea').fill(text);
    await from.getByRole('button', { name: 'Send', exact: true }).click();
  };
  await write(page, 'See you at nine');
  await expect(rows(patient).last()).toContainText('See you at nine');
  await write(patient, 'Thank you');
  await expect(rows(page).last()).toContainText(/Maria Santos:\s*Thank you/);
  const box = page.locator('app-chat-modal textarea');
  const loadEarlier = page.getByRole('button', { name: /earlier/i });
  await box.fill('Half a sentence');
  // The look at the room that follows the join would fail, too.
  await expect.poll(() => looks.size).toBe(0);
  // The fault is set once no other room request is open, so it meets the click on the button and
  // nothing else.
  const failure = platform.faults.fail('socket-message.php', 500);
  await loadEarlier.click();
  await expectToast(page, 'answer this call with 500');
  failure.end();
  await loadEarlier.press('Enter');
  // The 25 earlier messages and the two just written make 27. The unsent text has to outlast both
  // the failure and the load.
  await expect(rows(page)).toHaveCount(27);
  await expect(box).toHaveValue('Half a sentence');
  await expectAccessible(page);

  // What was written during a lost connection comes, and the earlier messages stay.
  platform.sockets.drop();
  // The message is written while the connection is down, so it must be fetched after the page
  // joins again. It makes 28 rows; a list reduced to its latest page would have fewer.
  postMessage(platform, room, { fromId: platform.account('patient').id, text: 'At the door' });
  await expect(rows(page).last()).toContainText('At the door');
  await expect(rows(page)).toHaveCount(28);
  // A visit opened by its address should not load the calendar library. Its option name is
  // searched for because property names usually stay readable in bundled code.
  expect(
    scripts.filter((code) => code.includes('eventMaxStack')),
    'the calendar',
  ).toEqual([]);

  await patient.locator('app-chat-modal #close').click();
  await patient.locator('#patient-submit').click();
  await expect(patient).toHaveURL(calendarPath);
  expect(visit.patientStatus).toBe(PatientStatus.confirmed);
  await patient.close();

  switchOff(world, ConfigKeys.enableMsgCenter);
  await page.reload();
  // The date shows that the page has loaded. Without this wait the missing chat button could
  // merely be one that has not been drawn yet.
  await expect(page.locator('#view-start-date')).toBeVisible();
  await expect(page.locator('#btn-chat')).toHaveCount(0);
});

test('what is read in a visit chat is not unread in the inbox, and half a letter waits there', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  const [nurse, patient] = [platform.account('nurse'), platform.account('patient')];
  addRoom(world, {}, [{ fromId: patient.id, text: 'Still unread' }]);
  const room = addRoom(world, {}, [{ fromId: nurse.id, text: 'Any questions?' }]);
  addVisit(world, { title: 'Dose', start: '2027-03-11T09:00', chatRoomId: room.id });
  // Taken before the chat begins, with one message from the patient waiting in another room. The
  // badge must show the same number at the end, as what is read in the visit's chat adds nothing.
  const unread = unreadTotal(world, nurse);
  await openCalendar(page, platform, 'nurse', { path: '/home' });
  await expect(page.locator('app-home #message-center')).toContainText(`${unread} unread`);
  await page.locator('app-home #schedule-center').click();
  await viewVisit(page, 'Dose');
  await page.locator('#btn-chat').click();
  await answerAlert(page, 'Chat');
  const chat = page.locator('app-chat-modal');
  await expect(chat).toContainText('Any questions?');
  // The message has to find the nurse in the room. Posted before she has joined, it could not
  // arrive as a push.
  await expect.poll(() => clientsIn(platform, room)).toHaveLength(1);
  // The message comes by itself, and not with the look at the room that follows each join.
  const look = platform.faults.hold('socket-message.php');
  postMessage(platform, room, { fromId: patient.id, text: 'On your way?' });
  await expect(chat).toContainText('On your way?');
  look.end();
  await chat.getByRole('textbox').fill('Half a sentence');
  await chat.locator('#close').click();
  await expect(page.locator('app-view #header-menu-button .badge')).toHaveText(String(unread));

  await page.locator('#btn-chat').click();
  await answerAlert(page, 'Chat');
  // Closing the chat keeps the unsent text as a draft. Sending it empties the box, and only then
  // does it become a message in the room.
  await expect(chat.getByRole('textbox')).toHaveValue('Half a sentence');
  await chat.getByRole('button', { name: 'Send', exact: true }).click();
  await expect(chat.getByRole('textbox')).toHaveValue('');
  await expect.poll(() => room.messages.at(-1)?.text).toBe('Half a sentence');
});

test('in a virtual session the assigned nurse completes the visit', async ({ page, platform }) => {
  const visit = addVisit(platform.world, {
    timeZone: 'America/Chicago',
    start: '2026-03-10T08:00',
    staffStatus: StaffStatus.confirmed,
    patientStatus: PatientStatus.confirmed,
  });
  await openLink(page, platform, platform.account('nurse'), visit);

  const pick = (field: string, value: string) => pickValue(page.locator(field), value);
  await page.locator('#staff-confirmation').selectOption(String(StaffStatus.completed));
  await pick('#view-actual-date', '2026-03-10T00:00:00');
  await pick('#view-actual-start-time', '08:10');
  // The start of the visit is not enough to complete it: the button stays disabled until the end
  // is given too.
  await expect(page.locator('#btn-save')).toBeDisabled();
  await pick('#view-actual-end-time', '09:05');
  const details = page.locator('#additional-details');
  await details.fill('Went well');
  // Somebody else changes fields that the nurse has not touched. Her save must leave them alone,
  // which the last check shows by finding the new title and address.
  Object.assign(visit, { title: 'Dose', address: 'At the daughter’s' });
  await page.goBack();
  await answerAlert(page, 'Keep editing');
  await page.locator('#btn-cancel').click();
  await answerAlert(page, 'Keep editing');
  await expect(details).toHaveValue('Went well');
  await expectAccessible(page);
  // This time the other change falls on the very field she has edited, so saving has to ask first.
  // The first round cancels and the question returns; the second saves her text over the other.
  visit.additionalDetails = 'Allergic to latex';
  for (const answer of ['Cancel', 'Save']) {
    await page.locator('#btn-save').click();
    const question = page.getByRole('alertdialog');
    await expect(question).toContainText('Additional details: Allergic to latex');
    await answerAlert(page, answer);
  }

  await expect(page.locator('#time-out')).toHaveText('09:05 AM');
  await expect(page.locator('#btn-save')).toHaveCount(0);
  expect(visit).toMatchObject({
    ...{ start: '2026-03-10T08:00', timeZone: 'America/Chicago', staffIds: [34] },
    ...{ staffStatus: StaffStatus.completed, patientStatus: PatientStatus.completed },
    ...{ timeIn: { at: '2026-03-10T08:10' }, additionalDetails: 'Went well' },
    ...{ title: 'Dose', address: 'At the daughter’s' },
  });
});

test('a visit without a date shows none in its form, and gets one there', async ({
  page,
  platform,
}) => {
  const visit = addVisit(platform.world, {
    ...{ start: '', end: '' },
    staffStatus: StaffStatus.confirmed,
    patientStatus: PatientStatus.confirmed,
  });
  await openLink(page, platform, platform.account('nurse'), visit);
  await expect(page.locator('#view-start-date')).toHaveText('Choose a date');
  await expect(page.locator('app-nurse-visit-form')).not.toContainText('Invalid date');
  await pickValue(page.locator('#view-start-date'), '2099-03-10');
  await pickValue(page.locator('#view-start-time'), '08:30');
  // The local platform keeps no visit without a date.
  const save = 'PUT visits/{visitKey}';
  // The set answer stands in for the platform's own handling, so the record can't show what was
  // saved. The body that was received is read instead.
  platform.faults.fail(save, 200, { success: true });
  await page.locator('#btn-save').click();
  await closeMessage(page, 'The visit is saved.');
  // Only a start was chosen. The end follows an hour later, at 09:30.
  const times = { startAt: '2099-03-10T08:30Z', endAt: '2099-03-10T09:30Z' };
  expect(platform.received(save).at(-1)?.body).toMatchObject(times);
});

test('what a nurse types after she has given up a save stays, and is saved by the next', async ({
  page,
  platform,
}) => {
  const visit = addVisit(platform.world, {
    start: '2099-03-10T08:00',
    staffStatus: StaffStatus.confirmed,
    patientStatus: PatientStatus.confirmed,
  });
  await openLink(page, platform, platform.account('nurse'), visit);
  const details = page.locator('#additional-details');
  const save = page.locator('#btn-save');
  await details.fill('Went well');
  const slow = platform.faults.hold('PUT visits/{visitKey}');
  await save.click();
  await expect(page.locator('app-loader .veil')).toBeVisible();
  // She goes on while the first save is still held, so the new text is typed with the outcome of
  // the old one unknown.
  await goOnWithout(page, slow);
  await details.fill('Went well. Next time at noon.');
  await closeMessage(page, 'may have worked already');
  slow.end();
  // The late save is awaited, so that the record holds her first text before the second save goes
  // out. That difference comes from herself, and the test expects the next save to pass without
  // the question about another's change.
  await expect.poll(() => visit.additionalDetails).toBe('Went well');
  await save.click();
  await closeMessage(page, 'The visit is saved.');
  expect(visit.additionalDetails).toBe('Went well. Next time at noon.');
});

/** Weekly from twelve days ago to in 37 days. */
function addWeekly({ world }: RunningPlatform, fields: Partial<Visit>) {
  // The days are counted from today in the clinic's zone, as these visits must lie around the
  // present moment whenever the tests run.
  const { timeZone } = world.tenant;
  const until = fromToday(timeZone, 37).slice(0, 10);
  const start = fromToday(timeZone, -12, '14:00');
  const visit = addVisit(world, {
    ...{ title: 'Dressing', start, repeat: { type: 'weekly', interval: 1, until } },
    ...fields,
  });
  // Steps of seven from -12 to 37 give eight days, two of them past and six to come. The last
  // equals `until` and belongs to the series.
  const days = [-12, -5, 2, 9, 16, 23, 30, 37].map((day) => fromToday(timeZone, day, '14:00'));
  // Turns a day such as 2027-03-10T14:00 into 03/10/2027, the form in which the page writes dates.
  const shown = days.map((day) => day.replace(/(....)-(..)-(..).*/, '$2/$3/$1'));
  return { visit, days, shown };
}

/** The status that each day of the calendar shows. */
const answers = ({ world }: RunningPlatform, status: 'patientStatus' | 'staffStatus') =>
  world.visits
    .flatMap((visit) => occurrences(visit).map(({ start }) => [start, visit[status]] as const))
    .sort(([one], [other]) => one.localeCompare(other))
    .map(([, answer]) => answer);

test('a link to a series names its next days, and an answer holds for those alone', async ({
  page,
  platform,
}) => {
  const { visit, shown } = addWeekly(platform, { patientId: linkPatientId });
  await openLink(page, platform, platform.world.person(linkPatientId), visit);
  // The two past days are skipped. The next three, 2, 9 and 16 days from now, are named, and those
  // after 23, 30 and 37 days are the "3 more".
  const listed = `${shown.slice(2, 5).join(', ')} and 3 more`;
  await expect(page.getByText(`This is the next of 6 visits: ${listed}.`)).toBeVisible();
  await expect(page.getByText('A single visit may have been moved or canceled')).toBeVisible();
  await expect(page.locator('#view-start-date')).toContainText(shown[2]);
  await expectAccessible(page);

  await page.locator('#patient-submit').click();
  const question = page.getByRole('alertdialog');
  await expect(question).toContainText('Confirm all visits of this series?');
  await expect(question).toContainText(listed);
  await expect(button(question, 'Confirm all')).toBeVisible();
  await answerAlert(page, 'Cancel');
  // Cancelling the question must leave the series unanswered, so that the decline below starts
  // from an open status.
  expect(visit.patientStatus).toBe(PatientStatus.notConfirmed);

  await page.locator('#btn-decline').click();
  const dialog = page.locator('app-decline-dialog');
  await expect(dialog).toContainText(`Decline all visits of this series?`);
  await expect(dialog).toContainText(listed);
  await expectAccessible(page);
  await page.getByLabel('Reason').fill('On holiday');
  await button(dialog, 'Decline all').click();
  await expect(page.locator('#patient-confirmation')).toHaveText('Declined');
  const { notConfirmed: open, declined } = PatientStatus;
  // The calendar's days come in order of their start: the two past ones stay open and the six to
  // come are declined. A status written to the whole series would change all eight.
  expect(answers(platform, 'patientStatus')).toEqual([open, open, ...Array(6).fill(declined)]);
});

test('a nurse who comes by a link to a series completes its visits from the calendar', async ({
  page,
  platform,
}) => {
  const { visit } = addWeekly(platform, {
    staffStatus: StaffStatus.confirmed,
    patientStatus: PatientStatus.confirmed,
  });
  await openLink(page, platform, platform.account('nurse'), visit);
  const status = page.locator('#staff-confirmation');
  // Completing needs the times of one particular visit, so the page of a whole series offers the
  // choice but keeps it disabled.
  await expect(status.getByRole('option', { name: 'Completed' })).toBeDisabled();
  await expect(page.getByText('To complete one of its visits')).toBeVisible();
  await expect(page.locator('#view-start-date')).toBeDisabled();
  await expectAccessible(page);

  await page.locator('#additional-details').fill('Ring twice');
  // The refusal carries a message of its own, and the nurse has to see that text and not a general
  // one.
  platform.faults.fail('PUT visits/{visitKey}', 200, {
    ...{ success: false, data: { error: { message: 'The title is too long.' } } },
  });
  await page.locator('#btn-save').click();
  await expect(page.getByRole('alertdialog')).toContainText('all visits of this series');
  await answerAlert(page, 'Save');
  await closeMessage(page, 'The title is too long.');
});

test('a patient without an account opens a file and confirms the visit from a link', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  const file = world.files.put({ ...pdfFile('Infusion order'), ownerId: 35 });
  // The visit refers to the file by the name it was stored under, while the page lists it by its
  // title.
  const visit = addVisit(world, { patientId: linkPatientId, files: [file.name] });
  await openLink(page, platform, world.person(linkPatientId), visit);

  await page.locator('#patient-submit').click();
  await expect(page.locator('#patient-confirmation')).toHaveText('Confirmed');
  await expect(page.locator('#patient-submit')).toHaveCount(0);

  await page.getByRole('link', { name: 'Infusion order.pdf', exact: true }).click();
  // A canvas appears once the viewer draws the document, so this checks more than that the viewer
  // has opened.
  await expect(page.locator('app-advanced-viewer canvas').first()).toBeVisible();
});
