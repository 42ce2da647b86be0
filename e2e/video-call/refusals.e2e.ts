import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { answerAlert } from '../support/alerts';
import { expect } from '../support/test';
import { expectToast } from '../support/toasts';
import { chatOf, expectIdle, overlay, press, startCall, test } from './callers';

test.use({ cameraPrompt: 'deny' });

test('unknown members, a missing script and a refused camera are told', async ({
  online,
  platform,
}) => {
  const withoutMembers = platform.faults.fail(ApiEndpoints.getRoomUsers, 200, {});
  const outage = platform.faults.fail('video-client.js', 503);
  const nurse = await online('nurse', chatOf(platform, 'nurse', 'patient'));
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
  await expect(nurse.locator('ion-toast')).toHaveCount(0);
  await expect(overlay(nurse)).toContainText("couldn't use your camera or microphone");
  await press(nurse, 'Hang up');
  await expectIdle(nurse);
});
