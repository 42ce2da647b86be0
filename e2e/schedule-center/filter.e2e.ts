/*
 * Sets the calendar's filter through its pickers and follows it through the requests, a reload and
 * a visit opened and left again. A second test works on the picker alone, with a search, a failed
 * page and rows that load as they are scrolled to. Both read the outcome on screen, and the first
 * also compares it with the last list request.
 */
import { addVisit } from '../../local-platform/areas/visits/visits';
import { addStaff } from '../../local-platform/world/builders';
import { VisitType } from '../../src/app/core/constants/visit-schedule-constants';
import { expectAccessible } from '../support/accessibility';
import { button } from '../support/controls';
import { expect, test } from '../support/test';
import { filterNotice } from '../support/toasts';
import { entries, listRequests, openCalendar, viewVisit } from './calendar-page';

test.beforeEach(({ platform }) => {
  platform.world.visits = [];
});

test('a scheduler filters all visits, and the filter is kept for them alone', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  // The two chair visits share type, place and staff and differ in the chair, so the filter has to
  // use the chair to tell them apart.
  const atChair = { typeId: VisitType.AIC, locationId: 601, staffIds: [38] };
  addVisit(world, { ...atChair, title: 'Wanted', start: '2027-03-02T09:00', chairId: 612 });
  addVisit(world, { ...atChair, title: 'Other chair', start: '2027-03-03T09:00', chairId: 611 });
  addVisit(world, { title: 'At home', start: '2027-03-04T09:00' });
  await openCalendar(page, platform, 'scheduler');
  await page.locator('#all-visits-button').click();
  await expect(entries(page)).toHaveCount(3);

  const picker = page.locator('app-picker');
  // The field must be open before anything can be chosen, so the choice is passed as a function
  // and run after the click. Waiting for the picker to go keeps the next field's click from
  // meeting it.
  const pick = async (field: string, choose: () => Promise<void>) => {
    await page.locator(field).click();
    await choose();
    await expect(picker).toHaveCount(0);
  };
  const tick = (name: string) => async () => {
    await picker.getByLabel(name).check();
    await expectAccessible(page);
    await picker.locator('#done').click();
  };
  await page.locator('#show-filter').click();
  await pick('#staff-clinician', tick('Priya Nair'));
  await pick('#patient', async () => {
    await picker.getByRole('searchbox').fill('santos');
    await picker.locator('#search').click();
    await picker.getByRole('button', { name: /^Maria Santos/ }).click();
  });
  await pick('#visit-type-location', () => picker.getByText('Harbour Street Infusion').click());
  await pick('#visit-chair', tick('Chair 2'));
  await expectAccessible(page);
  await button(page, 'Done').click();

  await expect(entries(page)).toHaveText([/Wanted/]);
  // The names picked above reach the server as ids, and as strings because they travel in the
  // query.
  const filter = { staffId: '38', patientId: '61', visitTypeLocation: '601', visitChair: '612' };
  expect(listRequests(platform).at(-1)?.query).toMatchObject({
    ...filter,
    calendarType: 'allVisit',
  });

  await page.reload();
  // A reload starts with the scheduler's own visits, and their request carries none of the filter.
  // Choosing all visits brings it back.
  await expect.poll(() => listRequests(platform).at(-1)?.query.calendarType).toBe('myVisit');
  expect(listRequests(platform).at(-1)?.query).toMatchObject({ staffId: '', visitChair: '' });
  await page.locator('#all-visits-button').click();
  await expect(entries(page)).toHaveText([/Wanted/]);
  await expect(filterNotice(page)).toHaveCount(1);
  // What lies below it can be scrolled above it.
  await expect(page.locator('app-visits ion-content')).toHaveCSS('--padding-bottom', '6.5rem');

  await viewVisit(page, 'Wanted');
  // The count is taken before going back. Otherwise the last request could still be the old one,
  // which has the same filter and would pass too early.
  const asked = listRequests(platform).length;
  await page.goBack();
  await expect.poll(() => listRequests(platform).length).toBeGreaterThan(asked);
  expect(listRequests(platform).at(-1)?.query).toMatchObject(filter);
  await expect(page.locator('#show-filter')).toHaveText('Filter is on');
  await expect(filterNotice(page)).toHaveCount(1);
});

test('a picker pages again after a search, and offers to retry a failed page', async ({
  page,
  platform,
}) => {
  // This adds 45 people, No10 to No54. They fill two pages of twenty and a last one of five.
  for (let number = 10; number < 55; number++) {
    addStaff(platform.world, { firstName: 'Temp', lastName: `No${number}` });
  }
  await openCalendar(page, platform, 'scheduler', { path: '/schedule-center/filter' });
  const picker = page.locator('app-picker');
  const rows = picker.locator('.row');
  const search = async (text: string) => {
    await picker.getByRole('searchbox').fill(text);
    await picker.locator('#search').click();
  };
  // A result of one row ends the paging, so the next search shows whether it starts again.
  await search('No54');
  await expect(rows).toHaveCount(1);

  const failure = platform.faults.fail('userList', 500);
  await search('Temp No');
  const retry = picker.getByRole('button', { name: 'Try again' });
  await expect(retry).toBeVisible();
  failure.end();
  await retry.click();
  await rows.nth(19).waitFor();
  // The hold is in place before the scroll that asks for the next page, which keeps that request
  // open while the veil is checked.
  const nextPage = platform.faults.hold('userList');
  await rows.last().scrollIntoViewIfNeeded();
  await nextPage.hasArrived;
  // It would catch the tap on a row.
  await expect(page.locator('app-loader .veil')).toHaveCount(0);
  nextPage.end();
  // Scrolling to the last loaded row must bring the one after it: row 20 loads the second page and
  // row 40 the third.
  for (const count of [20, 40]) {
    await rows.nth(count - 1).scrollIntoViewIfNeeded();
    await rows.nth(count).waitFor();
  }
  await expect(rows).toHaveCount(45);
});
