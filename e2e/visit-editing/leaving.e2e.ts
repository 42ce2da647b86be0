/*
 * Checks when the visit form and the availability form ask about unsaved input before the page is
 * left, and when they must not. `expectKept` is used where input differs from what is stored,
 * `leaveUnasked` where nothing does. Each test begins with no visits and a fixed clock, places
 * what it needs in `platform.world`, and then works through the page. Saves that fail, a visit
 * that is started and a swipe that is given up come in between, because each of them could upset
 * what the form takes for unsaved.
 */
import { addVisit } from '../../local-platform/areas/visits/visits';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { answerAlert, closeMessage } from '../support/alerts';
import { button } from '../support/controls';
import { setDeviceTime } from '../support/device-time';
import { breakOffSwipeBack } from '../support/finger';
import { Phone } from '../support/phone';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import { expectKept, leaveUnasked } from '../support/unsaved-input';
import { edit, fillNewVisit, openCalendar, pickStaff } from './visit-page';

const calendar = '/schedule-center/visits';

test.beforeEach(async ({ page, platform }) => {
  // Denver is at UTC-7 on that day, so the device shows 10:10 in the morning, and the visits that
  // the tests store for 13:00 are still to come.
  platform.world.visits = [];
  await setDeviceTime(page, { timeZone: 'America/Denver', now: '2027-03-10T10:10:00-07:00' });
});

test('every way off a half-filled visit asks once, and none off an untouched or saved one', async ({
  page,
  platform,
}) => {
  const title = page.getByLabel('Visit title');
  await openCalendar(page, platform, 'scheduler');
  await button(page, 'Create visit').click();
  await expect(title).toBeVisible();
  await leaveUnasked(page, 'back', calendar);

  await fillNewVisit(page, 'Lab draw');
  await expectKept(page, ['back', 'arrow', 'menu']);
  await expect(title).toHaveValue('Lab draw');

  // The endpoint fails until `outage.end()`. A failed save must leave the input counted as
  // unsaved, so the arrow still has to ask. The second save goes through and leads to the calendar
  // with no alert to answer.
  const outage = platform.faults.fail(ApiEndpoints.manageVisit, 500);
  await button(page, 'Save as draft').click();
  await closeMessage(page, "We couldn't save the draft.");
  await expectKept(page, ['arrow']);
  outage.end();
  await button(page, 'Save as draft').click();
  await closeMessage(page, 'The draft is saved.');
  await expect(page).toHaveURL(calendar);

  // Input that was given up must be gone: the form opened next has to begin with an empty title,
  // not with 'Second'.
  await button(page, 'Create visit').click();
  await title.fill('Second');
  await button(page.locator('app-create-visit'), 'Back').click();
  await answerAlert(page, 'Leave without saving');
  await expect(page).toHaveURL(calendar);
  await button(page, 'Create visit').click();
  await expect(title).toHaveValue('');
});

test('a stored visit asks only for what differs, and keeps it when the visit begins', async ({
  page,
  platform,
}) => {
  addVisit(platform.world, { title: 'Dressing', start: '2027-03-10T13:00', staffIds: [34] });
  await openCalendar(page, platform, 'scheduler');
  await edit(page, 'Dressing');
  // Ann Lee, id 34, is on the stored visit already, so the first pick takes her off and the second
  // puts her back. With the old title restored as well, the form equals what is stored, and the
  // arrow must not ask.
  await page.getByLabel('Visit title').fill('Dressing change');
  await pickStaff(page, 'Ann Lee');
  await page.getByLabel('Visit title').fill('Dressing');
  await pickStaff(page, 'Ann Lee');
  await leaveUnasked(page, 'arrow', calendar);

  await edit(page, 'Dressing');
  await page.getByLabel('Visit details').fill('Left arm');
  // The visit begins while its details are still unsaved. The missing position is reported without
  // stopping the start, 'Left arm' must survive the change of state, and the arrow must still ask.
  await button(page, 'Start visit').click();
  await answerAlert(page, 'Start visit');
  await expect(page.getByText("We can't tell where you are")).toBeVisible();
  await expect(button(page, 'Stop visit')).toBeVisible();
  await expect(page.getByLabel('Visit details')).toHaveValue('Left arm');
  await expectKept(page, ['arrow']);
});

test('an availability asks by its arrow, its Cancel and Back alike', async ({ page, platform }) => {
  const manage = '/schedule-center/manage';
  // A locator is looked up anew at each use, so this one serves both openings of the form.
  const cancel = button(page.locator('app-create'), 'Cancel');
  await openSignedIn(page, platform, 'nurse', manage);
  await button(page, 'Add availability').click();
  await cancel.click();
  await expect(page).toHaveURL(manage);

  await button(page, 'Add availability').click();
  await page.getByLabel('Availability type').selectOption('Unavailable');
  await page.getByLabel('Reason').fill('Course');
  await expectKept(page, ['back', 'arrow', 'menu']);
  await cancel.click();
  await answerAlert(page, 'Keep editing');
  await expect(page.getByLabel('Reason')).toHaveValue('Course');
  await button(page, 'Save').click();
  await closeMessage(page, 'The availability is saved.');
  await expect(page).toHaveURL(manage);
});

test.describe('on an iPhone', () => {
  test.use({ hasTouch: true, isMobile: true });

  test('a swipe back that is broken off keeps no page from saving', async ({ page, platform }) => {
    // The returned record is read again after the update, so the last check relies on the platform
    // changing this same object.
    const visit = addVisit(platform.world, {
      ...{ title: 'Dressing', start: '2027-03-10T13:00' },
      ...{ therapyTypeId: 651, therapyId: 662 },
    });
    platform.world.availability = [];
    await Phone.hold(page, 'ios');
    await openCalendar(page, platform, 'scheduler');
    await edit(page, 'Dressing');
    // The way back is begun and given up. Update must afterwards still store the title and lead to
    // the calendar.
    await breakOffSwipeBack(page);
    await page.getByLabel('Visit title').fill('Dressing change');
    await button(page, 'Update').click();
    await closeMessage(page, 'The visit is updated.');
    await expect(page).toHaveURL(calendar);
    expect(visit.title).toBe('Dressing change');

    await openSignedIn(page, platform, 'nurse', '/schedule-center/manage');
    await button(page, 'Add availability').click();
    // Waits for the form, or the swipe could begin while the page before it is still shown.
    await expect(page.getByLabel('Availability type')).toBeVisible();
    await breakOffSwipeBack(page);
    await button(page, 'Save').click();
    await closeMessage(page, 'The availability is saved.');
    await expect(page).toHaveURL('/schedule-center/manage');
  });
});
