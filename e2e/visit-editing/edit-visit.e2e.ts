/*
 * Drives the visit form in a browser against a platform that runs beside the tests, and checks
 * both what the page says and what has been stored. The tests and the platform share
 * `platform.world`: a test puts visits there, changes them behind an open form to play a
 * colleague, and reads them back at the end. `platform.faults` loses, holds or refuses answers.
 * Such a change or fault has to come before the click whose request it should meet, so the order
 * of steps matters. The clock is set as well, because what may still be changed depends on which
 * visits have begun.
 */
import { addAvailability } from '../../local-platform/areas/availability/blocks';
import { occurrences } from '../../local-platform/areas/visits/series';
import { addVisit } from '../../local-platform/areas/visits/visits';
import type { RunningPlatform } from '../../local-platform/start';
import { anotherPage } from '../chat-room/room-page';
import { expectAccessible } from '../support/accessibility';
import { answerAlert, closeMessage } from '../support/alerts';
import { button } from '../support/controls';
import { closeDatePicker, openDatePicker } from '../support/date-picker';
import { setDeviceTime } from '../support/device-time';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import { edit, entries, field, openCalendar, pickDays, pickStaff } from './visit-page';

/**
 * The answers to the question that opening a visit of a series raises, given to `edit` as its last
 * argument. A visit that doesn't repeat is opened without one.
 */
const [one, all] = ['Edit this visit', 'Edit the series'];

/** Wednesdays in Chicago, seen from New York on a device in Denver. Today's has begun. */
const addWednesdays = ({ world }: RunningPlatform) =>
  addVisit(world, {
    title: 'Infusion',
    start: '2027-03-03T11:00',
    end: '2027-03-03T12:30',
    timeZone: 'America/Chicago',
    repeat: { type: 'weekly', interval: 1, until: '2027-03-31' },
    address: 'At the daughter’s',
    staffStatus: 2,
    therapyTypeId: 651,
    therapyId: 662,
  });

/**
 * Spreads each stored visit into its occurrences, so a series that was cut in two reads like one
 * that wasn't. The start 2027-03-03T11:00 loses its first eight characters and becomes '03T11:00
 * 34', with the staff ids behind it. The month is gone, so the sorted lines follow time only
 * within one month.
 */
const planned = ({ world }: RunningPlatform) =>
  world.visits
    .flatMap((visit) =>
      occurrences(visit).map(({ start }) => `${start.slice(8)} ${visit.staffIds}`),
    )
    .sort();

test.beforeEach(async ({ page, platform }) => {
  platform.world.visits = [];
  // 10:10 in Denver is 11:10 in Chicago and 12:10 PM in New York, so the Wednesday visit of 11:00
  // to 12:30 has been running for ten minutes.
  await setDeviceTime(page, { timeZone: 'America/Denver', now: '2027-03-10T10:10:00-07:00' });
});

test('one occurrence moves to a nurse who is free, another is deleted', async ({
  page,
  platform,
}) => {
  addWednesdays(platform);
  // Emptied so that the one block below decides who is free. It covers 08:00 to 18:00 on the 18th,
  // which holds the visit of 11:00 to 12:30, also when that is read an hour later in New York.
  platform.world.availability = [];
  addAvailability(platform.world, {
    staffId: 38,
    start: '2027-03-18T08:00',
    end: '2027-03-18T18:00',
  });
  await openCalendar(page, platform, 'scheduler');
  await edit(page, 'Infusion', 2, one);
  await pickDays(page, 'Start date', 18);
  await pickStaff(page, 'Ann Lee');
  await button(page, 'See who is available').click();
  await button(page, /Priya Nair/).click();
  // The series was stored with staff status 2. Another nurse starts again at 1.
  await expect(page.getByLabel('Staff status')).toHaveValue('1');
  await button(page, 'Update').click();
  await closeMessage(page, 'The visit is updated.');

  // `nth` counts the entries that are still on the calendar, so the same number can mean another
  // day: index 3 is the 24th at first, and the 31st once that is gone.
  const remove = async (nth: number) => {
    await edit(page, 'Infusion', nth, one);
    await button(page, 'Delete').click();
    await answerAlert(page, 'Delete');
  };
  // Deleting one occurrence is sent as a PUT. It gets through and only its answer is lost, so the
  // user must read that it worked.
  platform.faults.loseReply('PUT visits/{visitKey}');
  await remove(3);
  await closeMessage(page, 'The visit is deleted.');
  await expect(entries(page, 'Infusion')).toHaveCount(4);

  // The user goes back while this request is held. The calendar shows four entries until it is let
  // go, and then has to drop the fourth without being opened again.
  const slow = platform.faults.hold('PUT visits/{visitKey}');
  await remove(3);
  await page.goBack();
  await expect(entries(page, 'Infusion')).toHaveCount(4);
  slow.end();
  await expect(entries(page, 'Infusion')).toHaveCount(3);
  expect(planned(platform)).toEqual(['03T11:00 34', '10T11:00 34', '18T11:00 38']);
});

test('a running series is handed over, though half of that fails at first, then ended', async ({
  page,
  platform,
}) => {
  const old = addWednesdays(platform);
  await openCalendar(page, platform, 'scheduler');
  await edit(page, 'Infusion', 0, all);
  await expect(field(page, 'Start time')).toBeDisabled();
  await pickStaff(page, 'Ann Lee', 'Priya Nair');
  // Today's visit has begun and stays with its nurse. The next Wednesday is the 17th, so the old
  // series is to end the day before, on the 16th.
  await expect(field(page, 'Series ends')).toHaveText('03/16/2027');
  await expect(field(page, 'New series starts')).toHaveText('03/17/2027');
  await expectAccessible(page);

  // A hand-over takes two writes: a new series is created, and the old one is ended by a PUT. Only
  // the PUT is refused here, which leaves the new half stored while the old one runs on.
  const outage = platform.faults.fail('PUT visits/{visitKey}', 500);
  await button(page, 'Update').click();
  await closeMessage(page, "the old one hasn't ended yet");
  outage.end();
  // It has, and only the answer was lost.
  old.repeat!.until = '2027-03-16';
  // The form must remember that the new half exists. If it were created again, the 17th, 24th and
  // 31st would be listed twice.
  await button(page, 'Update').click();
  await closeMessage(page, 'The visit is updated.');
  const past = ['03T11:00 34', '10T11:00 34'];
  expect(planned(platform)).toEqual([...past, '17T11:00 38', '24T11:00 38', '31T11:00 38']);
  expect(old.staffStatus).toBe(2);

  await edit(page, 'Infusion', 2, all);
  // Typed to show that Delete doesn't save the form. The 17th outlives the deletion, and with this
  // title it would be missing from the three 'Infusion' entries counted below.
  await page.getByLabel('Visit title').fill('Never saved');
  await button(page, 'Delete').click();
  await page.getByLabel('Delete all visits from a date on').check();
  await expect(button(page, 'Continue')).toBeDisabled();
  await expectAccessible(page);
  await pickDays(page, 'First day to delete', 24);
  await button(page, 'Continue').click();
  await closeMessage(page, 'The visit is deleted.');
  await expect(entries(page, 'Infusion')).toHaveCount(3);

  // The old series has only its visits of the 3rd and the 10th, and both have begun. Deleting it
  // therefore takes no visit away and only draws its end in from the 16th to the 10th, which is
  // today.
  await edit(page, 'Infusion', 0, all);
  await button(page, 'Delete').click();
  await button(page, 'Continue').click();
  await closeMessage(page, 'The visit is deleted.');
  expect(planned(platform)).toEqual([...past, '17T11:00 38']);
  expect(old.repeat?.until).toBe('2027-03-10');
});

test('a running series moves to the picked day if that is meant, and may change again', async ({
  page,
  platform,
}) => {
  addWednesdays(platform);
  await openCalendar(page, platform, 'scheduler');
  await edit(page, 'Infusion', 0, all);
  const dates = page.getByLabel('Change the dates or times of the visits to come');
  await dates.check();
  const start = field(page, 'New series starts');
  // The 22nd is a Monday, on which a Wednesday series has no visit. The page asks what is meant,
  // and Cancel brings back both the 17th and the focus.
  await pickDays(page, 'New series starts', 22);
  await expect(page.getByRole('alertdialog')).toContainText('no visit on Monday, 03/22/2027');
  await expectAccessible(page);
  await answerAlert(page, 'Cancel');
  await expect(start).toBeFocused();
  await expect(start).toHaveText('03/17/2027');

  await pickDays(page, 'New series starts', 22);
  await answerAlert(page, 'Keep Wednesdays, from 03/24');
  await expect(start).toHaveText('03/24/2027');
  // The field shows the 24th, but the picked 22nd is still remembered. With Mondays ticked it is
  // the first day that fits, and without them the start goes back to the 24th.
  await page.getByLabel('Monday').check();
  await expect(start).toHaveText('03/22/2027');
  await page.getByLabel('Monday').uncheck();
  await expect(start).toHaveText('03/24/2027');

  const moveThere = async () => {
    await pickDays(page, 'New series starts', 22);
    await answerAlert(page, 'Mondays, from 03/22');
  };
  await moveThere();
  // Unticking the box drops the whole move, so the weekday is Wednesday again although Mondays had
  // been agreed to.
  await dates.uncheck();
  await expect(start).toHaveCount(0);
  await expect(page.getByLabel('Wednesday')).toBeChecked();

  await dates.check();
  await moveThere();
  await button(page, 'Update').click();
  await closeMessage(page, 'The visit is updated.');
  // The 17th comes before the move and stays in the old series. The new one has the Mondays up to
  // the 31st.
  const past = ['03T11:00 34', '10T11:00 34', '17T11:00 34'];
  expect(planned(platform)).toEqual([...past, '22T11:00 34', '29T11:00 34']);
});

test('a series keeps its days if a colleague was faster than a move, or that is called off halfway', async ({
  page,
  platform,
}) => {
  // Every second Wednesday up to April 13 gives March 3, 17 and 31, since April 14 is a day too
  // late. `as const` keeps the type from widening to `string`.
  const repeat = { type: 'weekly' as const, interval: 2, until: '2027-04-13' };
  const series = Object.assign(addWednesdays(platform), { repeat });
  await openCalendar(page, platform, 'scheduler');
  await edit(page, 'Infusion', 1, all);
  const dates = page.getByLabel('Change the dates or times of the visits to come');
  const moveTo = async (day: number) => {
    await pickDays(page, 'New series starts', day);
    await answerAlert(page, /^Thursdays/);
    await button(page, 'Update').click();
  };
  await dates.check();
  await moveTo(18);
  // A start on the 18th leaves the visit of the 17th before it, and Update asks about that one.
  // While the question is open, the colleague ends the series on the 16th, so the answer no longer
  // fits what is stored.
  await expect(page.getByRole('alertdialog')).toContainText('03/17');
  series.repeat = { ...repeat, until: '2027-03-16' };
  await answerAlert(page, 'Update');
  await closeMessage(page, 'Please open it from the calendar again.');
  expect(planned(platform)).toEqual(['03T11:00 34']);

  series.repeat = repeat;
  const outage = platform.faults.fail('PUT visits/{visitKey}', 500);
  await moveTo(25);
  await closeMessage(page, "the old one hasn't ended yet");
  outage.end();
  // The move to the 25th failed halfway. Calling it off must put the new half back on Wednesdays,
  // and the next Update ends the old one: the 17th stays there, the 31st belongs to the new half,
  // and no day is lost or doubled.
  await dates.uncheck();
  await button(page, 'Update').click();
  await closeMessage(page, 'The visit is updated.');
  expect(planned(platform)).toEqual(['03T11:00 34', '17T11:00 34', '31T11:00 34']);
  // Nobody is asked again about a visit that comes before the move.
  expect(occurrences(series)).toHaveLength(2);
});

test('a series that a colleague has ended gets no visits back, whether handed over or deleted', async ({
  page,
  platform,
}) => {
  const { repeat } = addWednesdays(platform);
  const past = ['03T11:00 34', '10T11:00 34'];
  const endIt = () => Object.assign(repeat!, { until: '2027-03-16' });
  await page.clock.setSystemTime('2027-03-10T13:10:00-07:00');
  await openCalendar(page, platform, 'scheduler');
  await edit(page, 'Infusion', 0, all);
  await pickStaff(page, 'Ann Lee', 'Priya Nair');
  // The form was opened before this and still counts on visits up to the 31st. Handing those over
  // would create three visits that the colleague has just done away with.
  endIt();
  await button(page, 'Update').click();
  await closeMessage(page, 'Please open it from the calendar again.');
  expect(planned(platform)).toEqual(past);

  repeat!.until = '2027-03-31';
  await button(page, 'Delete').click();
  await page.getByLabel('Delete all visits from a date on').check();
  // Deleting from the 31st on would mean an end on the 30th. Written over the colleague's 16th,
  // that would bring back the 17th and the 24th.
  await pickDays(page, 'First day to delete', 31);
  endIt();
  await button(page, 'Continue').click();
  await closeMessage(page, 'Please open it from the calendar again.');
  expect(planned(platform)).toEqual(past);
});

test('the nurse starts, stops and completes a visit, and the scheduler reviews it', async ({
  page,
  platform,
}) => {
  addWednesdays(platform);
  await page.context().grantPermissions(['geolocation']);
  await page.context().setGeolocation({ latitude: 40.7118, longitude: -74.006 });
  await openCalendar(page, platform, 'nurse');
  await entries(page, 'Infusion').nth(1).click();
  await expectAccessible(page);
  await button(page, 'Start or stop visit').click();
  await expect(page.getByLabel('Visit title')).toBeDisabled();
  // The visit takes its times from the clock, which would run on.
  await page.clock.setFixedTime('2027-03-10T10:10:00-07:00');
  await button(page, 'Start visit').click();
  await expect(page.getByText('18 Alder Lane, Larkfield, NY')).toBeVisible();
  await expect(page.getByLabel('Address')).toHaveValue('At the daughter’s');
  // After a reload the page knows only what the platform has stored, so the Stop button proves
  // that the start was saved.
  await page.reload();
  await expect(button(page, 'Stop visit')).toBeVisible();
  await expect(page.getByText("times of the visit's time zone: Central Time")).toBeVisible();
  await expect(button(page, 'Complete')).toHaveCount(0);
  await page.getByLabel('Staff status').selectOption('Completed');
  await button(page, 'Update').click();
  await expect(page.getByText('Please fill in: Time out')).toBeInViewport();

  // The clock stands still at 10:10, so the time out would be 11:10 in Chicago, the same as the
  // time in. Equal isn't later, and it is refused.
  await button(page, 'Stop visit').click();
  await closeMessage(page, 'The time out must be later than the time in.');
  await page.clock.setFixedTime('2027-03-10T10:15:00-07:00');
  await page.context().clearPermissions();
  // With nothing granted the browser gives no position. The stop must be recorded all the same,
  // with an empty `latLong` and a note for the nurse.
  await page.context().grantPermissions([]);
  await button(page, 'Stop visit').click();
  const note = page.getByText("We can't tell where you are");
  await expect(note).toBeVisible();
  await expect(field(page, 'Time out')).toHaveText('11:15 AM');
  await expect(page.locator('app-footer .main:visible')).toHaveText('Complete');

  await page.getByLabel('Total mileage').pressSequentially('1.a2');
  // The start made this day a visit of its own, stored second, behind the series. A colleague now
  // changes a field behind the open form, and the nurse's save must leave it alone.
  Object.assign(platform.world.visits[1], { additionalDetails: 'Allergic to latex' });
  await page.getByLabel('Drive hours').selectOption('01');
  await page.getByLabel('Drive minutes').selectOption('05');
  await expectAccessible(page);
  await expect(note).toHaveCount(0);
  // The answer is lost, and a nurse can't change what is completed: the repeat is refused.
  platform.faults.loseReply('PUT visits/{visitKey}');
  await button(page, 'Complete').click();
  await closeMessage(page, 'The visit is completed.');
  const visit = platform.world.visits[1];
  expect(visit).toMatchObject({
    ...{ start: '2027-03-10T11:00', staffStatus: 4, patientStatus: 4 },
    ...{ mileage: '12', driveTime: '01:05', additionalDetails: 'Allergic to latex' },
    timeIn: { at: '2027-03-10T11:10', latLong: '40.7118,-74.006' },
    timeOut: { at: '2027-03-10T11:15', latLong: '' },
  });

  await openCalendar(page, platform, 'scheduler');
  await edit(page, 'Infusion', 1);
  await button(page, 'View history').click();
  await expect(page.getByText('Ann Lee recorded the time in: 03/10/2027 11:10 AM')).toBeVisible();
  await expectAccessible(page);
  await button(page, 'Close').click();
  await page.getByLabel('Visit details').fill('Went well');
  await button(page, 'Complete review').click();
  await expect(page.getByRole('alertdialog')).toContainText("What you haven't saved will be lost.");
  await answerAlert(page, 'Cancel');
  await expect(page.getByLabel('Visit details')).toHaveValue('Went well');
  // The question has to show what is stored now, 15, and not the 12 that the form was opened with.
  visit.mileage = '15';
  await button(page, 'Complete review').click();
  await expect(page.getByRole('alertdialog')).toContainText('Total mileage: 15');
  await answerAlert(page, 'Cancel');
  visit.state = 'reviewed';
  await button(page, 'Complete review').click();
  await closeMessage(page, 'This visit was reviewed since you opened it.');
  await expect(page.getByRole('alertdialog')).toHaveCount(0);

  visit.state = 'scheduled';
  await openCalendar(page, platform, 'scheduler');
  await edit(page, 'Infusion', 1);
  await button(page, 'Complete review').click();
  // Set only once the question is open, so that it meets the PUT which the answer sends.
  platform.faults.loseReply('PUT visits/{visitKey}');
  await answerAlert(page, 'Complete review');
  await closeMessage(page, 'The review is completed.');
  expect(visit.state).toBe('reviewed');
});

test("a visit that is another's, or another day's, starts only after a question", async ({
  page,
  platform,
}) => {
  const visit = addVisit(platform.world, { title: 'Dressing', start: '2027-03-11T13:00' });
  await openCalendar(page, platform, 'scheduler');
  await edit(page, 'Dressing');
  await button(page, 'Start visit').click();
  const question = page.getByRole('alertdialog');
  await expect(question).toContainText(
    "You aren't assigned to this visit. It is planned for 03/11/2027 at 01:00 PM.",
  );
  await answerAlert(page, 'Cancel');
  await expect(button(page, 'Start visit')).toBeFocused();
  // Cancel must leave the platform untouched: no request to record a time has reached it.
  expect(platform.received('visitUpdateActualTime/{visitKey}')).toEqual([]);

  await openCalendar(page, platform, 'nurse');
  await edit(page, 'Dressing');
  await button(page, 'Start visit').click();
  await expect(question).toContainText('planned for 03/11/2027 at 01:00 PM, not for today.');
  await answerAlert(page, 'Start visit');
  await expect(button(page, 'Stop visit')).toBeVisible();
  expect(visit.timeIn).toBeDefined();
});

test('two people change one visit, and neither undoes what the other has done', async ({
  page,
  browser,
  platform,
}) => {
  const visit = addVisit(platform.world, {
    ...{ title: 'Infusion', start: '2027-03-17T11:00', timeZone: 'America/Chicago' },
    ...{ therapyTypeId: 651, therapyId: 662 },
  });
  await openCalendar(page, platform, 'scheduler');
  await edit(page, 'Infusion');
  const details = page.getByLabel('Visit details');
  await details.fill('Ring twice');

  const nurse = await anotherPage(browser, platform);
  await openSignedIn(nurse, platform, 'nurse', `/schedule-center/visits/view/${visit.key}`);
  await nurse.locator('#btn-decline').click();
  await nurse.getByLabel('Reason').fill('My child is ill');
  await nurse.locator('#btn-save').click();
  await expect(nurse).toHaveURL('/schedule-center/visits');

  await button(page, 'Update').click();
  const question = page.getByRole('alertdialog');
  await expect(question).toContainText('Ann Lee has declined this visit since you opened it.');
  await expect(question).toContainText('My child is ill');
  await expectAccessible(page);
  // Cancel saves nothing, so the stored details are still empty. The form does take over the
  // decline, with staff status 3, and keeps the scheduler's own text.
  await answerAlert(page, 'Cancel');
  expect(visit.details).toBe('');
  await expect(page.getByLabel('Staff status')).toHaveValue('3');
  await expect(details).toHaveValue('Ring twice');
  await pickStaff(page, 'Ann Lee', 'Priya Nair');
  // The title wasn't touched in the form, so the colleague's version has to survive the save. The
  // details were changed on both sides: the question shows the other text, and Save lets 'Ring
  // twice' win.
  Object.assign(visit, { title: 'Infusion at home', details: 'Ring once' });
  await button(page, 'Update').click();
  await expect(question).toContainText('Visit details: Ring once');
  await answerAlert(page, 'Save');
  await closeMessage(page, 'The visit is updated.');
  expect(visit).toMatchObject({
    ...{ title: 'Infusion at home', details: 'Ring twice' },
    ...{ staffIds: [38], staffStatus: 1, staffReason: '' },
  });

  await edit(page, 'Infusion at home');
  visit.timeIn = { at: '2027-03-17T11:05' };
  await button(page, 'Delete').click();
  await expect(question).toContainText('Time in: 11:05 AM');
  await answerAlert(page, 'Cancel');
  platform.world.visits = [];
  await button(page, 'Delete').click();
  await closeMessage(page, 'This visit was deleted or given to somebody else');
  await expect(page).toHaveURL('/schedule-center/visits');
  await nurse.close();
});

test('a draft that a colleague has sent stays sent', async ({ page, platform }) => {
  const visit = addVisit(platform.world, {
    ...{ title: 'Infusion', start: '2027-03-17T11:00', state: 'draft' },
    ...{ therapyTypeId: 651, therapyId: 662 },
  });
  await openCalendar(page, platform, 'scheduler');
  await edit(page, 'Infusion');
  await page.getByLabel('Visit details').fill('Ring twice');
  // Sent behind the open form. Saving as a draft would take the visit back, so it is refused,
  // while Update may still store the typed details.
  visit.state = 'scheduled';
  await button(page, 'Save as draft').click();
  await closeMessage(page, 'This visit was sent since you opened it');
  expect(visit.state).toBe('scheduled');
  await button(page, 'Update').click();
  await closeMessage(page, 'The visit is updated.');
  expect(visit).toMatchObject({ state: 'scheduled', details: 'Ring twice' });
});

test('who sends a draft from a day on reads that the earlier visits stay a draft', async ({
  page,
  platform,
}) => {
  const [start, end] = ['2027-03-17T11:00', '2027-03-17T12:30'];
  Object.assign(addWednesdays(platform), { state: 'draft', start, end });
  await openCalendar(page, platform, 'scheduler');
  await edit(page, 'Infusion', 1, all);
  await page.getByLabel('Address', { exact: true }).fill('At home');
  await button(page, 'Send').click();
  await expect(page.locator('ion-alert')).toContainText('The earlier ones stay a draft.');
  await answerAlert(page, 'From 03/24/2027 on');
  await closeMessage(page, 'The visit is updated.');
  // For arrays `toMatchObject` also compares the length, so the series has been cut into exactly
  // two.
  expect(platform.world.visits).toMatchObject([
    { state: 'draft', address: 'At the daughter’s', repeat: { until: '2027-03-23' } },
    { state: 'scheduled', address: 'At home', start: '2027-03-24T11:00' },
  ]);
});

test("a night's visit that nobody started is completed by hand", async ({ page, platform }) => {
  // In the past of the platform's clock too.
  await page.clock.setSystemTime('2026-03-12T10:00:00Z');
  const visit = addVisit(platform.world, {
    ...{ title: 'Hydration', start: '2026-03-10T23:00', end: '2026-03-11T00:30' },
    ...{ therapyTypeId: 651, therapyId: 662 },
  });
  await openCalendar(page, platform, 'nurse');
  await edit(page, 'Hydration');
  await button(page, 'Complete').click();
  await expect(page.getByText('Please fill in: Actual date')).toBeInViewport();

  await pickDays(page, 'Actual date', 10);
  // Opening the picker and pressing Done accepts the time it proposes, the planned 11:00 PM. The
  // time out follows from the plan, 90 minutes later at 12:30 AM.
  await openDatePicker(field(page, 'Time in'));
  await closeDatePicker(page, 'Done');
  await expect(field(page, 'Time out')).toHaveText('12:30 AM');
  await button(page, 'Complete').click();
  await expect(page.getByRole('alertdialog')).toContainText('No mileage or drive time is entered.');
  await answerAlert(page, 'Keep editing');
  expect(visit.timeOut).toBeUndefined();
  // Mileage alone is enough: the question doesn't come again, although no drive time is entered.
  await page.getByLabel('Total mileage').fill('9');
  platform.faults.loseReply('PUT visits/{visitKey}');
  await button(page, 'Complete').click();
  await closeMessage(page, 'The visit is completed.');
  expect(visit.mileage).toBe('9');
  // The picked date was the 10th, but the time out must fall on the 11th, past midnight.
  expect([visit.timeIn, visit.timeOut]).toEqual([{ at: visit.start }, { at: '2026-03-11T00:30' }]);
});
