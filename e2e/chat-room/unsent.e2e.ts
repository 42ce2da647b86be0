/*
 * Checks what becomes of messages that do not get through: refused ones, one that is too long to
 * send, and one already waiting in local storage. The tests bring about the failure on the
 * platform's side or in the page, then compare the rows that the nurse sees with the messages that
 * the room holds.
 */
import { addRoom } from '../../local-platform/areas/messaging/builders';
import { demoAccounts } from '../../local-platform/world/people';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import { storageKeys } from '../../src/app/core/constants/storage-keys';
import { expectAccessible } from '../support/accessibility';
import { answerAlert } from '../support/alerts';
import { expect, test } from '../support/test';
import { messageBox, tapSend, writeMessage } from './composer-box';
import { enterRoom, messageTexts, rowWith, untilInRoom } from './room-page';

const { nurse } = demoAccounts;
/** Engine.IO's own limit, at which the server cuts the connection. */
const tooLong = 1_000_000;

test('a refused message says so, and waits for its writer', async ({ page, platform }) => {
  const { rooms } = platform.sockets;
  const room = addRoom(platform.world);
  await enterRoom(page, platform, 'nurse', room);
  // Only the platform takes the nurse out of the room. Her page stays open there, so she can go on
  // writing.
  rooms.clientsIn(room.id).forEach((client) => rooms.leave(client, room.id));
  await writeMessage(page, 'Take two');
  await writeMessage(page, 'Take three');
  await expect(rowWith(page, 'Take two')).toContainText('Not sent');
  await expect(rowWith(page, 'Take three')).toContainText('Not sent');
  await expectAccessible(page);

  // The new connection brings her back into the room, which has to happen before a retry can
  // succeed.
  platform.sockets.drop();
  await untilInRoom(platform, 'nurse', room);
  await rowWith(page, 'Take three').getByRole('button', { name: 'Delete' }).click();
  await answerAlert(page, 'Delete');
  await expect(messageTexts(page)).toHaveText(['Take two']);
  // Joining again sends nothing by itself: the message goes out only on "Try again".
  expect(room.messages).toEqual([]);
  await rowWith(page, 'Take two').getByRole('button', { name: 'Try again' }).click();
  await expect(rowWith(page, 'Take two')).toContainText('Sent');
  expect(room.messages.map(({ text }) => text)).toEqual(['Take two']);
});

test('a text that the server cannot take stays in the box, and holds up no other', async ({
  page,
  platform,
}) => {
  const room = addRoom(platform.world);
  await enterRoom(page, platform, 'nurse', room);
  await messageBox(page).evaluate((box, length) => {
    box.textContent = 'x'.repeat(length);
    // Setting textContent fires no input event, so the page has to be told of the change.
    box.dispatchEvent(new Event('input', { bubbles: true }));
  }, tooLong);
  await tapSend(page);
  await page.getByText('too long to be sent').click();
  expect(await messageBox(page).evaluate((box) => box.textContent.length)).toBe(tooLong);
  expect(platform.receivedEvents(SocketEvents.userMessagetoServer)).toEqual([]);

  // An earlier version of the app has left one in the queue.
  await page.evaluate(
    ({ key, entry, length }) => {
      // The queue maps a room's id to its list of entries. This code runs in the browser, so the
      // values it needs are passed in as an argument.
      const queue = { [entry.chatroomId]: [{ ...entry, data: 'x'.repeat(length) }] };
      localStorage.setItem(key, JSON.stringify(queue));
    },
    {
      key: storageKeys.failedMessages,
      entry: { id: '002-old', uniqueId: '002-old', chatroomId: String(room.id), userId: nurse },
      length: tooLong,
    },
  );
  // The long entry waits in the same room, and must not keep this message from going out.
  await writeMessage(page, 'Urgent');
  await expect.poll(() => room.messages.map(({ text }) => text)).toEqual(['Urgent']);
  await expect(rowWith(page, 'xxx')).toContainText('Not sent');
  await untilInRoom(platform, 'nurse', room);
});
