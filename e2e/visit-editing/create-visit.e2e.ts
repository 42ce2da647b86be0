/*
 * Tests of planning visits, from filling in the form to the record that is stored. They cover
 * files, overlaps, several dates, repeated series, subcontracting, and the limits of a nurse who
 * plans only for herself. The helpers of the visit page fill in a valid visit for the near future;
 * each test then changes the part it is about and checks both the calendar and
 * `platform.world.visits`. Sending can ask several questions in turn, first about an overlap and
 * then whether to send, so the order in which the alerts are answered matters.
 */
import { occurrences } from '../../local-platform/areas/visits/series';
import { addVisit } from '../../local-platform/areas/visits/visits';
import { pdfFile } from '../../local-platform/world/pdf';
import { grant } from '../../local-platform/world/settings';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { Privileges } from '../../src/app/core/constants/privileges';
import { expectAccessible } from '../support/accessibility';
import { answerAlert, closeMessage } from '../support/alerts';
import { button } from '../support/controls';
import { setDeviceTime } from '../support/device-time';
import { expect, test } from '../support/test';
import { expectNoToast } from '../support/toasts';
import {
  edit,
  entries,
  field,
  fillNewVisit,
  openCalendar,
  pick,
  pickDays,
  pickStaff,
} from './visit-page';

/**
 * Playwright takes an upload made in memory as a name, a type and a Buffer, hence the conversion;
 * no file is needed on the disk.
 */
const file = (name: string) => {
  const { contentType: mimeType, content } = pdfFile(name);
  return { name, mimeType, buffer: Buffer.from(content) };
};

/** At the site it is 12:10. */
const now = '2027-03-10T10:10:00-07:00';

// Without prepared visits, counts and positions are exact. The device's clock is two hours behind
// the site's, so a form that took the device's time would start in the wrong hour.
test.beforeEach(async ({ page, platform }) => {
  platform.world.visits = [];
  await setDeviceTime(page, { timeZone: 'America/Denver', now });
});

test('a visit with files is checked, warned of an overlap and sent', async ({ page, platform }) => {
  // This visit at 13:00 falls into the new one from 12:30 to 14:00. It belongs to another patient,
  // so the overlap is that of the nurse, Ann Lee.
  addVisit(platform.world, { patientId: 62, start: '2027-03-10T13:00' });
  await openCalendar(page, platform, 'scheduler');
  await button(page, 'Create visit').click();
  await page.getByText('Patient information').click();
  await button(page, 'Send').click();
  // It is not enough that the text exists: the form is long, and the complaint must be scrolled to
  // where it is seen.
  await expect(page.getByText('Please fill in: Patient')).toBeInViewport();
  await expectAccessible(page);
  await button(page, 'Back').click();

  // The form takes its times from the clock, which would run on.
  await page.clock.setFixedTime(now);
  // The title contains markup on purpose. It must be stored and shown letter by letter, which the
  // later searches for the same text confirm.
  await fillNewVisit(page, 'Line <b>care</b>');
  const outage = platform.faults.fail(ApiEndpoints.userList, 500);
  await field(page, 'Patient').first().click();
  const picker = page.locator('app-patient-filter');
  await expect(button(picker, 'Try again')).toBeVisible();
  // Even with its list failing to load, the picker puts the focus into its search field, so a
  // keyboard user is not lost behind it.
  await expect(picker.getByRole('searchbox')).toBeFocused();
  await button(picker, 'Back').click();
  await expect(picker).toHaveCount(0);
  outage.end();
  await expect(page.getByLabel('Address')).toHaveValue(/Larkfield, NY/);
  // At 12:10 the form proposes the next half hour, 12:30, and a visit of 90 minutes, which ends at
  // 14:00.
  await expect(field(page, 'End time')).toHaveText('02:00 PM');
  await pickStaff(page, 'Ann Lee');
  await page.getByText('Files and notifications').click();
  // Only the PDF is accepted. Its name comes back as `Order__new_.pdf`: the space and both
  // brackets each turn into an underscore.
  await page.locator('[type=file]').setInputFiles([file('notes.txt'), file('Order (new).pdf')]);
  await button(page, 'Send').click();
  await expect(page.getByText(/Not attached: notes.txt/)).toBeInViewport();
  await button(page, 'Close').click();

  await button(page, 'Send').click();
  await expect(page.getByText('already has a visit:')).toContainText(
    /03\/10\/2027 · Home infusion · .*George.* · Ann Lee/,
  );
  await answerAlert(page, 'Continue');
  await expect(page.getByText('Send this visit to Ann Lee?')).toBeVisible();
  // The visit is stored before its files. Holding the upload shows the time in between, in which a
  // second tap on 'Send' has to be impossible.
  const slow = platform.faults.hold(ApiEndpoints.attachment);
  await answerAlert(page, 'Send');
  await expect(button(page, 'Send')).toBeDisabled();
  slow.end();
  await closeMessage(page, /The visit is created\..*Its files are attached\./);
  // Position 0 is the visit prepared at the start. The spread objects only group the lines and are
  // merged into one expectation.
  expect(platform.world.visits[1]).toMatchObject({
    ...{ start: '2027-03-10T12:30', end: '2027-03-10T14:00', timeZone: 'America/New_York' },
    ...{ patientId: 61, staffIds: [34], staffStatus: 1, therapyId: 662, state: 'scheduled' },
  });

  await edit(page, 'Line <b>care</b>');
  await page.getByText('Files and notifications').click();
  await page.getByRole('link', { name: 'Order__new_.pdf' }).click();
  const viewer = page.locator('app-advanced-viewer');
  await expect(viewer.locator('canvas').first()).toBeVisible();
  await button(viewer, 'Close').click();
  await expect(viewer).toHaveCount(0);
  await button(page, 'Remove Order__new_.pdf').click();
  // The visit itself is updated and only its files fail. The message has to tell both, or the user
  // would save the whole visit again.
  platform.faults.fail(ApiEndpoints.attachment, 500);
  await button(page, 'Update').click();
  await answerAlert(page, 'Continue');
  await closeMessage(page, /The visit is updated\..*couldn't save the changes to its files/);

  // The patient's view comes from the same stored visit and must show it once, with the title
  // unchanged.
  await openCalendar(page, platform, 'patient');
  await expect(entries(page, 'Line <b>care</b>')).toHaveCount(1);
});

test('of three dates only the one that failed is sent again', async ({ page, platform }) => {
  await openCalendar(page, platform, 'scheduler');
  await fillNewVisit(page, 'Lab draw');
  await page.getByLabel('Visit type').selectOption('AIC');
  await pick(page, 'Location', 'Harbour Street');
  await pick(page, 'Chair', 'Chair 2');
  await expect(page.getByLabel('Staff status')).toHaveValue('2');
  await page.getByLabel('Plan it on several dates').check();
  // The start's own date, the 10th, is chosen already, so with the 17th and the 12th there are
  // three. They are picked out of order on purpose.
  await pickDays(page, 'Dates', 17, 12);
  await page.getByText('Files and notifications').click();
  await page.locator('[type=file]').setInputFiles(file('order.pdf'));

  // Each date is sent in a request of its own, and only the one whose body names 12 March is
  // broken off. A request without a body gives undefined here and goes through.
  await page.route(/\/api\/v1\/visits\?/, (route) =>
    route.request().postData()?.includes('2027-03-12') ? route.abort() : route.continue(),
  );
  await button(page, 'Send').click();
  await closeMessage(page, 'Still to save: 03/12/2027');
  // The saved dates leave the field. If they stayed, the second sending would create those visits
  // twice.
  await expect(field(page, 'Dates')).toHaveText('03/12/2027');
  await page.unrouteAll();
  await button(page, 'Send').click();
  await closeMessage(page, 'The visit is created.');

  await expect(entries(page, 'Lab draw')).toHaveCount(3);
  for (const visit of platform.world.visits) {
    // Each of the three visits must have exactly one file, also the one that was saved at the
    // second attempt.
    expect(visit).toMatchObject({ staffIds: [], chairId: 612, files: [expect.any(String)] });
  }
});

test('a draft whose saving failed is sent as a subcontracted series', async ({
  page,
  platform,
}) => {
  await openCalendar(page, platform, 'scheduler');
  await page.locator('#my-visits-button').click();
  await fillNewVisit(page, 'Dressing');
  await page.getByLabel('Repeat this visit').check();
  await page.getByLabel('Repeat', { exact: true }).selectOption('weekly');
  // The visit starts on Wednesday, 10 March. The start's own weekday belongs to the series and
  // can't be taken out.
  await expect(page.getByLabel('Wednesday')).toBeDisabled();
  await page.getByLabel('Friday').check();
  await expect(page.getByText('gives only one visit, on 03/10/2027')).toBeVisible();
  await pickDays(page, 'Ends on', 24);
  // Wednesdays and Fridays from the 10th to the 24th: the 10th, 12th, 17th, 19th and 24th, five in
  // all.
  await expect(page.getByText('gives 5 visits, the last one on 03/24/2027')).toBeVisible();
  await expectAccessible(page);

  const outage = platform.faults.fail(ApiEndpoints.manageVisit, 500);
  await button(page, 'Save as draft').click();
  await closeMessage(page, "We couldn't save the draft.");
  outage.end();
  // The form is still filled in after the failed draft. Only the organization is added before the
  // same entries are sent.
  await page.getByLabel('Subcontracted').check();
  await page.getByLabel('Organization').fill('Aldermoor');
  await button(page, 'Send').click();
  await closeMessage(page, 'The visit is created.');

  await expect(entries(page, 'Dressing')).toHaveCount(5);
  expect(platform.world.visits).toMatchObject([{ state: 'scheduled', organization: 'Aldermoor' }]);
  // A visit handed to an organization has no staff member of the site to check, so no overlap is
  // asked about, neither for the draft nor for the sending.
  expect(platform.received('visits/check-availability')).toEqual([]);
});

test('two nurses, and no third, find a series of every other day', async ({ page, platform }) => {
  await openCalendar(page, platform, 'scheduler');
  await fillNewVisit(page, 'Antibiotic');
  await field(page, 'Assigned to').click();
  const picker = page.locator('app-search-staff');
  await picker.getByLabel('Priya Nair (Nurse)').check();
  // The search hides the first nurse's row after it was ticked. Her tick must outlast the changed
  // list, which the field shows at the end.
  await picker.getByRole('searchbox').fill('Ann Lee');
  await picker.getByRole('searchbox').press('Enter');
  await expect(picker.getByRole('checkbox')).toHaveCount(1);
  await picker.getByLabel('Ann Lee').check();
  await picker.locator('#reset').click();
  // With two chosen the limit is reached, so the rows not yet ticked are disabled. The list is
  // first reset, as the search had left only one row.
  await expect(picker.getByLabel('Ruth Varga')).toBeDisabled();
  await expectAccessible(page);
  await button(page, 'Done').click();
  await expect(picker).toHaveCount(0);
  // The names are not in the order of ticking: Priya Nair was chosen first.
  await expect(field(page, 'Assigned to')).toHaveText('Ann Lee, Priya Nair');

  await page.getByLabel('Repeat this visit').check();
  await page.getByLabel('Every', { exact: true }).selectOption('2');
  // Every second day from the 10th to the 16th: the 10th, 12th, 14th and 16th, the four entries
  // the nurse finds.
  await pickDays(page, 'Ends on', 16);
  await button(page, 'Send').click();
  await answerAlert(page, 'Send');
  await closeMessage(page, 'The visit is created.');

  await openCalendar(page, platform, 'nurse');
  await expect(entries(page, 'Antibiotic')).toHaveCount(4);
  expect(platform.world.visits).toMatchObject([{ staffIds: [34, 38], repeat: { type: 'daily' } }]);
});

test('a series becomes monthly by weekday, with one tap for its only nurse', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  // Without a configured limit a visit takes one nurse, and a tap on a name chooses her at once;
  // there is no 'Done' to press.
  delete world.tenant.config[ConfigKeys.visitMaxStaffAssignedLimit];
  const visit = addVisit(world, {
    ...{ title: 'Port flush', start: '2027-03-17T09:00', therapyTypeId: 651, therapyId: 662 },
    repeat: { type: 'weekly', interval: 1, until: '2027-05-31' },
  });
  await openCalendar(page, platform, 'scheduler');
  await edit(page, 'Port flush', 1, 'Edit the series');
  await pick(page, 'Assigned to', 'Priya Nair');
  await page.getByLabel('Repeat', { exact: true }).selectOption('monthly');
  await page.getByLabel('Repeat on').selectOption('dayOfWeek');
  await button(page, 'Update').click();
  await answerAlert(page, 'All');
  await closeMessage(page, 'The visit is updated.');

  // The calendar shows a single entry for this month, so the dates in later months have to be
  // worked out from the record below.
  await expect(entries(page, 'Port flush')).toHaveCount(1);
  expect(visit.staffIds).toEqual([38]);
  const days = occurrences(visit).map(({ start }) => start);
  // 17 March is the third Wednesday of its month, and so are 21 April and 19 May. The next one, in
  // June, lies after the end on 31 May. Repeating by the day's number would have given the 17th
  // each time.
  expect(days).toEqual(['2027-03-17T09:00', '2027-04-21T09:00', '2027-05-19T09:00']);
});

test('who schedules only for herself stays the assignee', async ({ page, platform }) => {
  grant(platform.world, 'nurse', Privileges.allowStaffToScheduleForThemselves);
  await openCalendar(page, platform, 'nurse');
  await button(page, 'Create visit').click();
  await page.getByLabel('Site of the visit').selectOption('Eastgate');
  // The field is tapped although it can't be changed: she must get a reason and not a picker.
  await field(page, 'Assigned to').click();
  await closeMessage(page, 'You can plan visits only for yourself.');
  // The patient's site wins over the one chosen by hand, and the form says so. The draft is
  // therefore stored with site 7, not with Eastgate.
  await pick(page, 'Patient', 'Maria Santos');
  await closeMessage(page, "The visit's site is now Harbour Street");
  await page.getByLabel('Visit title').fill('Check-up');
  await button(page, 'Save as draft').click();
  await closeMessage(page, 'The draft is saved.');
  expect(platform.world.visits).toMatchObject([{ state: 'draft', staffIds: [34], siteId: 7 }]);
});

test('a nurse is not booked twice, though the patient lives by other clocks', async ({
  page,
  platform,
}) => {
  // The nurse is busy until 12:50, and the new visit begins at 12:30, which leaves twenty minutes
  // of overlap.
  const taken = { start: '2027-03-10T12:00', end: '2027-03-10T12:50', staffIds: [39] };
  addVisit(platform.world, taken);
  // This moves the patient to another site. The proposed start must nevertheless stay at 12:30 PM.
  platform.world.person(61).siteIds = [12];
  await openCalendar(page, platform, 'scheduler');
  await fillNewVisit(page, 'Dressing');
  await pickStaff(page, 'Daniel Kim');
  await expect(field(page, 'Start time')).toHaveText('12:30 PM');
  await button(page, 'Send').click();
  await expect(page.getByText('already has a visit:')).toBeVisible();
  await answerAlert(page, 'Cancel');

  // An hour later.
  await page.getByLabel('Time zone').selectOption('America/Chicago');
  // 12:30 in Chicago is 13:30 in New York, after the first visit has ended. The hour in the form
  // has not changed, so only a comparison of real moments lets this through without a warning.
  await button(page, 'Send').click();
  await expect(page.getByText('Send this visit to Daniel Kim?')).toBeVisible();
});

test('an overlap with a hidden visit is told by its day alone', async ({ page, platform }) => {
  grant(platform.world, 'nurse', Privileges.allowStaffToScheduleForThemselves);
  // Another nurse has this visit, so the overlap is the patient's. Ann Lee may not see it, and the
  // warning must name the day without giving the details away.
  addVisit(platform.world, { staffIds: [38], start: '2027-03-10T13:00' });
  await openCalendar(page, platform, 'nurse');
  await fillNewVisit(page, 'Check-up');
  await button(page, 'Send').click();
  await expect(page.locator('ion-alert')).toContainText(/already has a visit:\s*03\/10\/2027/);
  // Not being allowed to see the other visit is no error here, so no failure may be reported
  // beside the warning.
  await expectNoToast(page);
});
