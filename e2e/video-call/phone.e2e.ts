/*
 * Tests of video calls on phones, where a `Phone` stands in for the native plugins, records what
 * the app asks of them and can send events back. An iPhone takes the call through its conference
 * plugin on a page of its own, while the Android phone shows it in the web overlay. The tests
 * follow ringing, failure, reconnecting and hanging up, and then check that a call leaves intact
 * what was open before it: a form, half-filled fields, a signature. In each of them the phone is
 * set up before the app is opened, and the called person's socket must have joined before the call
 * starts.
 */
import { AppConstants } from '../../src/app/core/constants/app-constants';
import { RoutePaths } from '../../src/app/core/constants/route-paths';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import { VideoConstants } from '../../src/app/core/constants/video-constants';
import {
  openRequest,
  requestWith,
  sign,
  withoutSavedSignatures,
} from '../document-signing/document-page';
import { openWorklist, tapRow } from '../form-center/form-page';
import { expectAccessible } from '../support/accessibility';
import { answerAlert, closeMessage } from '../support/alerts';
import { button } from '../support/controls';
import { Phone } from '../support/phone';
import { realInAppBrowser } from '../support/phone-browser';
import { conferenceEvent } from '../support/phone-calls';
import { openSignedIn } from '../support/session';
import { expect } from '../support/test';
import { expectToast } from '../support/toasts';
import { chatOf, expectIdle, overlay, press, startCall, test } from './callers';

test('an iPhone takes a call through its plugin, also after one that failed', async ({
  online,
  page,
  platform,
}) => {
  // The path serves twice: the nurse opens it, and the patient's page must be back on it when the
  // call is over.
  const chat = chatOf(platform, 'nurse', 'patient');
  const phone = await Phone.hold(page, 'ios');
  const [nurse] = await Promise.all([
    online('nurse', chat),
    openSignedIn(page, platform, 'patient'),
  ]);
  // Signing in does not yet mean that the socket listens. A call started earlier could ring before
  // anybody hears it.
  await platform.sockets.untilJoined(platform.account('patient'));

  await startCall(nurse);
  await expect.poll(() => phone.asked('NativeAudio', 'loop')).toEqual([{ assetId: 'videoCall' }]);
  await expect(page.getByText('Video call from')).toBeVisible();
  // The tap on the call's own notification must leave the ring's alert open.
  const stateParams = { targetID: chat.split('/').at(-1) };
  // The last segment of the chat's path is the room's id, as a string: a path ending in `/17`
  // gives '17'.
  const pushDeepLink = { state: AppConstants.deepLinkingStates.groupChat, stateParams };
  await phone.tapNotification({ 'user-data': { pushDeepLink } });
  await expect(page.getByText('Shall we talk?')).toBeVisible();
  await answerAlert(page, 'Accept');

  await expect(page.getByRole('heading', { name: 'Connected' })).toBeVisible();
  // The plugin shows the call on an iPhone, so the web overlay must stay away; two pictures of one
  // call would compete.
  await expect(overlay(page)).toBeHidden();
  await expectAccessible(page);
  const { host, roomKey, roomPin } = platform.world.videoRooms[0].record;
  // The array must have exactly one entry, so opening the conference twice would fail. Further
  // properties of the request are ignored, while host, key and pin must be those of the platform's
  // own room.
  expect(phone.asked('VidyoPlatform', 'openConference')).toMatchObject([
    { portal: host, roomKey, pin: roomPin, maxParticipants: 5 },
  ]);
  await expect.poll(() => phone.asked('NativeAudio', 'stop')).toEqual([{ assetId: 'videoCall' }]);
  // No notification leads away from the call's buttons.
  await phone.tapNotification({ 'user-data': { pushDeepLink } });
  await press(page, 'Mute');
  await expect
    .poll(() => phone.asked('VidyoPlatform', 'setPrivacy'))
    .toEqual([{ device: 'microphone', privacy: true }]);
  await expect(page).toHaveURL(RoutePaths.videoCallPage);

  // The event comes from the plugin, not from a person. It has to take the page back to the chat
  // with the reason told, and must not be passed on as a rejection, as the check on the received
  // events shows.
  await conferenceEvent(phone, 'failed', 'no route');
  await expectToast(page, 'Failed: no route');
  await expect(page).toHaveURL(new RegExp(chat));
  expect(platform.receivedEvents(SocketEvents.videoChatReject)).toEqual([]);

  // The failure ended the call for the patient only. The nurse is still in hers and has to leave
  // it before she can start another.
  await press(nurse, 'Hang up');
  await startCall(nurse);
  await answerAlert(page, 'Accept');
  await expect(page.getByRole('heading', { name: 'Connected' })).toBeVisible();
  const { disConnectReason1 } = VideoConstants.vidyoFailure;
  await conferenceEvent(phone, 'disconnected', disConnectReason1);
  // The third connect is the app's own: one for the failed call, one for the second call, and one
  // more after this disconnection.
  await expect.poll(() => phone.asked('VidyoPlatform', 'connect')).toHaveLength(3);
  await expect(page.getByRole('heading', { name: 'Connected' })).toBeVisible();
  // The same reason a second time is final: the patient returns to the chat and the nurse is left
  // alone.
  await conferenceEvent(phone, 'disconnected', disConnectReason1);
  await expect(nurse.getByText('Everybody else has left')).toBeVisible();
  await expect(page).toHaveURL(new RegExp(chat));
  // One fetch covers both of the nurse's calls and leaves none for the iPhone, which works without
  // the web client.
  expect(platform.received('video-client.js')).toHaveLength(1);
});

test('an iPhone calls an Android phone, and ends the call for both', async ({
  newDevice,
  page,
  platform,
}) => {
  const chat = chatOf(platform, 'nurse', 'patient');
  const patient = await newDevice();
  const [iPhone, android] = [await Phone.hold(page, 'ios'), await Phone.hold(patient, 'android')];
  await Promise.all([
    openSignedIn(page, platform, 'nurse', chat),
    openSignedIn(patient, platform, 'patient'),
  ]);
  await platform.sockets.untilJoined(platform.account('patient'));

  await startCall(page);
  // The two sides play different sounds: the caller hears `forCallPlay`, the called phone rings
  // with `videoCall`. Each must be stopped by the name it was started with.
  await expect
    .poll(() => iPhone.asked('NativeAudio', 'loop'))
    .toEqual([{ assetId: 'forCallPlay' }]);
  await expect.poll(() => android.asked('NativeAudio', 'loop')).toEqual([{ assetId: 'videoCall' }]);
  await answerAlert(patient, 'Accept');
  await expect(overlay(patient).locator('video')).toBeVisible();
  await expect
    .poll(() => iPhone.asked('NativeAudio', 'stop'))
    .toEqual([{ assetId: 'forCallPlay' }]);

  // It would ask whether to leave the app.
  await android.pressBack();
  // In this call the caller's hanging up ends it for the other side too. The patient must be idle
  // with no question left, neither about the call nor about leaving the app.
  await press(page, 'Hang up');
  await expectIdle(patient);
  await expect(patient.locator('ion-alert')).toHaveCount(0);
  await expect(page).toHaveURL(new RegExp(chat));
  // Closing is polled for, and the disconnection is read once right after it, which holds only if
  // the app asks for the disconnection first. Each may happen just once.
  await expect.poll(() => iPhone.asked('VidyoPlatform', 'closeConference')).toHaveLength(1);
  expect(iPhone.asked('VidyoPlatform', 'disconnect')).toHaveLength(1);
  // The room disappears from the platform only when the requests for it have arrived, hence the
  // poll.
  await expect.poll(() => platform.world.videoRooms).toEqual([]);
});

test('a call rings over an open form, which is still there afterwards', async ({
  online,
  page,
  platform,
}) => {
  // The phone gets an in-app browser that opens real pages, in place of its usual one. `openedBy`
  // returns the page which the given action opens, so the form can be driven like any other page.
  const { InAppBrowser, openedBy } = realInAppBrowser(page);
  const phone = await Phone.hold(page, 'ios', { InAppBrowser });
  const [nurse] = await Promise.all([
    online('nurse', chatOf(platform, 'nurse', 'patient')),
    openWorklist(page, platform, 'patient', 'pending'),
  ]);
  const form = await openedBy(() => tapRow(page, 'Weekly symptom check'));
  await expect(form.locator('#form-header')).toBeVisible();
  // The form covers the app, so the app's own alert could not be seen. The ring has to appear
  // inside the form's page.
  const notice = form.getByText('Video call from Ann Lee');

  await startCall(nurse);
  await expect(notice).toBeVisible();
  // A call withdrawn before it is answered must take its notice away from the form again.
  await press(nurse, 'Hang up');
  await expect(notice).toBeHidden();

  await startCall(nurse);
  await button(form, 'Accept').click();
  await expect(page.getByRole('heading', { name: 'Connected' })).toBeVisible();
  await expect.poll(() => phone.asked('InAppBrowser', 'hide')).toHaveLength(1);
  // The form may have been shown before, at its opening for instance, so the later check counts
  // from here: exactly one more `show` brings it back.
  const shownBefore = phone.asked('InAppBrowser', 'show').length;
  await press(page, 'Hang up');
  await expect(page).toHaveURL('/form-center/view-forms');
  await expect.poll(() => phone.asked('InAppBrowser', 'show')).toHaveLength(shownBefore + 1);
  await expect(page.getByRole('heading', { name: 'Connected' })).toHaveCount(0);
  // The same page must still be alive. A form closed and opened afresh would look alike but have
  // lost its entries.
  expect(form.isClosed()).toBe(false);
});

test('what was half filled in when an iPhone took a call is there afterwards', async ({
  online,
  page,
  platform,
}) => {
  await Phone.hold(page, 'ios');
  const nurse = await online('nurse', chatOf(platform, 'nurse', 'scheduler'));
  const openFrom = async (path: string, name: string) => {
    await openSignedIn(page, platform, 'scheduler', path);
    await button(page, name).click();
  };
  // Each round has a function, not a started promise, so a page opens only when its turn comes.
  // `as const` keeps the pairs as tuples; without it `open` and `label` would both have the type
  // "function or string". The profile has to come last, because the button tapped after the loop
  // is on that page.
  for (const [open, label] of [
    [() => openFrom('/schedule-center/visits', 'Create visit'), 'Visit title'],
    [() => openFrom('/schedule-center/manage', 'Add availability'), 'Availability type'],
    [() => openFrom('/user/invite', 'Invite patient'), "Patient's first name"],
    [() => openSignedIn(page, platform, 'scheduler', '/user/profile'), 'Display name'],
  ] as const) {
    await open();
    await platform.sockets.untilJoined(platform.account('scheduler'));
    const field = page.getByLabel(label);
    // Playwright's `fill` works on text fields and throws on a select, so this one label needs its
    // own way.
    if (label === 'Availability type') await field.selectOption('On call');
    else await field.fill('Half a name');
    // The value is read back instead of being assumed: for a select it is the option's value,
    // which need not be the words 'On call'.
    const [address, written] = [page.url(), await field.inputValue()];

    await startCall(nurse);
    await answerAlert(page, 'Accept');
    await expect(page.getByRole('heading', { name: 'Connected' })).toBeVisible();
    await press(nurse, 'Hang up');
    // The page may come back before the call's page is gone, so both are awaited before the field
    // is compared.
    await expect(page).toHaveURL(address);
    await expect(page.locator('app-video-call-page')).toHaveCount(0);
    // The second argument puts the label into the failure's text, which tells the round in which
    // it happened.
    await expect(field, label).toHaveValue(written);
  }
  // Back from the call, the page goes on as before.
  await button(page, 'Update').click();
  await closeMessage(page, 'Your profile is saved.');
});

test('nor does a call cost a signature', async ({ online, page, platform }) => {
  withoutSavedSignatures({ platform });
  await Phone.hold(page, 'ios');
  const nurse = await online('nurse', chatOf(platform, 'nurse', 'patient'));
  const patient = platform.account('patient');
  // Both fields are for the same patient: one is signed before the call and one after it, so the
  // request is half done when the phone rings.
  const fields = [{ fieldForUser: patient.id }, { fieldForUser: patient.id }];
  await openRequest(page, platform, 'patient', requestWith(platform, {}, fields));
  await platform.sockets.untilJoined(patient);
  await sign(page);
  await expect(button(page, 'Sign here')).toHaveCount(1);

  await startCall(nurse);
  await answerAlert(page, 'Accept');
  await expect(page.getByRole('heading', { name: 'Connected' })).toBeVisible();
  await press(nurse, 'Hang up');
  await expect(page.locator('app-video-call-page')).toHaveCount(0);
  await sign(page);
  // No button may remain. Had the call cost the first signature, one field would still be asking
  // for it here.
  await expect(button(page, 'Sign here')).toHaveCount(0);
});
