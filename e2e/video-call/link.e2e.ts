/*
 * Browser tests for a video call joined through a link, run against a local platform whose records
 * they read and change directly. `callByLink` supplies a nurse with an open call and the link to
 * it; devices from `newDevice` then open that link as guests would. Faults make a request fail or
 * hang until `end()`, so the screen in between can be checked before the test goes on. What one
 * device does is mostly proved on another one's screen or in `world`, and later steps rely on the
 * call state that earlier steps left behind.
 */
import { addMaskedReply, addRoom } from '../../local-platform/areas/messaging/builders';
import { cutOff } from '../../local-platform/server/faults';
import { demoAccounts } from '../../local-platform/world/people';
import { displayName } from '../../local-platform/world/user-record';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ChatThreadType } from '../../src/app/core/constants/chat-enumerations';
import { RoutePaths } from '../../src/app/core/constants/route-paths';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import { VideoConstants } from '../../src/app/core/constants/video-constants';
import { expectAccessible } from '../support/accessibility';
import { answerAlert, closeMessage } from '../support/alerts';
import { button } from '../support/controls';
import { expect } from '../support/test';
import { expectToast } from '../support/toasts';
import { callByLink, expectIdle, expectPicture, overlay, press, startCall, test } from './callers';

test('a patient joins by a link, on one device at a time, until the call ends', async ({
  newDevice,
  online,
  platform,
}) => {
  const { world } = platform;
  const patient = platform.account('patient');
  const ann = displayName(platform.account('nurse'));
  const { nurse, link } = await callByLink(online, platform);

  const [phone, tablet] = [await newDevice(), await newDevice()];
  // The script stays unavailable until `outage.end()`, which keeps the failure text on screen long
  // enough to be checked, also for accessibility.
  const outage = platform.faults.fail('video-client.js', 503);
  await phone.goto(link);
  await expect(phone.getByText("We couldn't open the video call.")).toBeVisible();
  await expectAccessible(phone);
  // A failed opening must not use the link up: there is still one link with its status unchanged,
  // and the retry below gets in with it.
  expect(world.videoLinks.map(({ status }) => status)).toEqual(['0']);
  outage.end();
  await button(phone, 'Try again').click();
  await expectPicture(phone, ann);
  // Going back in the browser's history must not drop the call, so the nurse has to see the
  // patient's picture after it.
  await phone.evaluate(() => history.back());
  await expectPicture(nurse, displayName(patient));
  // By itself: it would lie over the pictures.
  await expect(phone.getByText('Your care team lets you in soon')).toHaveCount(0);
  // With the configuration held back, the tablet's join reaches the platform while the rest of its
  // start is still waiting. The refusal must come through in that order of events too.
  const slow = platform.faults.hold(ApiEndpoints.configuration);
  const joins = () => platform.receivedEvents(SocketEvents.joinToChatroom).length;
  // Earlier joins are in the count already, so only one beyond this baseline shows that the tablet
  // has arrived.
  const joinsBefore = joins();
  await tablet.goto(link);
  await expect.poll(joins).toBeGreaterThan(joinsBefore);
  slow.end();
  await expect(tablet.getByText('This link is already in use')).toBeVisible();
  // A refused device must not be left with an empty call lying over the message.
  await expect(overlay(tablet)).toBeHidden();

  await press(phone, 'Hang up');
  await answerAlert(phone, 'Leave call');
  await expectIdle(phone);
  await expect(phone.getByText('You can close this page')).toBeVisible();
  await expectAccessible(phone);
  // The link is free once the phone's hang-up has arrived.
  const alone = nurse.getByText('Everybody else has left');
  await expect(alone).toBeVisible();

  await closeMessage(tablet, 'This link is already in use');
  await button(tablet, 'Try again').click();
  // The tablet gets in with the same link that was refused to it before, now that the phone has
  // let go of it.
  await expectPicture(tablet, ann);
  await expect(alone).toHaveCount(0);
  // The word that the call is over may come before the one that the link is.
  const [{ holder, room }] = world.videoLinks;
  const roomId = String(room.chatRoomId);
  // The end of the call is sent through the link's holder while the nurse stays in her call. The
  // tablet therefore shows the closing page and the nurse is asked whether to go on alone, but the
  // link still works, which is why the reload below brings the tablet back.
  holder!.send(SocketEvents.videoChatRejectFromUser, { action: VideoConstants.endCall, roomId });
  await expect(tablet.getByText('You can close this page')).toBeVisible();
  await expect(alone).toBeVisible();
  await tablet.reload();
  await expectPicture(tablet, ann);
  // The question has a button to hang up, too.
  await expect(alone).toHaveCount(0);
  await press(nurse, 'Hang up');
  await expect(tablet.getByText('Your care team has ended the call')).toBeVisible();
  await expectIdle(tablet);

  // The nurse has hung up by now, so even the device that held the link first finds it expired.
  await phone.reload();
  await expect(phone.locator('ion-alert')).toContainText('This link has expired');
  // Read as properties, missing keys give undefined, where `getItem` would give null. Neither
  // storage may keep a sign-in from a guest's visit.
  expect(
    await phone.evaluate(() => [localStorage['authToken'], sessionStorage['authToken']]),
  ).toEqual([undefined, undefined]);
  // A signal between the browsers may still be on its way when its sender has left the call.
  const calls = platform.requests.filter(({ endpoint }) => endpoint !== 'signal');
  // Comparing the filtered list with an empty one, rather than its length with 0, prints the
  // refused requests when this fails.
  expect(calls.filter(({ status }) => status === 403)).toEqual([]);
});

test('who got a masked message is called only from their own answer', async ({
  online,
  platform,
}) => {
  const { world } = platform;
  const { nurse, patient } = demoAccounts;
  const otherPatient = 62;
  // The nurse and two patients make the three participants expected below. A call from this room
  // would bring the two patients together, so it must offer no call button.
  const masked = addRoom(
    world,
    { kind: ChatThreadType.MASKED, createdBy: nurse, memberIds: [patient, otherPatient] },
    [{ fromId: nurse, text: 'Who needs a new pump?' }],
  );
  // The patient's answer opens a room of its own, and that is the only place here from which a
  // call starts.
  const answer = addMaskedReply(world, masked, patient, [
    { fromId: patient, text: 'Shall we talk?' },
  ]);
  const page = await online('nurse', `${RoutePaths.chatRoom}/${masked.id}`);
  await expect(button(page, 'Participants: 3')).toBeVisible();
  await expect(button(page, 'Start a video call')).toHaveCount(0);
  // Nor does an answer to one of them belong here.
  await expect(page.locator('app-composer-area')).toContainText('Everybody who got this message');

  await page.goto(`${RoutePaths.chatRoom}/${answer.id}`);
  await startCall(page);
  await answerAlert(page, /^By link/);
  // The call is recorded some time after the tap, so it is polled for; the mailbox is read once
  // afterwards.
  await expect.poll(() => world.videoCalls.size).toBe(1);
  // The whole list is compared, so a mail to the other patient, 62, would fail the test as well.
  expect(world.mailbox.sent.map(({ to }) => to)).toEqual([platform.account('patient').username]);
});

test('a guest whom the video service does not let in can try again', async ({
  newDevice,
  online,
  platform,
}) => {
  const { link } = await callByLink(online, platform);
  const guest = await newDevice();
  // Here the join breaks off without an answer, and the guest is told to check the connection.
  // Further down it is answered with a refusal, which must end differently.
  const outage = platform.faults.fail('join', cutOff);
  await guest.goto(link);
  await expect(overlay(guest)).toContainText(
    'Please check your connection, hang up and try again.',
  );
  await press(guest, 'Hang up');
  await answerAlert(guest, 'Leave call');
  outage.end();

  const refusal = VideoConstants.vidyoFailure.invalidToken;
  // This fault has no `end()`: each join from here on is refused, so the page has to give up by
  // itself.
  platform.faults.fail('join', 401, { message: refusal });
  await button(guest, 'Try again').click();
  // One tap leads to repeated joins. No baseline is taken, so any joins received before the tap
  // count too; the overlay may close only after the page has stopped trying.
  await expect.poll(() => platform.received('join').length).toBeGreaterThan(5);
  await expect(overlay(guest)).toBeHidden();
  await expect(guest.getByText("We couldn't open the video call.")).toBeVisible();
  await expect(button(guest, 'Try again')).toBeVisible();
});

test('a link that is not ours is refused in words', async ({ page }) => {
  await page.goto('/videoAppless?token=forged');
  await expectToast(page, "This link isn't valid");
  await expect(page.getByText("We couldn't open the video call.")).toBeVisible();

  // Without a token there is nothing to join, yet the page must settle: a heading is there and no
  // loader's veil is left over it.
  await page.goto('/videoAppless');
  await expect(page.getByRole('heading', { name: 'Video call' })).toBeVisible();
  await expect(page.locator('app-loader .veil')).toHaveCount(0);
});
