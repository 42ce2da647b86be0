/*
 * Plays the booking of a visit from the details form through the emailed code, the choice of day
 * and slot and the summary to the confirmation, and then the ways in which it can go astray. The
 * tests share the helpers for the steps and the platform fixture, which they use in three ways:
 * they change its world and settings, let chosen calls fail or hang, and read back which requests
 * it received. A fault stays in force until its end() is called, so the place of that call decides
 * which attempt succeeds. Where a device time is set, that happens before the page loads.
 */
import { hangUp } from '../../local-platform/server/faults';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { anotherPage } from '../chat-room/room-page';
import { expectAccessible } from '../support/accessibility';
import { closeMessage, untilMessagesCanShow } from '../support/alerts';
import { button, chooseCountry, goOnWithout } from '../support/controls';
import { openDatePicker, pickDaysOfMonth } from '../support/date-picker';
import { setDeviceTime } from '../support/device-time';
import { doubleText, findBrokenWords } from '../support/large-text';
import { lastCode } from '../support/sign-in';
import { expect, test } from '../support/test';
import { expectKept } from '../support/unsaved-input';
import {
  askForCode,
  bookedVisits,
  chooseDay,
  fillDetails,
  openEveryDay,
  passCodeStep,
  reachSlots,
  robotBox,
  start,
  verify,
} from './booking-steps';

// Runs ahead of each test here, so a test that needs other working days sets them in its own body,
// as the one about Thursday does.
test.beforeEach(({ platform }) => openEveryDay(platform));

test('a phone number is sent whole, in the country that holds by then', async ({
  page,
  platform,
}) => {
  await page.goto(start);
  await fillDetails(page, 'nora@mail.test');
  for (const [typed, country, phoneNumber, countryCode] of [
    ['(212) 555-0177', undefined, '2125550177', '+1'],
    ['1 (212) 555-0178', undefined, '2125550178', '+1'],
    ['13800138000', 'China', '13800138000', '+86'],
  ]) {
    // Emptying the field removes the number of the previous round and also puts the focus there.
    // The text inserted next goes to whatever has the focus.
    await page.locator('#booking-phone').fill('');
    // As a paste does it, and unlike `fill`, it keeps to the length that a field allows.
    await page.keyboard.insertText(typed!);
    // The country is changed after the number was typed, so the number has to be read by the
    // country that holds on submitting. Under +1 the leading 1 of '1 (212) 555-0178' is dropped as
    // the country code, while '13800138000' keeps its 1 under +86.
    if (country) await chooseCountry(page, country);
    await askForCode(page);
    // Requests of earlier rounds stay on record, so the last one is compared.
    expect(platform.received(ApiEndpoints.otpSendUrl).at(-1)?.body).toMatchObject({
      ...{ phoneNumber, countryCode },
    });
    await button(page, 'Go back').click();
    // The next round types into the form behind the modal, so the modal has to be gone first.
    await expect(page.locator('ion-modal')).toBeHidden();
  }
});

test('somebody without an account books a visit', async ({ page, platform }) => {
  // The listener is in place before the first page loads, because a worker that started earlier
  // would go unnoticed. The list must still be empty when the slots are shown.
  const readers: string[] = [];
  page.on('worker', (worker) => readers.push(worker.url()));
  // The address of a later step, opened before anything was entered, leads back to the first step.
  await page.goto(`${start}/visit-summary`);
  await expect(page).toHaveURL(start);
  await expect(button(page, 'Next')).toBeDisabled();
  await fillDetails(page, 'nora@mail.test');
  await page.getByLabel('Date of birth').fill('03/07/1950');
  await page.locator('#booking-phone').pressSequentially('2125550199');
  await expectAccessible(page);
  await askForCode(page);
  // Accepts 02:00 to 03:59, so the seconds that pass before the check do not matter.
  await expect(page.getByRole('timer')).toContainText(/0[23]:\d\d/);
  await expectAccessible(page);
  await verify(page, lastCode(platform));

  await chooseDay(page, 2);
  await expect(button(page, '09:00 AM')).toBeVisible();
  await expectAccessible(page);
  expect(readers).toEqual([]);
  // The code has been verified by now but no slot is chosen, so the same address leads to the
  // choice of a slot instead of the details.
  await page.goto(`${start}/visit-summary`);
  await expect(page).toHaveURL(`${start}/visit`);
  await expect(page.locator('.slots button')).toHaveCount(20);
  await chooseDay(page, 2);
  // The slot is taken with the keyboard here and with a click further down, so both ways are
  // covered.
  await button(page, '09:00 AM').press('Enter');

  // The date typed as 03/07/1950 must be read with the month first, as March 7.
  await expect(page.locator('dl')).toContainText(/Mar 7, 1950.*2125550199.*09:00 AM Eastern Time/);
  // The summary has to survive a reload, as the following steps go on with it.
  await page.reload();
  await page.getByLabel('Send me a reminder').check();
  await page.getByLabel('I agree').check();
  await expectAccessible(page);
  await button(page, 'Terms and conditions').click();
  await expect(page.getByText('Booking is not for emergencies')).toBeVisible();
  await expectAccessible(page);
  await button(page, 'Go back').click();
  // Going back and choosing the slot again must not lose the two ticks set before.
  await button(page, 'Back').click();
  await chooseDay(page, 2);
  await button(page, '09:00 AM').click();
  await expect(page.getByLabel('Send me a reminder')).toBeChecked();
  await expect(page.getByLabel('I agree')).toBeChecked();

  const outage = platform.faults.fail(ApiEndpoints.createVisitUrl, 0);
  await button(page, 'Confirm').click();
  const failure = page.getByText(/went wrong/);
  await expect(failure).toBeVisible();
  outage.end();
  // Counted after the failed attempt, so whatever that one sent is included. The check for tries +
  // 1 near the end then allows exactly one more request, although Confirm is tapped twice.
  const tries = platform.received(ApiEndpoints.createVisitUrl).length;
  // The second tap is prepared before the first one, since the page begins to leave as soon as the
  // booking succeeds.
  await page.evaluate(tapAgainWhilePagesChange);
  await button(page, 'Confirm').click();
  await expect(page.getByText(/booked for \w{3}, \w{3} \d+, \d{4} at 09:00 AM/)).toBeVisible();
  await expect(page.getByText('It is with Larkfield Home Infusion.')).toBeVisible();
  await expect(page.getByText("We'll remind you")).toBeVisible();
  await expect(failure).toHaveCount(0);
  await expectAccessible(page);
  // Read while the confirmation is on display, so the name and the session token have to be gone
  // by then and not just when the tab is left.
  const kept = await page.evaluate(() => JSON.stringify(sessionStorage));
  expect(kept, 'The next visitor finds nobody in this tab').not.toMatch(/Nora|sessionToken/);
  // The confirmation must still appear after a reload, even though the name and the token are no
  // longer stored.
  await page.reload();
  await expect(page.getByText(/booked for \w{3}, \w{3} \d+, \d{4} at 09:00 AM/)).toBeVisible();
  const visit = platform.world.visits.at(-1)!;
  expect(visit).toMatchObject({
    start: expect.stringMatching(/T09:00$/),
    remindsPatient: true,
    booking: { hasConsent: true },
  });
  // The number was typed without a country code, and the platform keeps it with one: 2125550199
  // becomes +12125550199.
  expect(platform.world.person(visit.patientId)).toMatchObject({
    dateOfBirth: '03/07/1950',
    mobile: '+12125550199',
  });

  expect(platform.received(ApiEndpoints.createVisitUrl)).toHaveLength(tries + 1);

  // Back from the confirmation must not reopen the summary, from where the same visit could be
  // sent again. The address of the confirmation leads to the start once the visitor has left it.
  await page.goBack();
  await expect(page).not.toHaveURL(/visit-(summary|success)/);
  await page.goto(`${start}/visit-success`);
  await expect(page).toHaveURL(start);
});

test('Back while a visit is being booked waits, or the visitor would book another one', async ({
  page,
  platform,
}) => {
  await reachSlots(page, platform);
  await button(page, '09:00 AM').click();
  const slow = platform.faults.hold(ApiEndpoints.createVisitUrl);
  await button(page, 'Confirm').click();
  // Waits until the request has reached the platform, so that going back surely falls into the
  // time when the answer is outstanding.
  await expect.poll(() => platform.received(ApiEndpoints.createVisitUrl)).toHaveLength(1);
  // Called inside the page, because page.goBack() would itself wait for a navigation, and this one
  // is held up by the question.
  await page.evaluate(() => history.back());
  await expect(button(page, 'Go on without waiting')).toBeVisible();
  slow.end();
  await expect(page.getByText('Thank you!')).toBeVisible();
  // Nobody answers the question. It has to vanish by itself when the booking succeeds.
  await expect(page.locator('ion-alert')).toHaveCount(0);
});

test('a visitor who does not wait for the answer books once, and is led on', async ({
  page,
  platform,
}) => {
  await reachSlots(page, platform);
  await button(page, '09:00 AM').click();
  const slow = platform.faults.hold(ApiEndpoints.createVisitUrl);
  await button(page, 'Confirm').click();
  // The first request is given up by the page but still held at the platform. It is let go before
  // the second Confirm, and the two attempts together may leave just one booked visit.
  await goOnWithout(page, slow);
  await closeMessage(page, /went wrong/);
  slow.end();
  await button(page, 'Confirm').click();
  await expect(page.getByText('Thank you!')).toBeVisible();
  expect(bookedVisits(platform)).toHaveLength(1);
});

/**
 * Runs inside the browser, so it can use nothing from this module. It waits for Ionic's event that
 * a page is about to leave and then clicks whatever has the focus, which is how an impatient
 * second tap on Confirm is imitated. Capturing at the window catches the event on its way down to
 * the page, and once keeps the extra tap to a single one.
 */
function tapAgainWhilePagesChange(): void {
  const again = () => (document.activeElement as HTMLElement).click();
  addEventListener('ionViewWillLeave', again, { capture: true, once: true });
}

test('who takes so long that the booking has ended starts again with the same details', async ({
  page,
  platform,
}) => {
  await reachSlots(page, platform);
  // Each round lets another call answer 401: loading the slots, checking the chosen slot, creating
  // the visit. The function beside the call does what triggers it. In the first round that is a
  // click on the second day, as reachSlots has already chosen the third.
  for (const [call, go] of [
    // The page is left before the card can be seen as chosen.
    [ApiEndpoints.getSlotsUrl, () => page.locator('.days button').nth(1).click()],
    [ApiEndpoints.slotAvailabilityUrl, () => button(page, '09:00 AM').click()],
    [
      ApiEndpoints.createVisitUrl,
      async () => {
        await button(page, '09:00 AM').click();
        await button(page, 'Confirm').click();
      },
    ],
  ] as const) {
    const end = platform.faults.fail(call, 401);
    await go();
    await closeMessage(page, /401/);
    await expect(page).toHaveURL(start);
    await expect(page.getByLabel('First name')).toHaveValue('Nora');
    // The fault ends before the visitor starts again, or the same call would fail on the way back
    // to the slots.
    end.end();
    await askForCode(page);
    await verify(page, lastCode(platform));
    // Leaves the page as the next round expects it, with the slots of the third day.
    await chooseDay(page, 2);
  }
});

test('the code step gets over what can go wrong', async ({ page, platform }) => {
  // Has to come before the page loads, so that the page's countdown runs on the clock that is
  // moved forward later.
  await page.clock.install();
  const noCaptcha = platform.faults.fail('recaptcha/api.js', 503);
  await page.goto(start);
  // The misspelt address is intended. It is corrected after going back, and the last check looks
  // at where the mail went.
  await fillDetails(page, 'nroa@mail.test');
  await page.getByLabel('Date of birth').fill('13/07');
  // Leaving the field brings up the message about the unfinished date.
  await page.getByLabel('Date of birth').press('Tab');
  await expect(page.getByText('Enter a real date as MM/DD/YYYY.')).toBeVisible();
  await expect(button(page, 'Next')).toBeDisabled();
  await page.getByLabel('Date of birth').fill('');
  // The call succeeds with status 200 but its body is empty. The page has to treat that as a
  // failure and not go on to the code.
  const noPatient = platform.faults.fail(ApiEndpoints.otpSendUrl, 200, {});
  await button(page, 'Next').click();
  await closeMessage(page, /went wrong/);
  noPatient.end();
  await askForCode(page);

  await expect(page.getByText("We couldn't load the security check.")).toBeVisible();
  noCaptcha.end();
  await button(page, 'Load it again').click();
  await robotBox(page).check();
  await page.goBack();
  await expect(robotBox(page)).toBeHidden();
  await page.getByLabel('Email').fill('nora@mail.test');
  await askForCode(page);
  // The tick belonged to the former attempt and must not carry over to the new code.
  await expect(robotBox(page)).not.toBeChecked();

  // Makes sure that the code is wrong: should the real one happen to be 000000, then 111111 is
  // typed.
  await verify(page, lastCode(platform) === '000000' ? '111111' : '000000');
  await closeMessage(page, /code is wrong/);
  // An emptied and focused first digit lets the visitor type the next code at once.
  await expect(page.getByLabel('Digit 1 of 6')).toBeEmpty();
  await expect(page.getByLabel('Digit 1 of 6')).toBeFocused();
  const outage = platform.faults.fail(ApiEndpoints.verifyOTPUrl, 500);
  await verify(page, lastCode(platform));
  await closeMessage(page, /500/);
  outage.end();

  // 181,000 milliseconds are three minutes and one second, just past the three minutes after which
  // the code is expected to expire.
  await page.clock.fastForward(181_000);
  await expect(page.getByText('The code has expired.')).toBeVisible();
  await button(page, 'Send a new code').click();
  await closeMessage(page, /new code/);
  await expect(page.getByRole('timer')).toBeVisible();
  await verify(page, lastCode(platform));
  await expect(page).toHaveURL(`${start}/visit`);
  expect(platform.world.mailbox.sent.at(-1)!.to).toBe('nora@mail.test');
});

test('a connection that is lost before the first message is told', async ({ context, page }) => {
  await page.goto(start);
  await fillDetails(page, 'nora@mail.test');
  // Waited for while there is still a connection, since the point is that the loss can be told
  // without one.
  await untilMessagesCanShow(page);
  await context.setOffline(true);
  // A message that is on its way out does not count, so the second check proves that a notice
  // still stands after Next was tapped.
  const notice = page.locator('app-common-message:not(.closing)', { hasText: "You're offline." });
  await expect(notice).toBeVisible();
  await button(page, 'Next').click();
  await expect(notice).toBeVisible();
});

test('what was typed is asked about, and outlives a look at the mail', async ({
  page,
  platform,
}) => {
  // Gives the history an entry before the form, so that there is somewhere to go back to.
  await page.goto('/login');
  await page.goto(start);
  await fillDetails(page, 'nora@mail.test');
  await expectKept(page, ['back']);
  await askForCode(page);
  await page.reload();
  await expect(page.getByLabel('Email')).toHaveValue('nora@mail.test');
  // Asked for without filling in the form again, so the details restored after the reload must be
  // complete enough to submit.
  await askForCode(page);
  await verify(page, lastCode(platform));
  await expect(page).toHaveURL(`${start}/visit`);
});

test('the details are still there however often the visitor goes back to them', async ({
  page,
  platform,
}) => {
  await passCodeStep(page, platform);
  // Two rounds, because details that survive the first return could still be lost on the second.
  for (let times = 0; times < 2; times++) {
    await expect(page.locator('.slots button')).toHaveCount(20);
    await page.goBack();
    await expect(page.getByLabel('Email')).toHaveValue('nora@mail.test');
    await page.goForward();
    // The page slides away, and the next one of its kind would stand beside it.
    await expect(page.getByLabel('Email')).toHaveCount(0);
  }
});

test('Reset also forgets the details that outlived a reload', async ({ page }) => {
  await page.goto(start);
  await fillDetails(page, 'nora@mail.test');
  await askForCode(page);
  await page.reload();
  await button(page, 'Reset').click();
  await expect(page.getByLabel('Email')).toBeEmpty();
  // The first check sees the emptied form. After another reload the second one shows that the
  // stored copy is gone as well.
  await page.reload();
  await expect(page.getByLabel('Email')).toBeEmpty();
});

test('a check of the code that fails can be tried again on the page without a frame', async ({
  page,
  platform,
}) => {
  await page.goto(start);
  await fillDetails(page, 'nora@mail.test');
  await askForCode(page);
  await page.goto(`${start}/patient`);
  await fillDetails(page, 'nora@mail.test');
  await askForCode(page);
  // No new code is requested between the rounds, so the same one is typed three times. A failed
  // check must leave it usable.
  for (const status of [401, hangUp]) {
    const outage = platform.faults.fail(ApiEndpoints.verifyOTPUrl, status);
    await verify(page, lastCode(platform));
    // One pattern serves both rounds, as the two faults may be reported in different words.
    await closeMessage(page, /401|went wrong/);
    outage.end();
  }
  await verify(page, lastCode(platform));
  await expect(page).toHaveURL(`${start}/visit`);
});

test('large text puts the summary below each other', async ({ page, platform }) => {
  await doubleText(page);
  await reachSlots(page, platform);
  await button(page, '09:00 AM').click();
  await expect(page.locator('dl')).toContainText('Nora');
  expect(await findBrokenWords(page)).toEqual([]);
});

test('a day that fails or is closed shows no slots of another', async ({ page, platform }) => {
  await reachSlots(page, platform);
  // The HTTP status is 200 and the failure is told in the body alone, so the page has to look at
  // the body. The third day's slots are on display at this moment and must disappear.
  const outage = platform.faults.fail(ApiEndpoints.getSlotsUrl, 200, { status: 'FAILED' });
  await chooseDay(page, 1);
  await expect(page.getByText("We couldn't load this list.")).toBeVisible();
  await expect(page.locator('.slots button')).toHaveCount(0);
  outage.end();
  await button(page, 'Try again').click();
  await expect(page.locator('.slots button')).toHaveCount(20);

  platform.world.tenant.config[ConfigKeys.branchWorkingDays] = '';
  await chooseDay(page, 0);
  await expect(page.getByText('There are no appointments on this day.')).toBeVisible();
});

test('who books late on a Thursday starts on Monday, the first day with a time left', async ({
  page,
  platform,
}) => {
  platform.world.tenant.config[ConfigKeys.branchWorkingDays] = '1,2,3,4,5';
  // 02:10 UTC on March 9 is 9:10 in the evening of Thursday, March 8, in New York. Friday is a
  // working day too, but it is passed over like the weekend, and March 12 is chosen.
  await setDeviceTime(page, { timeZone: 'America/New_York', now: '2035-03-09T02:10:00Z' });
  await passCodeStep(page, platform);
  await expect(page.locator('.days [aria-pressed=true]')).toHaveText('MON Mar 12');
  await expect(button(page, '08:00 AM')).toBeVisible();
});

test('days are picked from calendars, and an unknown zone asks for no slots', async ({
  page,
  platform,
}) => {
  await setDeviceTime(page, { timeZone: 'Pacific/Auckland', now: '2021-03-09T11:05:00Z' });
  await page.goto(start);
  await fillDetails(page, 'nora@mail.test');
  // The calendar opens in the month of the device's date, so picking 7 gives March 7, 2021.
  await pickDaysOfMonth(button(page, 'Choose from a calendar'), 7);
  await expect(page.getByLabel('Date of birth')).toHaveValue('03/07/2021');
  await askForCode(page);
  await verify(page, lastCode(platform));

  const days = () => platform.received(ApiEndpoints.getSlotsUrl).map(({ query }) => query['date']);
  // To the servers all days are past. The app looks through two weeks before it goes back to the first.
  await expect.poll(() => days().slice(1)).toContain('2021-03-11');
  // There it is five past midnight on the tenth.
  await expect(page.locator('.days button').first()).toHaveText('THU Mar 11');
  await expect(page.getByText('There are no appointments on this day.')).toBeVisible();
  await expect(page.locator('.slots button')).toHaveCount(20);
  await pickDaysOfMonth(page.locator('#booking-date'), 31);
  // The chosen day comes first and two more follow, here across the end of the month.
  await expect(page.locator('.days button')).toHaveText(['WED Mar 31', 'THU Apr 01', 'FRI Apr 02']);
  await expect.poll(() => days().at(-1)).toBe('2021-03-31');
  // Remembered so that the last check can tell that the unknown zone led to no further request.
  const asked = days().length;

  await openDatePicker(page.locator('#booking-date'));
  // Going back with the calendar open must take the calendar away and still lead to the details.
  await page.goBack();
  await expect(page.locator('ion-datetime')).toHaveCount(0);
  await expect(page.getByLabel('First name')).toHaveValue('Nora');

  platform.world.booking.timeZone = '1234';
  await passCodeStep(page, platform);
  await expect(page.locator('.notice')).toContainText('went wrong');
  expect(days()).toHaveLength(asked);
});

test('of two people who want one slot, the second is told', async ({ page, browser, platform }) => {
  // Three visitors take part: one books, one still has the old list of slots, and one is already
  // at the summary. The latter two are tabs of one browser context, so their bookings must also
  // not get mixed up with each other.
  const atTap = await anotherPage(browser, platform);
  const atConfirm = await atTap.context().newPage();
  await reachSlots(page, platform);
  await reachSlots(atTap, platform, 'owen@mail.test');
  await reachSlots(atConfirm, platform, 'pia@mail.test');
  // Chosen while the slot is still free, so that this visitor learns of the loss at Confirm.
  await button(atConfirm, '09:00 AM').click();
  await expect(button(atConfirm, 'Confirm')).toBeVisible();
  await button(page, '09:00 AM').click();
  await button(page, 'Confirm').click();
  await expect(page.getByText('Thank you!')).toBeVisible();

  // This list was loaded before the booking and still offers the slot, so it is the tap that
  // reveals it is gone. After that the button carries the new label, and a second tap gets a
  // different message.
  await button(atTap, '09:00 AM').click();
  await closeMessage(atTap, /Somebody has just booked/);
  await button(atTap, '09:00 AM (not available)').click();
  await closeMessage(atTap, /isn't available/);

  await button(atConfirm, 'Confirm').click();
  await closeMessage(atConfirm, /has just been taken/);
  // The list behind the summary must show the slot as taken too, or the visitor would choose it
  // again.
  await button(atConfirm, 'Back').click();
  await expect(button(atConfirm, '09:00 AM (not available)')).toBeVisible();
  expect(bookedVisits(platform)).toHaveLength(1);
});
