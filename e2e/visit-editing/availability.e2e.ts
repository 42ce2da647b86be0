/*
 * Tests of the availability calendar: recording, changing and deleting a staff member's times,
 * alone and while somebody else changes the same record. The test edits
 * `platform.world.availability` directly to play the other person, and reads it to see what was
 * really stored. Three time zones are in play: the device is in Denver, the site in New York and
 * the prepared series in Chicago, so a mix-up shows as a wrong hour. Entries are picked by
 * position in the calendar, which makes each step depend on what earlier steps have removed.
 */
import type { Page } from '@playwright/test';
import { addAvailability } from '../../local-platform/areas/availability/blocks';
import type { RunningPlatform } from '../../local-platform/start';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { expectAccessible } from '../support/accessibility';
import { answerAlert, closeMessage } from '../support/alerts';
import { button } from '../support/controls';
import { pickDaysOfMonth } from '../support/date-picker';
import { setDeviceTime } from '../support/device-time';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import { expectToast, filterNotice } from '../support/toasts';

const manage = '/schedule-center/manage';

/**
 * A plain string matches any part of the text and ignores case. 'Available' alone would therefore
 * also find 'Unavailable', while 'Ann Lee: Available' does not; 'Ann Lee' finds her entries of
 * each kind.
 */
const entries = (page: Page, text: string) => page.locator('app-calendar').getByText(text);

/** Four Tuesdays at nine in Chicago, which the site in New York sees at ten. */
const addTuesdays = ({ world }: RunningPlatform, staffId = 34) =>
  addAvailability(world, {
    staffId,
    start: '2027-03-02T09:00',
    end: '2027-03-02T12:00',
    timeZone: 'America/Chicago',
    repeat: { type: 'weekly', interval: 1, days: ['TU'], until: '2027-03-23' },
  });

// An empty list makes the counts below exact. The clock at 10:10 in Denver is 12:10 at the site,
// so a new entry there begins at 12:30, as the first test expects.
test.beforeEach(async ({ page, platform }) => {
  platform.world.availability = [];
  await setDeviceTime(page, { timeZone: 'America/Denver', now: '2027-03-02T10:10:00-07:00' });
});

test('a nurse records a series, and keeps her values when the save fails', async ({
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'nurse', manage);
  await expect(page.getByText('Times are shown in Eastern Time')).toBeVisible();
  await expect(page.locator('#user-segment')).toHaveCount(0);
  await button(page, 'Add availability').click();

  await page.getByLabel('Availability type').selectOption('Unavailable');
  // An absence needs its reason before it can be saved, so the button stays disabled until the
  // next field is filled.
  await expect(button(page, 'Save')).toBeDisabled();
  await page.getByLabel('Reason').fill('Course');
  await page.getByLabel('Repeat', { exact: true }).selectOption('daily');
  // From today, the 2nd, daily until the 5th: the 2nd, 3rd, 4th and 5th give the four entries
  // counted at the end.
  await pickDaysOfMonth(page.getByRole('button', { name: /^Until/ }), 5);
  await expectAccessible(page);

  const outage = platform.faults.fail('POST availability', 500);
  await button(page, 'Save').click();
  await expectToast(page, 'Something went wrong');
  // The form has to be unlocked after a failure. Nothing is entered again before the second save,
  // so the reason stored below is the one typed at first.
  await expect(page.getByLabel('Reason')).toBeEnabled();
  outage.end();
  // For two seconds, in which a slow test might not look.
  const isLocked = page.waitForFunction(() => document.querySelector('fieldset:disabled textarea'));
  // The wait was started before this click without being awaited. Started afterwards, it could
  // miss the short time in which the fields are locked.
  await button(page, 'Save').click();
  await isLocked;
  await closeMessage(page, 'The availability is saved.');

  await expect(entries(page, 'Ann Lee: Unavailable')).toHaveCount(4);
  // The four entries come from one stored record, kept in the site's time zone and not in the
  // device's.
  expect(platform.world.availability).toMatchObject([
    { staffId: 34, reason: 'Course', start: '2027-03-02T12:30', timeZone: 'America/New_York' },
  ]);
  await expectAccessible(page);
});

test('one occurrence is changed in its own zone, one deleted, then all', async ({
  page,
  platform,
}) => {
  addTuesdays(platform);
  await openSignedIn(page, platform, 'nurse', manage);
  const tuesdays = entries(page, 'Ann Lee: Available');
  // Positions count from 0, so this is the second Tuesday, 9 March. The dialog tells it in the
  // site's time, 10:00, while the form shows 09:00 with Chicago as its zone.
  await tuesdays.nth(1).click();
  await expect(page.getByRole('dialog')).toContainText(/Mar 9, 2027.*10:00 AM/);
  await expectAccessible(page);
  await button(page, 'View').click();

  await expect(button(page, 'Start date 03/09/2027')).toBeEnabled();
  await expect(button(page, 'Start time 09:00 AM')).toBeVisible();
  await expect(page.getByLabel('Time zone')).toHaveValue('America/Chicago');
  await page.getByLabel('Availability type').selectOption('On call');
  await button(page, 'Update').click();
  await answerAlert(page, 'Only this one');
  await closeMessage(page, 'The availability is updated.');
  // Nine to twelve in Chicago is ten to one in New York, so the changed day keeps its hours and
  // changes only its kind.
  await expect(entries(page, 'Ann Lee: On call')).toContainText('10a - 1p');
  await expect(tuesdays).toHaveCount(3);

  // With the 9th gone from this list, the 2nd, 16th and 23rd remain, and position 1 is now the
  // 16th.
  await tuesdays.nth(1).click();
  await button(page, 'Delete').click();
  await answerAlert(page, 'Cancel');
  // The calendar can't be loaded again, and says so by itself.
  const outage = platform.faults.fail(`GET ${ApiEndpoints.availability}`, 500);
  await button(page, 'Delete').click();
  await answerAlert(page, 'Only this one');
  await expect(page.locator('app-load-failure')).toBeVisible();
  // A message on its way out stays in the page for a while with the class `closing`; without this
  // filter the locator could match two of them.
  const message = page.locator('app-common-message:not(.closing)');
  await expect(message).toContainText('The availability is deleted.');
  outage.end();
  await button(page, 'Try again').click();
  // Both single days are left out of the series by exceptions: the 9th because it was changed by
  // itself, the 16th because it was deleted.
  expect(platform.world.availability[0].exceptions).toEqual(['2027-03-09', '2027-03-16']);

  // Its answer is lost, and the list tells.
  platform.faults.loseReply('PUT availability/{key}');
  await tuesdays.first().click();
  await button(page, 'Delete').click();
  await answerAlert(page, 'All');
  await closeMessage(page, 'The availability is deleted.');
  // Deleting all of the series spares the day that was changed by itself: the 9th had become a
  // record of its own.
  expect(platform.world.availability).toMatchObject([
    { kind: 'oncall', start: '2027-03-09T09:00' },
  ]);
});

test('two people change one availability, and neither undoes what the other has done', async ({
  page,
  platform,
}) => {
  // This is the stored record itself, not a copy. Each assignment to it below is a change by the
  // other person, made while the nurse has the entry open.
  const block = addTuesdays(platform);
  const kind = page.getByLabel('Availability type');
  const question = page.getByRole('alertdialog');
  const open = async () => {
    await entries(page, 'Ann Lee').nth(1).click();
    await button(page, 'View').click();
    await expect(button(page, 'Start date 03/09/2027')).toBeEnabled();
  };
  const update = async () => {
    await button(page, 'Update').click();
    await answerAlert(page, 'All');
  };
  await openSignedIn(page, platform, 'nurse', manage);
  await entries(page, 'Ann Lee').nth(1).click();
  // The start moves while the nurse's dialog is open. She would delete something other than what
  // she sees, so the deletion has to be refused.
  block.start = '2027-03-02T08:00';
  await button(page, 'Delete').click();
  await answerAlert(page, 'Only this one');
  await closeMessage(page, "We couldn't delete the availability.");

  await open();
  await kind.selectOption('On call');
  // The two changed different things, the nurse the kind and the other person the end. Both must
  // survive: the record ends up on call and lasting until 13:00.
  block.end = '2027-03-02T13:00';
  await update();
  await closeMessage(page, 'The availability is updated.');
  expect(block).toMatchObject({ kind: 'oncall', end: '2027-03-09T13:00', staffId: 34 });

  await open();
  await kind.selectOption('Available');
  // Now both have changed the kind, so neither value can win silently. The nurse is asked and
  // shown the other's value; after 'Cancel' nothing is written and the focus is back on the button
  // she came from.
  Object.assign(block, { kind: 'unavailable', reason: 'Course' });
  await update();
  await expect(question).toContainText('Availability type: Unavailable');
  await expectAccessible(page);
  await answerAlert(page, 'Cancel');
  await expect(button(page, 'Update')).toBeFocused();
  expect(block.reason).toBe('Course');

  // The day she has open is no longer part of the series, so there is nothing to compare her form
  // with.
  block.exceptions = ['2027-03-09'];
  await update();
  await closeMessage(page, 'Please open it from the calendar again.');
  const otherDay = { start: '2027-03-02T08:00', end: '2027-03-02T13:00' };
  // Without its repetition the record covers only 2 March, and the opened 9th does not exist any
  // more. The result must be the same as with the exception.
  Object.assign(block, { ...otherDay, exceptions: [], repeat: undefined });
  await update();
  await closeMessage(page, 'Please open it from the calendar again.');
  expect(block.reason).toBe('Course');
  platform.world.availability = [];
  await update();
  await closeMessage(page, 'This availability was deleted or given to somebody else');
  // After all these refusals the form still holds the kind she chose, so her work is not lost even
  // when the record is.
  await expect(kind).toHaveValue('1');
});

test("a day that a colleague has moved by itself isn't told as deleted", async ({
  page,
  platform,
}) => {
  const block = addTuesdays(platform);
  await openSignedIn(page, platform, 'nurse', manage);
  await entries(page, 'Ann Lee').nth(1).click();
  // A day moved by itself leaves two traces: an exception for the old date and a separate entry,
  // here on the 10th. The exception alone would look like a deletion that succeeded.
  block.exceptions = ['2027-03-09'];
  addAvailability(platform.world, { start: '2027-03-10T08:00', end: '2027-03-10T10:00' });
  const remove = async () => {
    await button(page, 'Delete').click();
    await answerAlert(page, 'Only this one');
  };
  await remove();
  await closeMessage(page, "We couldn't delete the availability.");
  // Another one of the same day says nothing.
  addAvailability(platform.world, { start: '2027-03-16T14:00', end: '2027-03-16T15:00' });
  await page.reload();
  platform.faults.loseReply('PUT availability/{key}');
  // After the 2nd and the moved entry on the 10th, position 2 is the series' own entry on the
  // 16th. It is deleted, but the answer is lost, so the app has to tell the outcome from the list;
  // the separate entry on that afternoon must not pass for a moved one.
  await entries(page, 'Ann Lee').nth(2).click();
  await remove();
  await closeMessage(page, 'The availability is deleted.');
});

test('the scheduler filters other staff, adds for them, and finds the filter again', async ({
  page,
  platform,
}) => {
  // Two people with four Tuesdays each give the eight entries expected before filtering and the
  // four after it.
  addTuesdays(platform);
  addTuesdays(platform, 38);
  await openSignedIn(page, platform, 'scheduler', manage);
  await page.locator('#other-staff-button').click();
  await expect(entries(page, 'Available')).toHaveCount(8);
  await page.locator('#clinician').click();
  await page.locator('app-staff-partner-search').getByText('Priya Nair (Nurse)').click();
  await expect(entries(page, 'Available')).toHaveCount(4);

  await button(page, 'Add availability').click();
  // The form takes over the person from the filter, so the entry is recorded for her and not for
  // the scheduler.
  await expect(page.locator('#staff-name')).toHaveText('Priya Nair');
  await button(page, 'Save').click();
  await closeMessage(page, 'The availability is saved.');
  await expect(page).toHaveURL(manage);
  // After saving, the calendar is back on the scheduler's own entries, of which there are none,
  // and the filter's field is hidden.
  await expect(page.locator('#clinician')).toHaveCount(0);
  await expect(entries(page, 'Available')).toHaveCount(0);

  await page.reload();
  await page.locator('#other-staff-button').click();
  await expect(page.locator('#clinician')).toHaveText('Priya Nair');
  // Four Tuesdays and the one just added. The page was loaded afresh, so the filter has to come
  // from something that outlasts the page.
  await expect(entries(page, 'Priya Nair: Available')).toHaveCount(5);
  await expect(filterNotice(page)).toHaveCount(1);
});
