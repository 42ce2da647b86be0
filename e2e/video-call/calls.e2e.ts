/*
 * Plays whole video calls between two or three signed-in browsers, from ringing to hanging up.
 * Each test creates a chat, brings its users online, starts the call from the chat and checks what
 * every side sees. Held requests, dropped sockets and shortened timeouts bring about moments that
 * otherwise depend on luck, such as two calls at once or a vanished participant. Because a hold or
 * timeout works only on what comes after it, its place among the steps matters.
 */
import { displayName } from '../../local-platform/world/user-record';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import { expectAccessible } from '../support/accessibility';
import { answerAlert } from '../support/alerts';
import { expect } from '../support/test';
import { expectToast } from '../support/toasts';
import {
  chatOf,
  expectIdle,
  expectPicture,
  liveDevices,
  loudness,
  overlay,
  press,
  startCall,
  test,
} from './callers';

test('two see and hear each other, mute, hide and call again', async ({ online, platform }) => {
  const [ann, pat] = (['nurse', 'patient'] as const).map((one) =>
    displayName(platform.account(one)),
  );
  const chat = chatOf(platform, 'nurse', 'patient');
  // The patient is deliberately not in the chat: the call has to reach a user who is on another
  // page.
  const [nurse, patient] = await Promise.all([online('nurse', chat), online('patient')]);
  // The script for video is not loaded merely because somebody is online or has a chat open.
  expect(platform.received('video-client.js')).toEqual([]);

  await startCall(nurse);
  await expect(patient.getByText(`Video call from ${ann}`)).toBeVisible();
  await answerAlert(patient, 'Accept');
  await expectPicture(nurse, pat);
  await expectPicture(patient, ann);
  await expect.poll(() => loudness(patient, ann)).toBeGreaterThan(0.5);
  await expect(nurse.locator('#waiting-message')).toBeHidden();
  await expect(nurse.locator('ion-router-outlet#main')).toHaveAttribute('inert');
  await expect(patient.locator('ion-toast')).toHaveCount(0);
  await expectAccessible(patient);

  // Both sockets are lost and come back. The rest of this call shows that it has survived.
  const joins = () => platform.receivedEvents(SocketEvents.videoChatJoin);
  // Set before the drop to 600 seconds, ten minutes, so that no place in the call expires while
  // the sockets reconnect.
  platform.world.videoTimeouts.rejoinMs = 600_000;
  platform.sockets.drop();
  // Waiting for the joins makes sure that the steps below run on the restored connection.
  await expect.poll(joins).toHaveLength(3);

  // The second imitated camera sends nothing.
  for (const camera of ['fake_device_1', 'fake_device_2']) {
    await press(nurse, 'Switch camera');
    // The list holds exactly the microphone and one camera, so switching must also stop the camera
    // used before.
    await expect.poll(() => liveDevices(nurse)).toEqual([expect.any(String), camera]);
  }
  await press(nurse, 'Mute');
  await press(nurse, 'Camera off');
  await expectPicture(patient, ann, 'black');
  // The threshold is just above 0, since muted sound must be silence and not merely quieter.
  // Before muting, the same measurement was above 0.5.
  await expect.poll(() => loudness(patient, ann)).toBeLessThan(0.001);

  await press(patient, 'Hang up');
  await expectIdle(patient);
  await expect(nurse.getByText('Everybody else has left')).toBeVisible();
  // The nurse is alone now but still in the call: she is asked, and her devices stay in use until
  // she hangs up.
  await answerAlert(nurse, 'Hang up');
  await expectIdle(nurse);

  // Nothing of the first call is left: the nurse is seen again, and the patient chooses anew.
  await startCall(nurse);
  await answerAlert(patient, 'Accept');
  // The nurse had muted herself and switched her camera off in the first call. Now the patient
  // does the latter, which shows that the choice belongs to one call and one person.
  await press(patient, 'Camera off');
  await expectPicture(patient, ann);
  await expectPicture(nurse, pat, 'black');
  await press(nurse, 'Hang up');
  await expectToast(patient, `${ann} ended the call.`);
  await expectIdle(patient);
  // The second call leaves no additional room behind.
  await expect.poll(() => platform.world.videoRooms).toHaveLength(1);
});

test('on a slow line an accepted call shows at the tap, and can be left', async ({
  online,
  platform,
}) => {
  const chat = chatOf(platform, 'nurse', 'patient');
  const [nurse, patient] = await Promise.all([online('nurse', chat), online('patient')]);
  const line = platform.faults.hold('video-client.js');
  await startCall(nurse);
  await expect(overlay(nurse)).toContainText('Connecting…');
  // The nurse hangs up only when her request for the script is under way, so the call is left in
  // the middle of loading and not before it.
  await line.hasArrived;
  await press(nurse, 'Hang up');
  await expectIdle(nurse);
  line.end();

  // She has the script by now, and the patient fetches it as soon as it rings.
  const slow = platform.faults.hold('video-client.js');
  await startCall(nurse);
  await answerAlert(patient, 'Accept');
  // The overlay must appear while the script is still held back, so accepting shows an effect
  // without waiting for the download.
  await expect(overlay(patient)).toContainText('Connecting…');
  await press(patient, 'Hang up');
  await expectIdle(patient);
  // Leaving before the connection stands reaches the caller as a rejection.
  await expectToast(nurse, 'rejected the call');
  slow.end();
});

test('two who call each other at the same time meet', async ({ online, platform }) => {
  const [ann, sam] = (['nurse', 'scheduler'] as const).map((one) =>
    displayName(platform.account(one)),
  );
  const chat = chatOf(platform, 'nurse', 'scheduler');
  const [nurse, scheduler] = await Promise.all([online('nurse', chat), online('scheduler', chat)]);
  // Else the one who is quicker would ring before the other can call.
  const starting = platform.faults.hold('CreateVidyoRoom');
  await Promise.all([startCall(nurse), startCall(scheduler)]);
  // Both requests are in before either is answered, so neither browser knows of the other's call
  // when it starts its own.
  await expect.poll(() => platform.received('CreateVidyoRoom')).toHaveLength(2);
  starting.end();
  await expectPicture(nurse, sam);
  await expectPicture(scheduler, ann);
  // Each is calling the very person who calls, which must not be reported as being busy elsewhere.
  await expect(nurse.getByText('in another call')).toHaveCount(0);
  await expect(scheduler.getByText('in another call')).toHaveCount(0);
});

test('a third rejects, joins late and is then busy', async ({ online, platform }) => {
  const [ann, pat, sam] = (['nurse', 'patient', 'scheduler'] as const).map((one) =>
    displayName(platform.account(one)),
  );
  const chat = chatOf(platform, 'nurse', 'patient', 'scheduler');
  const [nurse, patient, scheduler] = await Promise.all([
    online('nurse', chat),
    online('patient'),
    online('scheduler'),
  ]);
  await startCall(nurse);
  await answerAlert(scheduler, 'Reject');
  await expectToast(nurse, `${sam} rejected the call.`);
  await answerAlert(patient, 'Accept');
  // Rejecting is not final: the call can still be joined from the chat while it goes on.
  await scheduler.goto(chat);
  await expect(scheduler.getByText('Shall we talk?')).toBeVisible();
  await press(scheduler, 'Join');
  await expectPicture(scheduler, ann);
  await expectPicture(scheduler, pat);
  await expectPicture(patient, sam);

  // Imitates the ringing of another call, from user 2 in room 1, while the scheduler is in this
  // one. The browser has to answer with the busy event by itself.
  await platform.push(platform.account('scheduler'), SocketEvents.videoChatToUser, {
    roomId: '1',
    fromId: '2',
  } as never);
  await expect
    .poll(() => platform.receivedEvents(SocketEvents.busyUser))
    .toMatchObject([{ args: [{ roomId: '1', fromId: '2', busyUserName: sam }] }]);

  // A busy browser drops the connection of a closed tab without a word, as if the network had gone.
  platform.world.videoTimeouts.rejoinMs = 1;
  // The timeout was cut to 1 ms first, so the patient's place is given up almost at once instead
  // of being kept for a return.
  await patient.close();
  // The two that remain are the nurse's own tile and the scheduler's.
  await expect(nurse.locator('.video-tile')).toHaveCount(2);
  await press(scheduler, 'Hang up');
  await expect(nurse.getByText('Everybody else has left')).toBeVisible();
  expect(platform.world.videoRooms).toHaveLength(1);

  // Coming back closes the question whether to wait.
  await press(scheduler, 'Join');
  // The alert has to go without an answer from the nurse, and the picture then shows that the call
  // went on.
  await expect(nurse.locator('ion-alert')).toHaveCount(0);
  await expectPicture(nurse, sam);
});

test('a call that nobody takes, and one that the caller withdraws', async ({
  online,
  platform,
}) => {
  // Held back so that the message shown while the room's users are being fetched stays long enough
  // to be seen.
  const slow = platform.faults.hold(ApiEndpoints.getRoomUsers);
  const nurse = await online('nurse', chatOf(platform, 'nurse', 'patient'));
  await startCall(nurse);
  await expect(nurse.getByText('Please wait')).toBeVisible();
  slow.end();
  // The patient has no browser open yet. She comes online only after this first call, so that the
  // next ones can ring her.
  await expect(nurse.getByText('Nobody is online')).toBeVisible();
  await answerAlert(nurse, 'Wait');
  await expect(nurse.getByText('Waiting for the others to join')).toBeVisible();
  await press(nurse, 'Hang up');

  const patient = await online('patient');
  await startCall(nurse);
  await answerAlert(patient, 'Reject');
  // With two people in the chat, one rejection leaves nobody to wait for, so the caller is asked
  // what to do.
  await expect(nurse.getByText('Nobody answered')).toBeVisible();
  await answerAlert(nurse, 'Hang up');

  await startCall(nurse);
  // The call must be ringing before it is withdrawn; otherwise the missing alert below would prove
  // nothing.
  await expect(patient.getByText('Video call from')).toBeVisible();
  await press(nurse, 'Hang up');
  await expect(patient.locator('ion-alert')).toHaveCount(0);
  await expectIdle(nurse);
});
