/*
 * Puts a queue of unsent messages into localStorage halfway through a sign-in, then checks which
 * entries reach the room and which stay stored.
 */
import { findRoom } from '../../local-platform/areas/messaging/rooms';
import { storageKeys } from '../../src/app/core/constants/storage-keys';
import { giveUserName, passwordField } from '../support/sign-in';
import { expect, test } from '../support/test';

test('a sign-in sends what its user left unsent, and nothing of anybody else', async ({
  page,
  platform,
}) => {
  const [nurse, scheduler] = [platform.account('nurse'), platform.account('scheduler')];
  const entry = (id: string, userId: number) => {
    return { id, uniqueId: id, userId, chatroomId: '1002', data: id, type: 'text', insert: true };
  };
  const foreign = entry('of Tom', scheduler.id);
  const key = storageKeys.failedMessages;
  await giveUserName(page, nurse);
  // The queue has to be there before the password completes the sign-in. The foreign entry stands
  // between the nurse's two, so that skipping it must neither stop the second one nor change the
  // order.
  await page.evaluate((stored) => localStorage.setItem(stored.key, JSON.stringify(stored.queue)), {
    key,
    queue: { 1002: [entry('first', nurse.id), foreign, entry('second', nurse.id)] },
  });
  const { messages } = findRoom(platform.world, 1002)!;
  const before = messages.length;

  await passwordField(page).fill(nurse.password);
  await page.keyboard.press('Enter');
  await expect
    .poll(() => page.evaluate((name) => localStorage.getItem(name), key))
    .toBe(JSON.stringify({ 1002: [foreign] }));
  expect(messages.slice(before).map(({ text }) => text)).toEqual(['first', 'second']);
});
