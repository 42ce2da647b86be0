/*
 * Checks delivery and redrawing in a chat between a nurse and a patient on two pages. The first
 * test leaves the writing, the cuts and the comparing to writeThroughCuts and looks only at the
 * number of resends; the second sets up its own room and counts redraws while both sides type.
 */
import { addRoom } from '../../local-platform/areas/messaging/builders';
import { demoAccounts } from '../../local-platform/world/people';
import { expect, test } from '../support/test';
import { writeThroughCuts } from './delivery-run';
import {
  anotherPage,
  enterRoom,
  loseEndOfTyping,
  redrawsWhileTyping,
  rowWith,
  untilRefreshed,
} from './room-page';

test('messages arrive once and in order through cut connections', async ({
  browser,
  page,
  platform,
}) => {
  const patient = await anotherPage(browser, platform);
  // Losses are picked by cut % 3, so three cuts meet each kind once: nothing lost, messages
  // swallowed, answers swallowed.
  const { resent } = await writeThroughCuts(platform, { nurse: page, patient }, 3);
  // At 0 no message went out twice, and the run would say nothing about duplicates.
  expect(resent).toBeGreaterThan(0);
  await patient.context().close();
});

test('typing on either side draws no row again', async ({ browser, page, platform }) => {
  const room = addRoom(platform.world, {}, [{ fromId: demoAccounts.nurse, text: 'How are you?' }]);
  const patient = await anotherPage(browser, platform);
  await enterRoom(patient, platform, 'patient', room);
  await enterRoom(page, platform, 'nurse', room);
  // A status that changed during the count would alter the row by itself.
  await expect(rowWith(page, 'How are you?')).toContainText('Read');
  await untilRefreshed(platform, 'nurse');
  loseEndOfTyping(platform);
  expect(await redrawsWhileTyping(page, patient)).toBe(0);
  await patient.context().close();
});
