/*
 * Checks how a scheduler finds staff for a new visit, through the list and the calendar of who is
 * available and the filter over them, up to the assignment. Availability is placed in
 * `platform.world` before the page is opened. On the way one request is held back and another made
 * to fail, to show that the list neither waits for other visits nor mixes the data of two days.
 */
import { addAvailability } from '../../local-platform/areas/availability/blocks';
import { addVisit } from '../../local-platform/areas/visits/visits';
import { expectAccessible } from '../support/accessibility';
import { pickDaysOfMonth } from '../support/date-picker';
import { setDeviceTime } from '../support/device-time';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import { expectToast } from '../support/toasts';

test('the scheduler finds who is free, and assigns her', async ({ page, platform }) => {
  const { world } = platform;
  world.availability = [];
  const start = '2027-03-02T08:00';
  // Eight in Chicago is nine in New York, where the device is, so the card must say 9:00 AM. No
  // end is given; the checks below expect eight hours, which makes 5:00 PM here and 4:00 PM for
  // Ruth Varga.
  addAvailability(world, { staffId: 38, start, timeZone: 'America/Chicago' });
  for (const day of ['02', '03']) {
    addVisit(world, { staffIds: [38], start: `2027-03-${day}T10:45` });
  }
  addAvailability(world, { staffId: 36, start, kind: 'oncall' });
  // Ann Lee must stay out of the view: the filter offers two kinds, and the calendar is searched
  // for her name.
  addAvailability(world, { staffId: 34, start, kind: 'unavailable', reason: 'Leave' });
  await setDeviceTime(page, { timeZone: 'America/New_York', now: '2027-03-02T10:10:00-05:00' });
  await openSignedIn(page, platform, 'scheduler', '/schedule-center/visits/create-visit');

  const view = page.locator('app-view-availability-calendar');
  const filter = page.locator('app-view-availability-filter');
  const cards = view.getByRole('listitem');
  const openView = () => page.getByRole('button', { name: 'See who is available' }).click();

  // Nobody has to wait for what others have planned.
  const slow = platform.faults.hold('GET visits');
  // The card must appear while the visits are still held back. With no patient chosen, a click on
  // it brings the toast and no assignment.
  await openView();
  await cards.first().click();
  await expectToast(page, 'patient first');
  slow.end();
  // An array of one demands exactly one card, so nobody on call may be listed yet.
  await expect(cards).toHaveText([
    /Priya Nair.*Nurse · Available · Mar 2, 9:00 AM.*another visit then, 10:45 AM/,
  ]);
  await expectAccessible(page);

  await view.getByRole('button', { name: 'Filter' }).click();
  await expect(filter).toContainText(/03\/02\/2027.*10:30 AM/);
  await filter.locator('#filter-availability').click();
  const kinds = page.locator('app-advanced-select');
  await expect(kinds.getByRole('checkbox')).toHaveCount(2);
  await kinds.getByLabel('On call').check();
  await kinds.getByRole('button', { name: 'Done' }).click();
  // The filter has a Done of its own, so the selection must be closed before that one is clicked.
  await expect(kinds).toHaveCount(0);
  await expectAccessible(page);
  await filter.getByRole('button', { name: 'Done' }).click();
  await expect(cards).toHaveText([/Ruth Varga/]);

  await view.getByRole('button', { name: 'Filter' }).click();
  await filter.getByRole('button', { name: 'Reset' }).click();
  await filter.getByRole('button', { name: 'Back' }).click();
  await view.getByRole('tab', { name: 'Calendar' }).click();
  await view.getByText('Ruth Varga: On call').click();
  const details = page.locator('app-event-details');
  await expect(details).toContainText('4:00 PM');
  await expect(details.getByRole('button')).toHaveText(['Close']);
  await details.getByRole('button').click();
  await expect(view.getByText('Ann Lee')).toHaveCount(0);
  await view.getByRole('button', { name: 'Back' }).click();

  await page
    .getByRole('button', { name: /^Patient/ })
    .first()
    .click();
  await page.locator('app-patient-filter').getByText('Maria Santos').click();
  await openView();
  await expect(cards).toContainText('another visit');
  await view.getByRole('button', { name: 'Filter' }).click();
  await pickDaysOfMonth(filter.getByRole('button', { name: /^Starts on/ }), 3);
  // The list stays that of the day before, to which the visits of the new day don't belong.
  platform.faults.fail('GET availability', 500);
  // Counted before Done is clicked, so `at(lists)` is the first request for visits after it.
  // Without waiting for its 200, the check of the card could pass before the new day's visits had
  // come.
  const lists = platform.received('GET visits').length;
  await filter.getByRole('button', { name: 'Done' }).click();
  await expect.poll(() => platform.received('GET visits').at(lists)?.status).toBe(200);
  await expect(view.getByRole('button', { name: 'Try again' })).toBeVisible();
  // The `$` allows nothing after the time: Priya's visit on the 3rd must not be noted on her card
  // for the 2nd.
  await expect(cards).toHaveText([/Mar 2, 5:00 PM$/]);
  await cards.getByText('Priya Nair').click();
  await expect(page.getByRole('button', { name: /^Assigned to/i })).toContainText('Priya Nair');
});

test('who is available next month is found in the calendar, too', async ({ page, platform }) => {
  platform.world.availability = [];
  addAvailability(platform.world, { staffId: 38, start: '2027-04-01T00:00' });
  // The device is still in March for twenty minutes, yet the calendar must open on April without a
  // step forward.
  await setDeviceTime(page, { timeZone: 'America/New_York', now: '2027-03-31T23:40:00-04:00' });
  await openSignedIn(page, platform, 'scheduler', '/schedule-center/visits/create-visit');
  await page.getByRole('button', { name: 'See who is available' }).click();
  await page.getByRole('tab', { name: 'Calendar' }).click();
  await expect(page.getByRole('heading', { name: 'April 2027' })).toBeVisible();
  await expect(page.getByText('Priya Nair: Available')).toBeVisible();
});
