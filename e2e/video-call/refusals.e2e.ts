/*
 * Tests of what people are told when a video call can't work: the chat's members are unknown, the
 * video script is missing, or the browser refuses the camera. The camera is denied for the whole
 * file, so a call that gets past the other obstacles still ends in that refusal. One test follows
 * the nurse who starts the call, the other a guest who came by a link and tries again until the
 * nurse ends it.
 */
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { expectAccessible } from '../support/accessibility';
import { answerAlert } from '../support/alerts';
import { button } from '../support/controls';
import { expect } from '../support/test';
import { expectToast } from '../support/toasts';
import { callByLink, chatOf, expectIdle, overlay, press, startCall, test } from './callers';

// Set at the top level, this holds for each test below; none of them can get a picture.
test.use({ cameraPrompt: 'deny' });

// The obstacles lie behind one another and are removed one at a time. The first attempt lacks the
// members, the second only the script, and the third reaches the camera, so each message has one
// cause.
test('unknown members, a missing script and a refused camera are told', async ({
  online,
  platform,
}) => {
  // The request succeeds with status 200 but carries no members. The app has to notice this from
  // the content, as no error tells it.
  const withoutMembers = platform.faults.fail(ApiEndpoints.getRoomUsers, 200, {});
  const outage = platform.faults.fail('video-client.js', 503);
  const nurse = await online('nurse', chatOf(platform, 'nurse', 'patient'));
  // The chat asks for its members as it opens, and once more when it is live.
  await expectToast(nurse, 'wrong');
  await expectToast(nurse, 'wrong');
  await startCall(nurse);
  await expectToast(nurse, 'wrong');
  withoutMembers.end();

  await startCall(nurse);
  await expectToast(nurse, 'wrong');
  await expect(overlay(nurse)).toBeHidden();
  outage.end();

  await startCall(nurse);
  await answerAlert(nurse, 'Wait');
  // Toasts of the earlier attempts must be gone, so that only the overlay speaks about the camera.
  await expect(nurse.locator('ion-toast')).toHaveCount(0);
  await expect(overlay(nurse)).toContainText("couldn't use your camera or microphone");
  await press(nurse, 'Hang up');
  await expectIdle(nurse);
});

test('a guest whose call has failed hangs up and tries again, until it is over', async ({
  newDevice,
  online,
  platform,
}) => {
  const { nurse, link } = await callByLink(online, platform);
  const guest = await newDevice();
  await guest.goto(link);
  const refused = "couldn't use your camera or microphone";
  await expect(overlay(guest)).toContainText(refused);
  await press(guest, 'Hang up');
  await answerAlert(guest, 'Leave call');
  const alone = nurse.getByText('Everybody else has left');
  await expect(alone).toBeVisible();
  await expect(button(guest, 'Try again')).toBeVisible();
  // Other pages try again by themselves then; here nobody has asked for the camera.
  await guest.evaluate(() => dispatchEvent(new Event('online')));
  // The `online` event just sent must change nothing: the page still shows its failure and waits
  // for a tap.
  await expect(guest.getByText("We couldn't open the video call.")).toBeVisible();
  await expectAccessible(guest);
  await button(guest, 'Try again').click();
  await expect(overlay(guest)).toContainText(refused);

  // The question has a button to hang up, too.
  await expect(alone).toHaveCount(0);
  await press(nurse, 'Hang up');
  await expect(guest.getByText('The call has ended')).toBeVisible();
  // Once the nurse has ended the call, another attempt would be pointless, so the button goes as
  // well.
  await expect(button(guest, 'Try again')).toHaveCount(0);
});
