/*
 * Sends photos while the platform holds back or refuses their upload, and checks what becomes of
 * them. Holding the upload gives a test time to type, leave the room, reload or sign out while the
 * photo is on its way; ending the hold lets it arrive or fail. Before a page is loaded anew, the
 * tests wait until the browser has kept the files.
 */
import { addRoom } from '../../local-platform/areas/messaging/builders';
import { demoAccounts } from '../../local-platform/world/people';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { expectAccessible } from '../support/accessibility';
import { answerAlert } from '../support/alerts';
import { signOut } from '../support/sign-in';
import { expect, test } from '../support/test';
import { attachFiles, messageBox, tapSend, untilFilesAreKept, writeMessage } from './composer-box';
import { enterRoom, leaveRoom, messageTexts, roomPath, rowWith } from './room-page';

test('photos that fail say why in their own rows, and leave the box to its writer', async ({
  page,
  platform,
}) => {
  const room = addRoom(platform.world);
  await enterRoom(page, platform, 'nurse', room);
  // Both faults are on the same call: the hold delays the answers until the next text is being
  // written, and the refusal makes them failures.
  const slow = platform.faults.hold(ApiEndpoints.messageFileUpload);
  const refusal = platform.faults.fail(ApiEndpoints.messageFileUpload, 200, [
    { success: false, msg: 'The disk is full.' },
  ]);
  await attachFiles(page, 'right.png');
  await writeMessage(page, 'Right leg. Dose 2');
  await attachFiles(page, 'left.png');
  await writeMessage(page, 'Left arm');
  await messageBox(page).pressSequentially('5 ml are left');
  // With the caret at the start, the word typed after the failures shows whether the box kept its
  // focus, caret and text: it has to come before the 5.
  await messageBox(page).press('Home');
  slow.end();
  for (const text of ['Right leg. Dose 2', 'Left arm']) {
    await expect(rowWith(page, text)).toContainText('Not sent');
    await expect(rowWith(page, text)).toContainText('The disk is full.');
  }
  await expectAccessible(page);
  await page.keyboard.type('Now ');
  await expect(messageBox(page)).toHaveText('Now 5 ml are left');

  refusal.end();
  await rowWith(page, 'Right leg').getByRole('button', { name: 'Try again' }).click();
  await expect(rowWith(page, 'Right leg')).toContainText('Sent');
  await rowWith(page, 'Left arm').getByRole('button', { name: 'Delete' }).click();
  await answerAlert(page, 'Delete');
  await expect(messageTexts(page)).toHaveCount(1);
  // The photo that was deleted after failing never reaches the room. The s flag lets the dot match
  // line breaks between the file's name and its text.
  expect(room.messages.map(({ text }) => text)).toEqual([
    expect.stringMatching(/right.*Right leg\. Dose 2/s),
  ]);
});

test('a photo on its way is there after a visit elsewhere and a reload, and arrives once', async ({
  page,
  platform,
}) => {
  const room = addRoom(platform.world);
  await enterRoom(page, platform, 'nurse', room);
  const slow = platform.faults.hold(ApiEndpoints.messageFileUpload);
  await attachFiles(page, 'wound.png');
  await writeMessage(page, 'The wound');
  await leaveRoom(page);
  await page.goBack();
  await expect(rowWith(page, 'The wound')).toContainText('Sending');
  await untilFilesAreKept(page);
  await page.reload();
  await expect(rowWith(page, 'The wound')).toContainText('Sending');
  // The picture comes from a data URL, so it can be shown before the platform has the file.
  await expect(rowWith(page, 'The wound').locator('img[src^=data]')).toBeVisible();
  slow.end();
  await expect(rowWith(page, 'The wound')).toContainText('Sent');
  // However the upload was resumed after the reload, the room ends up with one message.
  expect(room.messages).toHaveLength(1);
});

test('signing out asks for a photo that is still on its way', async ({ page, platform }) => {
  await enterRoom(page, platform, 'nurse', addRoom(platform.world));
  const slow = platform.faults.hold(ApiEndpoints.messageFileUpload);
  await attachFiles(page, 'wound.png');
  await tapSend(page);
  await signOut(page);
  await expect(page.locator('ion-alert')).toContainText('not sent yet: 1');
  await answerAlert(page, 'Sign out');
  await expect(page).toHaveURL('/login');
  // The hold lasts until the login page is there, so the photo can't arrive before the question is
  // asked.
  slow.end();
});

test('photos that fail in two chats are both told, though the inbox lists neither yet', async ({
  page,
  platform,
}) => {
  const { patient, scheduler } = demoAccounts;
  const rooms = [patient, scheduler].map((createdBy) => addRoom(platform.world, { createdBy }));
  const slow = platform.faults.hold(ApiEndpoints.messageFileUpload);
  const outage = platform.faults.fail(ApiEndpoints.messageFileUpload, 500);
  for (const room of rooms) {
    await enterRoom(page, platform, 'nurse', room);
    await attachFiles(page, 'wound.png');
    await writeMessage(page, `The wound, in ${room.id}`);
    await expect(rowWith(page, 'The wound')).toContainText('Sending');
    await untilFilesAreKept(page);
  }
  // Both uploads are still held when the chats are left, so they fail while neither chat is open.
  await page.goto('/home');
  await expect(page.getByRole('button', { name: 'Menu' })).toBeVisible();
  slow.end();
  // A message that is just closing is still in the page for a moment and would spoil the counts
  // below.
  const messages = page.locator('app-common-message:not(.closing)');
  await expect(messages).toHaveCount(2);
  await expectAccessible(page);
  // The names stand in the order of the rooms, patient first, so the index finds the room that
  // each message has to open.
  for (const [index, name] of ['Maria Santos', platform.account('scheduler').lastName].entries()) {
    const message = messages.filter({ hasText: name });
    await message.getByRole('button', { name: 'Open the chat' }).click();
    await expect(page).toHaveURL(roomPath(rooms[index]));
    await expect(rowWith(page, `in ${rooms[index].id}`)).toContainText('Not sent');
    // Opening a chat takes away its own message only: one is left after the first, none after the
    // second.
    await expect(messages).toHaveCount(1 - index);
  }
  outage.end();
});
