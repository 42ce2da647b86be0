/*
 * Checks how the app behaves on a phone when a notification is tapped or a link opens it, and how
 * the device registers for push messages. A simulated phone stands in for the native plugins:
 * tests send taps, links and button presses through it and read back which plugin calls the app
 * made. The platform holds the visits and registered devices, and can delay or refuse requests.
 * Much depends on order, such as a tap before the sign-in, during a request or before the app
 * resumes.
 */
import { addVisit } from '../../local-platform/areas/visits/visits';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ServerPaths } from '../../src/app/core/constants/server-paths';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import { answerAlert, closeMessage } from '../support/alerts';
import { Phone } from '../support/phone';
import { openSignedIn } from '../support/session';
import { signIn } from '../support/sign-in';
import { expect, test } from '../support/test';
import { expectToast } from '../support/toasts';

const chat = { state: 'group-chat', stateParams: { targetID: '1001' } };
/**
 * The space in the ticket number checks the encoding: it has to appear as T%205 in the address.
 */
const delivery = { state: 'delivery-center', stateParams: { Ticketnumber: 'T 5', uid: 61 } };

test('the tap that starts the app waits for the sign-in', async ({ page, platform }) => {
  const phone = await Phone.hold(page, 'android');
  // The payload arrives in three shapes in this test: as JSON text here, as an object inside "aps"
  // next, and as a plain object after that. The app has to read each of them.
  await phone.tapNotification({ 'user-data': JSON.stringify({ pushDeepLink: chat }) });
  await signIn(page, platform.account('nurse'));
  await expect(page).toHaveURL('/message-center/messages/active/chat/1001');

  // Later taps open their page at once, the second about the same thing too.
  await phone.tapNotification({ aps: { 'user-data': { pushDeepLink: delivery } } });
  await expect(page).toHaveURL(/\/delivery-center\/delivery-details\/T%205\/61\?timestamp=\d+$/);
  const address = page.url();
  await phone.tapNotification({ 'user-data': { pushDeepLink: delivery } });
  // Both taps lead to the same page, so the timestamp is what makes the address differ.
  await expect(page).not.toHaveURL(address);

  addVisit(platform.world, { key: '55' });
  await phone.openBy('vorabel://open?type=visit&visitKey=55');
  await expect(page).toHaveURL(/\/schedule-center\/visits\/view\/55\/\d+\?timestamp=\d+$/);

  // A tap may also start the app in a session that it remembers.
  await page.goto('about:blank');
  // The blank page has unloaded the app, so this tap finds nothing running and has to be kept
  // until the next start.
  await phone.tapNotification({ 'user-data': { pushDeepLink: chat } });
  const starts = () => phone.asked('SplashScreen', 'hide').length;
  // Counted before the start, because earlier starts have already hidden the splash screen.
  const before = starts();
  await page.goto('/');
  await expect(page).toHaveURL(/\/messages\/active\/chat\/1001\?timestamp=\d+$/);
  // Until then nobody sees the app, nor does it hear the phone's button.
  await expect.poll(starts).toBeGreaterThan(before);

  await expect(page.getByRole('log')).toContainText('My pump beeps');
  // No page is before it, nor before one that took the place of the home page.
  await phone.pressBack();
  await expect(page).toHaveURL('/home');
  await phone.tapNotification({ 'user-data': { pushDeepLink: chat } });
  await expect(page).toHaveURL(/chat\/1001/);
  await phone.pressBack();
  await expect(page).toHaveURL('/home');
  await phone.pressBack();
  // On the home page there is nothing to go back to, so the button asks about leaving the app.
  await expect(page.getByText('Do you want to leave the app?')).toBeVisible();
});

test('a tap asks before it drops a reason, and leads to no visit that is gone', async ({
  page,
  platform,
}) => {
  const nurse = platform.account('nurse');
  const phone = await Phone.hold(page, 'android');
  // The visit belongs to the nurse, so she can open and decline it.
  addVisit(platform.world, { key: '55', staffIds: [nurse.id] });
  await openSignedIn(page, platform, 'nurse');
  await phone.openBy('vorabel://open?type=visit&visitKey=55');
  await page.locator('#btn-decline').click();
  const reason = page.getByLabel('Reason');
  await reason.fill('On leave');
  // The dialog stays open for another try.
  platform.faults.fail('PUT visits/{visitKey}', 200, { success: false });
  await page.locator('#btn-save').click();
  await closeMessage(page, "We couldn't decline the visit.");
  // No visit has the key 99, so the link leads to one that is gone. The question about the unsaved
  // reason has to come first; the same link is opened twice to try both answers.
  await phone.openBy('vorabel://open?type=visit&visitKey=99');
  await answerAlert(page, 'Keep editing');
  await expect(reason).toHaveValue('On leave');
  await phone.openBy('vorabel://open?type=visit&visitKey=99');
  await answerAlert(page, 'Leave without saving');
  await expect(page.getByText('This visit was deleted or given to somebody else.')).toBeVisible();
  await expect(page).toHaveURL('/schedule-center/visits');
});

test('a tap while a visit is being declined waits for the answer, and a failure keeps the reason', async ({
  page,
  platform,
}) => {
  const phone = await Phone.hold(page, 'android');
  const visit = addVisit(platform.world, { staffIds: [platform.account('nurse').id] });
  await openSignedIn(page, platform, 'nurse', `/schedule-center/visits/view/${visit.key}`);
  await page.locator('#btn-decline').click();
  const reason = page.getByLabel('Reason');
  await reason.fill('On leave');
  const decline = 'PUT visits/{visitKey}';
  // Holds the request open, taps while it is under way, then lets the answer through. With a
  // refusal it also closes the error and removes the fault, so that the next call can succeed.
  const tapDuringDecline = async (isRefused: boolean) => {
    const slow = platform.faults.hold(decline);
    const refusal = isRefused && platform.faults.fail(decline, 200, { success: false });
    await page.locator('#btn-save').click();
    // Without this wait the tap could come before the request was sent, and the test would show
    // nothing about a tap in between.
    await slow.hasArrived;
    await phone.tapNotification({ 'user-data': { pushDeepLink: chat } });
    await expect(page.locator('app-loader .way-out.soon')).toBeVisible();
    slow.end();
    if (!refusal) return;
    await closeMessage(page, "We couldn't decline the visit.");
    refusal.end();
  };
  await tapDuringDecline(true);
  // After a refusal the form stays open with its text, and the waiting tap does not carry the user
  // away.
  await expect(reason).toHaveValue('On leave');

  await tapDuringDecline(false);
  // After a success the waiting tap is carried out.
  await expect(page).toHaveURL(/chat\/1001/);
  expect(visit.staffReason).toBe('On leave');
});

test('a tap that finds the session run out waits for the sign-in', async ({ page, platform }) => {
  const phone = await Phone.hold(page, 'android');
  // The fake clock has to be in place before the app starts its timers, so that a later jump in
  // time reaches them.
  await page.clock.install();
  await signIn(page, platform.account('nurse'));
  await phone.untilUserIsKept();
  await page.getByRole('main').getByText('Forms', { exact: true }).click();
  await expect(page).toHaveURL('/form-center');
  await phone.pause();
  // Its Wi-Fi wakes later than the app, and sooner than the user's finger is there.
  const setOnline = (value: boolean) =>
    page.evaluate((value) => {
      // Must stay configurable, because the property is defined a second time when the phone comes
      // online.
      Object.defineProperty(navigator, 'onLine', { value, configurable: true });
    }, value);
  const keychain = phone.plugins['NativeBiometric'];
  const { getSecureData } = keychain;
  // The phone comes online just as the kept credentials are asked for, and then the original
  // plugin answers. Until that moment the app has to cope with being offline.
  keychain['getSecureData'] = (...asked) => setOnline(true).then(() => getSecureData(...asked));
  await setOnline(false);
  // A sleeping phone stops the app's timers, and tells of the tap before it tells of the return.
  await page.clock.setSystemTime(Date.now() + 24 * 60 * 60 * 1000);
  await phone.tapNotification({ 'user-data': { pushDeepLink: chat } });
  // Two login requests are expected below: the one typed at the start and the one made with the
  // kept credentials.
  await phone.resume();
  // Biometry signs the user in again.
  await expect.poll(() => platform.received(ApiEndpoints.loginApi)).toHaveLength(2);
  await expect(page).toHaveURL('/message-center/messages/active/chat/1001');
  // What was open before the sign-in is no page before this one.
  await phone.pressBack();
  await expect(page).toHaveURL('/home');
});

test('a phone registers, with a channel for each sound', async ({ page, platform }) => {
  const nurse = platform.account('nurse');
  const phone = await Phone.hold(page, 'android');
  // Leaves an old channel on the phone before the app starts. It must be missing from the list at
  // the end, so the app has to remove channels that it does not use.
  phone.plugins['PushNotifications']['createChannel'](
    { id: 'PushDefaultForeground' } as never,
    phone,
  );
  await signIn(page, nurse);
  await expectToast(page, "You'll get notifications on this device.");
  expect([...platform.world.devices]).toEqual([
    ['test-phone', { userId: nurse.id, token: 'token-1' }],
  ]);
  expect(platform.received(ServerPaths.createAWSPlatformUserEndpoint)[0].body).toMatchObject({
    osType: 'android',
    bundleIdentifier: 'health.vorabel.app',
  });

  await expect(page).toHaveURL('/home');
  await page.reload();
  // A reload registers the device again, which makes two requests.
  await expect
    .poll(() => platform.received(ServerPaths.createAWSPlatformUserEndpoint))
    .toHaveLength(2);
  const { channels } = phone.plugins['PushNotifications']['listChannels'](null as never, phone) as {
    channels: { id: string }[];
  };
  expect(channels.map(({ id }) => id)).toEqual(['aurora', 'bell', 'chime', 'glass', 'tritone']);
  // Five calls for five sounds after two starts: the second start must not create the channels
  // again.
  expect(phone.asked('PushNotifications', 'createChannel')).toHaveLength(5);
});

test('a phone too old for channels registers all the same', async ({ page, platform }) => {
  const unavailable = () => Promise.reject(new Error('Not available on Android API 25'));
  // The rejected call stands for a system without channels; registration has to carry on
  // regardless.
  await Phone.hold(page, 'android', { PushNotifications: { listChannels: unavailable } });
  await signIn(page, platform.account('nurse'));
  await expect.poll(() => platform.world.devices.size).toBe(1);
});

test('a registration that fails again and again can be retried', async ({ page, platform }) => {
  const phone = await Phone.hold(page, 'ios');
  const fault = platform.faults.fail(ServerPaths.createAWSPlatformUserEndpoint, 500);
  await signIn(page, platform.account('nurse'));
  const alert = page.getByRole('alertdialog').filter({ hasText: "couldn't set up notifications" });
  await expect(alert).toBeVisible();
  // Four requests before the alert: the first attempt and three repeats. An iOS phone must not be
  // asked for channels at all.
  expect(platform.received(ServerPaths.createAWSPlatformUserEndpoint)).toHaveLength(4);
  expect(phone.asked('PushNotifications', 'createChannel')).toEqual([]);

  fault.end();
  // The fault has to end first, or the retry would fail as well.
  await alert.getByRole('button', { name: 'Try again' }).click();
  await expect.poll(() => platform.world.devices.size).toBe(1);
  // However many requests failed, the failure is reported once.
  await expect.poll(() => platform.reported('Push Device Registration')).toHaveLength(1);
});

test('a message that arrives in the open app is shown like any other', async ({
  page,
  platform,
}) => {
  const nurse = platform.account('nurse');
  const phone = await Phone.hold(page, 'ios');
  await signIn(page, nurse);
  await expect(page).toHaveURL('/home');
  await platform.push(nurse, SocketEvents.messagePolling, {
    args: {
      chatroomId: 1001,
      messageId: 5009,
      localpushData: { soundname: 'bell', message: 'Maria: It beeps again', pushDeepLink: chat },
    },
  });
  // The message id becomes the notification's id (5009), and the sound name "bell" becomes the
  // file name "bell.caf" on this iOS phone.
  const shown = () => phone.asked('LocalNotifications', 'schedule');
  await expect
    .poll(shown)
    .toMatchObject([
      { notifications: [{ id: 5009, body: 'Maria: It beeps again', sound: 'bell.caf' }] },
    ]);
  await page.getByRole('button', { name: 'Show more' }).click();
  // Makes sure that the dialog is open before the tap. Otherwise the check at the end, that no
  // dialog is left over the chat, would prove nothing.
  await expect(page.getByRole('heading', { name: 'Notice', exact: true })).toBeVisible();
  await phone.tapLocalNotification();
  await expect(page).toHaveURL(/\/messages\/active\/chat\/1001\?/);
  await expect(page.getByRole('log')).toContainText('My pump beeps');
  await expect(page.locator('ion-modal')).toHaveCount(0);
});
