/*
 * Walks a patient through feedback, deliveries and education material, including answers that fail
 * and news that comes while a page is open. The tests work on the platform's own data: they read
 * its mailbox, add events to deliveries and send notices over the socket. An event has to be
 * stored before the notice goes out, because the app answers a notice by fetching again and would
 * otherwise find the old state.
 */
import { switchOff } from '../../local-platform/world/settings';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import { expectAccessible } from '../support/accessibility';
import { chooseFromMenu, leavePage } from '../support/controls';
import { Phone } from '../support/phone';
import { openSignedIn } from '../support/session';
import { signIn } from '../support/sign-in';
import { expect, test } from '../support/test';
import { expectToast } from '../support/toasts';
import { expectKept, leaveUnasked } from '../support/unsaved-input';

test('feedback becomes a mail with its attachment, and survives a failure', async ({
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'patient', '/support');
  await page.locator('#contact-method').selectOption('By Phone');
  // A chosen contact method alone does not count as unsaved input, so the menu leads away without
  // a question.
  await leaveUnasked(page, 'menu', '/home');
  await chooseFromMenu(page, 'Help and feedback');
  await page.locator('#contact-method').selectOption('By Email');
  await page.getByLabel('Subject').fill('Pump video');
  await page.getByLabel('Description').fill('It shows <b>nothing</b>');
  await page.locator('#attach-file').setInputFiles('src/assets/pwa/icon-72x72.png');
  await expectAccessible(page);
  const outage = platform.faults.fail(ApiEndpoints.notify, 500);
  await page.getByRole('button', { name: 'Submit' }).click();
  await expectToast(page, 'Something went wrong');
  outage.end();
  // The failed attempt must leave the form filled, and leaving it now has to ask first.
  await expectKept(page, ['arrow', 'menu']);
  await leavePage(page, () => page.getByRole('button', { name: 'Submit' }).press('Enter'));
  await expect(page).toHaveURL('/home');
  await leavePage(page, () => page.goBack());
  // Feedback that was sent must not wait in the form when the patient comes back.
  await expect(page.getByLabel('Subject')).toHaveValue('');

  const mails = platform.world.mailbox.sent.filter(({ html }) => html);
  // Exactly one mail, so the failed attempt has sent nothing.
  expect(mails).toMatchObject([{ subject: '[VB Mobile App] Pump video' }]);
  // The typed tags must be escaped in the mail. Its reader sees them as plain characters, which
  // the check in the frame below confirms.
  expect(mails[0].html).not.toContain('<b>nothing');
  await page.goto(platform.world.links.to('mail'));
  const mail = page.frameLocator('iframe');
  await expect(mail.getByText('It shows <b>nothing</b>')).toBeVisible();
  await expect(mail.getByText(/feedback-widget\/\w+\.png/)).toBeVisible();
});

test("a patient pages to a delivery to track and sign, and can't open another's", async ({
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'patient', '/delivery-center');
  await page.getByRole('link', { name: 'Pending deliveries' }).click();
  await page.getByText('LF-4121').scrollIntoViewIfNeeded();
  await page.getByText('LF-4120').click();
  await expect(page.getByRole('cell', { name: 'Scheduled', exact: true })).toBeVisible();
  await expect(page.locator('#sign-delivery')).toBeHidden();
  // The wait has to begin before the click, or a tab that opens quickly would be missed. It is
  // awaited only afterwards.
  const opened = page.context().waitForEvent('page');
  await page.locator('#tracking-number-link').click();
  await expect((await opened).getByRole('heading')).toHaveText('Track your delivery');
  await page.locator('#footer-back:visible').click();
  await expect(page).toHaveURL('/delivery-center/pending-delivery');
  const limits = () =>
    platform.received(ApiEndpoints.getDeliveryListing).map((call) => Number(call.query['limit']));
  // Scrolling makes the list ask for more than its first ten, which shows in the largest limit
  // that was requested.
  await expect.poll(() => Math.max(...limits())).toBeGreaterThan(10);

  await page.goto('/delivery-center/completed-delivery');
  const outage = platform.faults.fail(ApiEndpoints.getDeliveryDetails, 500);
  await page.getByText('Your antibiotic bags were handed over').first().click();
  await expect(page.getByText("We couldn't load this delivery.")).toBeVisible();
  outage.end();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByRole('cell', { name: 'Delivered', exact: true })).toBeVisible();
  const signing = page.context().waitForEvent('page');
  await page.locator('#sign-delivery').click();
  await expect((await signing).getByRole('heading')).toHaveText('Sign for your delivery');

  await page.goto('/delivery-center/delivery-details/LF-4140/41401');
  // The ticket number shows, but no table cell and no way to sign may appear for a delivery that
  // is not this patient's.
  await expect(page.getByText('LF-4140')).toBeVisible();
  await expect(page.locator('#sign-delivery')).toBeHidden();
  await expect(page.getByRole('cell')).toHaveCount(0);
  await expectAccessible(page);

  switchOff(platform.world, ConfigKeys.enableDeliveryCenter);
  await page.reload();
  await expect(page).toHaveURL('/access-denied');
});

test('a delivery that arrives meanwhile is seen to have arrived', async ({ page, platform }) => {
  const patient = platform.account('patient');
  // The test relies on the order of the stored deliveries. Each one serves a different way of
  // learning the news.
  const [first, second, third] = platform.world.deliveries;
  const list = page.locator('app-delivery-types');
  const status = page.locator('app-delivery-details dd').nth(2);
  // The newest event stands first, so the new one goes to the front as a copy with its own id and
  // status. The parameter status hides the locator of the same name.
  const arrive = ({ events }: typeof first, status = 'DELIVERED') =>
    events.unshift({ ...events[0], id: platform.world.nextId(), status });
  // The notice names no delivery, so the open page has to fetch its own data to find out what
  // changed.
  const notify = () =>
    platform.sockets.send(patient, SocketEvents.pushNotifyToUser, {
      data: 'There is news of your delivery.',
      push_deep_link: JSON.stringify({ state: 'delivery-center' }),
    });
  const phone = await Phone.hold(page, 'android');
  await signIn(page, patient);
  await chooseFromMenu(page, 'Deliveries');
  await page.getByRole('link', { name: 'Pending deliveries' }).click();
  await expect(list).toContainText(first.ticket);
  // A notice sent before the page has joined the socket would reach nobody.
  await platform.sockets.untilJoined(patient);
  arrive(first);
  notify();
  await expect(list).not.toContainText(first.ticket);

  await page.getByText(second.ticket).click();
  await expect(status).toHaveText('Packed');
  // No notice goes out this time. Returning to the list must be enough to drop the delivered one.
  arrive(second);
  await page.goBack();
  await expect(list).not.toContainText(second.ticket);

  const stateParams = { Ticketnumber: third.ticket, uid: patient.id };
  const pushDeepLink = { state: 'delivery-center', stateParams };
  await phone.tapNotification({ 'user-data': { pushDeepLink } });
  await expect(status).toHaveText('Scheduled');
  arrive(third);
  // The second tap leads to the page that is already open. It has to fetch again although the
  // address stays the same.
  await phone.tapNotification({ 'user-data': { pushDeepLink } });
  await expect(status).toHaveText('Delivered');

  arrive(third, 'RETURNED');
  notify();
  await expect(status).toHaveText('Returned');
  // The same outcome is expected from an error status and from a successful answer with nothing in
  // it.
  for (const [code, answer] of [
    [500, undefined],
    [200, {}],
  ] as const) {
    // Counted before the notice, because in the second round the message of the first could still
    // be showing. One request more proves that the page has asked again.
    const asked = platform.received(ApiEndpoints.getDeliveryDetails).length;
    const outage = platform.faults.fail(ApiEndpoints.getDeliveryDetails, code, answer);
    notify();
    await expect
      .poll(() => platform.received(ApiEndpoints.getDeliveryDetails).length)
      .toBeGreaterThan(asked);
    await expect(page.getByText("We couldn't load this delivery.")).toBeVisible();
    // The platform's own wording of the error must not reach the patient, and the last known
    // status has to stay readable beside the message.
    await expect(page.getByText('was told to answer')).toHaveCount(0);
    await expect(status).toHaveText('Returned');
    outage.end();
  }
});

test('education material is searched, remembered and opened', async ({ page, platform }) => {
  await openSignedIn(page, platform, 'patient', '/education-center/materials');
  await expect(page.getByText('Caring for your PICC line')).toBeVisible();
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Search', exact: true }).click();
  await page.getByRole('searchbox').fill('rights');
  await page.getByRole('searchbox').press('Enter');
  await expect(page.getByText('Caring for your PICC line')).toBeHidden();
  // The search has to survive the restart.
  await page.reload();
  // Listens before the click, so that a quick answer is not missed.
  const pdf = page.waitForResponse(/education-material\.pdf/);
  await page.getByText('Your rights as a patient').click();
  expect((await pdf).headers()['content-type']).toBe('application/pdf');
});
