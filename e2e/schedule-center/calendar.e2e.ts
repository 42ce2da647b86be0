/*
 * Drives the visit calendar in a browser through time zones, pushed changes, crowded days, large
 * text, narrow widths and failing answers. Each test puts visits into the platform's world, opens
 * the calendar as one account, and checks the entries on screen, often together with the requests
 * that were sent. A visit altered after opening becomes visible only through a push or a new
 * request, and the tests choose which of these may happen. Faults are set before the step that
 * meets them, and ended to let a recovery begin.
 */
import { announceVisit } from '../../local-platform/areas/visit-editing/pushes';
import { addVisit } from '../../local-platform/areas/visits/visits';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { expectAccessible } from '../support/accessibility';
import { answerAlert } from '../support/alerts';
import { button, goOnWithout } from '../support/controls';
import { doubleText } from '../support/large-text';
import { expect, test } from '../support/test';
import { expectNoToast, expectToast } from '../support/toasts';
import { pick, pickStaff } from '../visit-editing/visit-page';
import { entries, listRequests, openCalendar } from './calendar-page';

test.beforeEach(({ platform }) => {
  // The tests count entries and find them by title, so visits that the world starts with would
  // disturb both. `addVisit` then fills an empty list.
  platform.world.visits = [];
});

test('visits show in the chosen zone, over midnight and the spring change', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  // The `until` day belongs to the series, so this one falls on 8 and 15 March, one on either side
  // of the clock change.
  addVisit(world, {
    title: '<b>Dose</b>',
    timeZone: 'America/Chicago',
    start: '2027-03-08T09:00',
    repeat: { type: 'weekly', interval: 1, until: '2027-03-15' },
  });
  addVisit(world, { title: 'Night', start: '2027-03-23T22:30', end: '2027-03-24T01:00' });
  await openCalendar(page, platform, 'nurse');

  const dose = (times: string) => `${times} | <b>Dose</b> | Maria Santos | Home`;
  // 9:00 in Chicago is 15:00Z on the 8th and 14:00Z on the 15th. New York, where the calendar
  // starts, moves from UTC-5 to UTC-4 between them as well, so both days show 10:00.
  await expect(entries(page, 'Dose')).toHaveText([dose('10a - 11a'), dose('10a - 11a')]);
  await expect(entries(page, 'Night')).toContainText('10:30p - 1a');
  await expect(page.locator('#user-segment')).toHaveCount(0);
  // The month runs from midnight to its last second in New York. It begins at 05:00Z under UTC-5
  // but ends at 03:59:59Z under UTC-4, so one fixed offset for both ends would give a wrong range.
  expect(listRequests(platform).map(({ query }) => [query.startDate, query.endDate])).toEqual([
    ['2027-03-01T05:00:00Z', '2027-04-01T03:59:59Z'],
  ]);
  await expectAccessible(page);

  await page.locator('#timezone').selectOption('Asia/Kolkata');
  // India keeps one offset all year, so the two days part here: 15:00Z becomes 20:30 and 14:00Z
  // becomes 19:30.
  await expect(entries(page, 'Dose')).toHaveText([dose('8:30p - 9:30p'), dose('7:30p - 8:30p')]);
  // This is polled because the entries may be converted before the new request is recorded.
  // Midnight of 1 March in India is 18:30Z on the day before.
  await expect
    .poll(() => listRequests(platform).at(-1)?.query.startDate)
    .toBe('2027-02-28T18:30:00Z');

  await button(page, 'Week').click();
  await button(page, 'Set as default view').click();
  await answerAlert(page, 'Set as default view');
  await expectToast(page, 'Your default view is saved.');
  await page.reload();
  await expect(button(page, 'Week')).toHaveAttribute('aria-pressed', 'true');
  await expect(page.locator('#timezone')).toHaveValue('Asia/Kolkata');
  // The week of 10 March holds the visit of the 8th but not that of the 15th, so the click finds a
  // single entry. In month view it would match two and fail.
  await entries(page, 'Dose').click();
  await expect(page.locator('app-view-modify-event')).toContainText(/03-08-2027.*8:30 PM.*9:30 PM/);
  // Its own page shows another hour.
  await expect(page.locator('app-view-modify-event h2')).toContainText('India Time');
  await expectAccessible(page);
});

test('a slow calendar shows its visits also to who has gone on without waiting', async ({
  page,
  platform,
}) => {
  addVisit(platform.world, { title: 'Dose', start: '2027-03-12T09:00' });
  const slow = platform.faults.hold('GET visits');
  await openCalendar(page, platform, 'nurse');
  await goOnWithout(page, slow);
  await expect(page.locator('app-loader .veil')).toHaveCount(0);
  // The held answer is let go only after the veil has left. The entry must therefore come from an
  // answer that nobody was waiting for any more.
  slow.end();
  await expect(entries(page, 'Dose')).toBeVisible();
  await expectNoToast(page);
});

test('a visit that others have moved moves in the open calendar', async ({ page, platform }) => {
  const visit = addVisit(platform.world, { title: 'Dose', start: '2027-03-10T09:00' });
  addVisit(platform.world, { title: 'Lab draw', start: '2027-03-12T09:00' });
  await openCalendar(page, platform, 'nurse');
  await expect(entries(page, 'Dose')).toContainText('9a - 10a');
  // A push reaches only sockets that have joined. Without this wait the announcement could go out
  // before the nurse's page listens, and the entry would stay where it was.
  await platform.sockets.untilJoined(platform.account('nurse'));

  // `visit` is the platform's own record and is changed in place below, so the old times need a
  // copy to be announced beside the new ones.
  const before = { ...visit };
  Object.assign(visit, { start: '2027-03-11T15:00', end: '2027-03-11T16:00' });
  announceVisit(platform, platform.account('scheduler'), visit, before);
  await expect(entries(page, 'Dose')).toContainText('3p - 4p');

  // Nothing announces this change. Only a fresh request, set off by the page becoming visible, can
  // bring the new end, and the redraw must leave the focus on the entry.
  visit.end = '2027-03-11T17:00';
  await entries(page, 'Dose').focus();
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(entries(page, 'Dose')).toContainText('3p - 5p');
  await expect(entries(page, 'Dose')).toBeFocused();

  visit.end = '2027-03-11T18:00';
  await entries(page, 'Lab draw').focus();
  // This change is not announced either, so it has to arrive by what the page loads once its
  // connection is lost. The focus now rests on an entry that did not change.
  platform.sockets.drop();
  await expect(entries(page, 'Dose')).toContainText('3p - 6p');
  await expect(entries(page, 'Lab draw')).toBeFocused();
});

test('a crowded day counts and lists all of its visits', async ({ page, platform }) => {
  // Adds one visit at the given hour and returns the pattern that its entry must match, so
  // `titles` grows in step with the world.
  const plan = (hour: number) => {
    addVisit(platform.world, { title: `At ${hour}`, start: `2027-03-10T${hour}:00` });
    return new RegExp(`At ${hour}`);
  };
  const titles = [10, 11, 12, 13, 14].map(plan);
  await openCalendar(page, platform, 'nurse');
  // The month has room for two entries in a day and counts the rest: five visits give +3, and the
  // sixth, added below, makes it +4.
  await expect(entries(page)).toHaveText(titles.slice(0, 2));
  const more = page.locator('.calendar-more');
  await expect(more).toHaveText('+3');
  titles.push(plan(15));
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(more).toHaveText('+4');

  // Without an answer the day has only what the month was given.
  const outage = platform.faults.fail(ApiEndpoints.visits, 500);
  // The day view's own request fails, yet the six visits from the last month answer are listed,
  // including the four that the month kept behind its count.
  await button(page, 'Day').click();
  await expect(entries(page)).toHaveText(titles);
  await expect(page.locator('app-load-failure')).toBeVisible();
  // Ended before the month is opened again, so that its request succeeds and the failure notice
  // has a reason to go.
  outage.end();

  await button(page, 'Month').click();
  await expect(page.locator('app-load-failure')).toHaveCount(0);
  await more.click();
  await expect(page.locator('.calendar-more-list .calendar-entry')).toHaveText(titles);
  await expect(more).toHaveText('+4');
  // Going back closes the list and leaves the calendar open, which the two remaining entries
  // confirm.
  await page.goBack();
  await expect(page.locator('.calendar-more-list')).toHaveCount(0);
  await expect(entries(page)).toHaveCount(2);
});

test("a patient's tap on a day shows its visits in the page's own type", async ({
  page,
  platform,
}) => {
  addVisit(platform.world, { title: 'Dressing', start: '2027-03-11T10:30' });
  await openCalendar(page, platform, 'patient');
  const text = entries(page, 'Dressing').locator('span').first();
  const size = () => text.evaluate((shown) => parseFloat(getComputedStyle(shown).fontSize));
  await expect.poll(size).toBeGreaterThanOrEqual(12);
  // The tap lands six pixels in from the corner, to hit the day itself and not the entry inside
  // it.
  await page
    .locator('[data-date="2027-03-11"]')
    .last()
    .click({ position: { x: 6, y: 6 } });
  await expect(page.getByRole('heading', { name: 'March 11, 2027' })).toBeVisible();
  await entries(page, 'Dressing').click();
  await expect(page.locator('app-view-modify-event h2')).toContainText(
    /Thursday, March 11, 10:30 AM – \d/,
  );
});

test('in large text the last day of a month lists its visits, and no button is cut', async ({
  page,
  platform,
}) => {
  // Each of the six visits falls on Wednesday 31 March and once more on 7 April, so the series
  // runs on past the month that is shown. Staff 35 makes them the scheduler's own, which is what
  // the calendar lists at first.
  const repeat = { type: 'weekly', interval: 1, until: '2027-04-07' } as const;
  for (const hour of [10, 11, 12, 13, 14, 15]) {
    addVisit(platform.world, { start: `2027-03-31T${hour}:00`, staffIds: [35], repeat });
  }
  await doubleText(page);
  await openCalendar(page, platform, 'scheduler');
  await expect(page.locator('.calendar-day-name').first()).toHaveCSS('font-size', '28px');
  // Its day has room for the hour alone.
  await expect(entries(page).first()).toHaveAccessibleName(/Maria Santos/);
  await page.locator('.calendar-more').click();
  const list = page.locator('.calendar-more-list');
  // Index 5 is the last of the six. It need only be attached, as the list may scroll, but the list
  // itself has to fit the screen entirely.
  const lastEntry = list.locator('.calendar-entry').nth(5);
  await expect(lastEntry).toBeAttached();
  await expect(list).toBeInViewport({ ratio: 1 });
  await lastEntry.click();

  const details = page.locator('app-view-modify-event');
  await button(details, 'Edit').click();
  for (const name of ['Close', 'Edit this visit', 'Edit the series', 'View']) {
    await expect(button(details, name)).toBeInViewport({ ratio: 1 });
  }
  await button(details, 'Close').click();
  await page.locator('#show-filter').click();
  await page.locator('#staff-clinician').click();
  await expect(page.locator('app-picker #done')).toBeInViewport({ ratio: 1 });
});

test('a week shows its visits, side by side where they can be read', async ({ page, platform }) => {
  for (const title of ['First', 'Second', 'Third']) {
    addVisit(platform.world, { title, start: '2027-03-10T19:00' });
  }
  // A visit of half an hour is the hard case for the text check below, as its entry is lower than
  // that of a full hour.
  const halfHour = { start: '2027-03-11T20:00', end: '2027-03-11T20:30' };
  addVisit(platform.world, { title: 'Alone', ...halfHour });
  addVisit(platform.world, { title: 'Night', start: '2027-03-09T03:00' });
  await openCalendar(page, platform, 'nurse');
  await button(page, 'Week').click();
  const more = page.locator('.calendar-more');
  // Three visits share 19:00 on the 10th. The wide grid shows two of them side by side and counts
  // one; the narrow grid shows one and counts two. The second pass leaves the narrow width in
  // place for the steps after the loop.
  for (const [width, shown, hidden] of [
    [1280, [/Night/, /First/, /Second/, /Alone/], '+1'],
    [390, [/Night/, /First/, /Alone/], '+2'],
  ] as const) {
    await page.setViewportSize({ width, height: 844 });
    // `as const` makes the list a readonly tuple, and the spread turns it into the plain array
    // that `toHaveText` accepts.
    await expect(entries(page)).toHaveText([...shown]);
    await expect(more).toHaveText(hidden);
    // The page opens at the evening's visits, not at the one in the night.
    const alone = entries(page, 'Alone');
    await expect(alone).toBeInViewport();
    // However short it is, its text begins with the time. The grid draws it anew in each width.
    const roomAboveText = () =>
      alone.evaluate((entry) => {
        const text = entry.querySelector('.calendar-entry-text')!;
        return text.getBoundingClientRect().top - entry.getBoundingClientRect().top;
      });
    // A value of zero or less would mean that the text starts at or above the top edge of its
    // entry, where the time would be cut. Polling waits for the grid to settle after the resize.
    await expect.poll(roomAboveText).toBeGreaterThan(0);
    await expect(page.locator('#timezone')).toBeInViewport();
  }
  await expectAccessible(page);
  await more.click();
  await page.locator('.calendar-more-list .calendar-entry', { hasText: 'Third' }).click();
  await expect(page.locator('app-view-modify-event')).toContainText('Third');
});

test('a late zone list converts what is shown, also in the repeated hour', async ({
  page,
  platform,
}) => {
  // Half an hour in Phoenix, whose clocks never change, while Chicago's go back.
  const times = { start: '2027-11-06T23:45', end: '2027-11-07T00:15' };
  // 23:45 to 00:15 in Phoenix is 06:45Z to 07:15Z. Chicago's clocks go back at 07:00Z, in the
  // middle of the visit.
  addVisit(platform.world, { ...times, timeZone: 'America/Phoenix' });
  const zones = platform.faults.hold('get-timezones-with-dst.php');
  const time = { timeZone: 'America/Winnipeg', now: '2027-11-03T15:00:00Z' };
  await openCalendar(page, platform, 'patient', time);
  // While the zone list is held, the calendar uses New York time. Its clocks went back at 06:00Z,
  // so the visit reads as a plain half hour, 1:45 to 2:15.
  await expect(entries(page)).toContainText('1:45a - 2:15a');

  zones.end();
  // The device's Winnipeg is matched to the listed zone with the same clocks. There 06:45Z is 1:45
  // before the change and 07:15Z is 1:15 after it, so the end reads earlier than the start.
  await expect(page.locator('#timezone')).toHaveValue('America/Chicago');
  await entries(page, '1:45a - 1:15a').click();
  await expect(page.locator('app-view-modify-event')).toContainText(/1:45 AM.*1:15 AM/);
  await expect(button(page, 'Edit')).toHaveCount(0);
  await expect(page.locator('#show-filter')).toHaveCount(0);
  // That zone's month begins an hour later.
  const begins = ['2027-11-01T04:00:00Z', '2027-11-01T05:00:00Z'];
  await expect
    .poll(() => listRequests(platform).map(({ query }) => query.startDate))
    .toEqual(begins);

  // The next calendar knows the zone from the start, and asks for its days.
  await button(page, 'Close').click();
  await button(page, 'Back').click();
  await page.locator('app-home #schedule-center').click();
  // Two requests came from the first calendar, one for each zone. A single further one shows that
  // the new calendar did not begin in New York time again.
  await expect.poll(() => listRequests(platform).length).toBe(3);
  expect(listRequests(platform)[2].query.startDate).toBe(begins[1]);
});

test("the last evening of a month stays on the device's day, and an hour is planned as tapped", async ({
  page,
  platform,
}) => {
  const timeZone = 'America/Los_Angeles';
  // 22:00 in Los Angeles is 06:00Z on 1 January, which is already the next year in New York and in
  // India.
  addVisit(platform.world, { title: 'Late', start: '2026-12-31T22:00', timeZone, staffIds: [35] });
  const zones = platform.faults.hold('get-timezones-with-dst.php');
  // It is 9:30 PM there, and already January at the site.
  await openCalendar(page, platform, 'scheduler', { timeZone, now: '2027-01-01T05:30:00Z' });
  const title = page.locator('.calendar-steps h2');
  await expect(title).toHaveText('December 2026');
  await expect.poll(() => listRequests(platform).length).toBe(1);
  zones.end();
  await expect(entries(page, 'Late')).toContainText('10p - 11p');
  await expect(title).toHaveText('December 2026');

  await page.locator('#timezone').selectOption('Asia/Kolkata');
  await button(page, 'Week').click();
  // 06:00Z is 11:30 on 1 January in India. The week begins on Sunday 27 December there, and that
  // midnight is 18:30Z on the 26th.
  await expect(entries(page, 'Late')).toContainText('11:30a - 12:30p');
  // The week's own answer scrolls to the hours of its visits.
  await expect
    .poll(() => listRequests(platform).at(-1)?.query.startDate)
    .toBe('2026-12-26T18:30:00Z');
  await expect(page.locator('app-loader .veil')).toHaveCount(0);
  const hour = page.locator('app-calendar').getByText('9am', { exact: true });
  await hour.scrollIntoViewIfNeeded();
  // Both boxes are measured after the scroll, since scrolling moves them. The hour label gives the
  // height and the entry gives the column, so the tap lands at 9:00 on 1 January in India.
  const [row, day] = [await hour.boundingBox(), await entries(page, 'Late').boundingBox()];
  await page.mouse.click(day!.x + 20, row!.y + 4);
  // That tap is 03:30Z, or 22:30 on 31 December in New York, where the form starts. Choosing
  // Chicago keeps the moment and shows it as 21:30, so the zone must not be taken as a new reading
  // of the same digits.
  await expect(page.getByLabel('Time zone')).toHaveValue('America/New_York');
  await expect(button(page, /^Start date/)).toContainText('12/31/2026');
  await page.getByLabel('Time zone').selectOption('America/Chicago');
  await expect(button(page, /^Start time/)).toContainText('09:30 PM');

  await page.getByLabel('Visit title').fill('New');
  await pick(page, 'Patient', 'Maria Santos');
  await pick(page, 'Therapy type', 'Anti-infective');
  // The lookahead keeps this label from also matching the therapy type field.
  await pick(page, 'Therapy(?! type)', 'Vancomycin');
  await pickStaff(page, 'Ann Lee');
  await button(page, 'Send').click();
  await answerAlert(page, 'Send');
  // January has begun where the calendar looks.
  await button(page, 'Day').click();
  await expect(title).toHaveText('January 1, 2027');
  await expect(entries(page, 'New')).toContainText('9a - 10:30a');
});

test('a late answer does not replace a newer one', async ({ page, platform }) => {
  addVisit(platform.world, { title: 'Of a colleague', start: '2027-03-02T09:00' });
  addVisit(platform.world, { title: 'Own', start: '2027-03-03T09:00', staffIds: [35] });
  await openCalendar(page, platform, 'scheduler');
  await expect(entries(page)).toHaveText([/Own/]);

  // The handler neither answers nor continues the request, so it stays open until the page itself
  // calls it off.
  await page.route(/calendarType=allVisit/, () => undefined);
  // Both waits start before the click, as an event that fires earlier than its listener would be
  // missed.
  const dropped = page.waitForEvent('requestfailed', (call) => call.url().includes('=allVisit'));
  const asked = page.waitForRequest(/calendarType=allVisit/);
  await page.locator('#all-visits-button').click();
  await asked;
  // The busy overlay keeps the pointer away, but not the keyboard.
  await page.locator('#my-visits-button').dispatchEvent('click');
  await dropped;
  await expect(entries(page)).toHaveText([/Own/]);
});

test('a list that fails says so above the entries that stay, and can be tried again', async ({
  page,
  platform,
}) => {
  addVisit(platform.world, { title: 'Own', start: '2027-03-03T09:00', staffIds: [35] });
  addVisit(platform.world, { title: 'Of a colleague', start: '2027-03-04T09:00' });
  await openCalendar(page, platform, 'scheduler');
  await expect(entries(page)).toHaveText([/Own/]);

  const outage = platform.faults.fail(ApiEndpoints.visits, 500);
  await page.locator('#all-visits-button').click();
  const failure = page.locator('app-load-failure');
  await expect(failure).toContainText("We couldn't load the visits.");
  await expect(entries(page)).toHaveText([/Own/]);

  outage.end();
  // The retry has to repeat the choice that failed, all visits, and not the list whose entries are
  // still on screen.
  await button(failure, 'Try again').click();
  await expect(entries(page)).toHaveText([/Own/, /Of a colleague/]);
  await expect(failure).toHaveCount(0);

  const lost = platform.faults.fail(ApiEndpoints.visits, 503);
  await page.locator('#my-visits-button').click();
  await expect(failure).toBeVisible();
  lost.end();
  // No button is pressed this time: the browser's `online` event alone must make the calendar ask
  // again.
  await page.evaluate(() => dispatchEvent(new Event('online')));
  await expect(failure).toHaveCount(0);
  await expect(entries(page)).toHaveText([/Own/]);
  await page.locator('#all-visits-button').click();
  await expect(entries(page)).toHaveCount(2);

  // An answer with status 200 can still be a refusal. It has to count as a failure and leave both
  // entries standing, not empty the list.
  platform.faults.fail(ApiEndpoints.visits, 200, { success: false });
  await page.locator('#my-visits-button').click();
  await expect(failure).toBeVisible();
  await expect(entries(page)).toHaveCount(2);
});
