/*
 * Checks what becomes of a message that has been begun or is still waiting to go out. A draft has
 * to stay in its own room, follow the writer into other tabs and through reloads, and be handed
 * back when she loses the chat or signs out. Each test adds a room to the local platform, drives
 * the page as the nurse and compares the screen with the room's data. Faults, dropped sockets and
 * removed members are switched on between two steps of the page, so the order of the steps is what
 * creates each case.
 */
import { addRoom } from '../../local-platform/areas/messaging/builders';
import { postMessage, removeMember } from '../../local-platform/areas/messaging/announcements';
import { demoAccounts } from '../../local-platform/world/people';
import { MessagePriority } from '../../src/app/core/constants/chat-enumerations';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import { expectAccessible } from '../support/accessibility';
import { answerAlert } from '../support/alerts';
import { leavePage } from '../support/controls';
import { signOut } from '../support/sign-in';
import { expect, test } from '../support/test';
import { expectToast } from '../support/toasts';
import { choose } from './action-steps';
import { attachFiles, chooseFromMenu, messageBox, tapSend, writeMessage } from './composer-box';
import {
  changeRoom,
  enterRoom,
  leaveRoom,
  loadAllPages,
  messageTexts,
  roomPath,
  rowWith,
  untilRefreshed,
} from './room-page';

const { nurse, patient } = demoAccounts;

test('half a letter waits in its own room, with its quote, file and priority', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  const room = addRoom(world, {}, [{ fromId: patient, text: 'It beeps' }]);
  const other = addRoom(world, {}, [{ fromId: patient, text: 'Good morning' }]);
  // A locator is looked up anew at each check, so this one serves for the room without the file
  // and again after the way back.
  const remove = page.getByRole('button', { name: 'Remove pump.png' });
  await enterRoom(page, platform, 'nurse', room);
  // Typing goes to whatever has the focus, so this also shows that Reply moves it into the box.
  // Using fill would replace the content of the box, and the quote is part of that.
  await rowWith(page, 'It beeps').getByRole('button', { name: 'Reply' }).press('Enter');
  await page.keyboard.type('Please press the ');
  await attachFiles(page, 'pump.png');
  await chooseFromMenu(page, 'Priority');
  await page.getByRole('button', { name: 'High' }).click();
  await expect(page.locator('app-composer')).toContainText('High');

  await changeRoom(page, other);
  // Once this row shows, the other room is on screen, and the empty box below is that room's own.
  await expect(rowWith(page, 'Good morning')).toBeVisible();
  await expect(messageBox(page)).toBeEmpty();
  await expect(remove).toHaveCount(0);
  // Both rooms now hold a draft. Going back has to bring up the first one, and the single message
  // left in the other room at the end shows that this one was not sent along.
  await messageBox(page).fill('Good morning, Maria');

  await leavePage(page, () => page.goBack());
  await expect(messageBox(page)).toHaveText(/It beeps.*Please press the/);
  await expect(remove).toBeVisible();
  await expect(page.locator('app-composer')).toContainText('High');
  await tapSend(page);
  // Until the server has the new message, the last one is still "It beeps", so this check waits.
  // The ones after it can read the room at once.
  await expect.poll(() => room.messages.at(-1)).toMatchObject({ priority: 1 });
  // File and words travel in the text of one message; the s flag lets the dot match line breaks
  // between them.
  expect(room.messages.at(-1)?.text).toMatch(/pump\.png.*Please press the/s);
  expect(other.messages).toHaveLength(1);
});

test('a draft that was sent in another tab waits in none', async ({ page, platform }) => {
  const room = addRoom(platform.world, {}, [{ fromId: patient, text: 'It beeps' }]);
  await enterRoom(page, platform, 'nurse', room);
  // A page of the same context shares storage and session with the first, as two tabs of one
  // browser do.
  const other = await page.context().newPage();
  await other.goto(roomPath(room));
  // The second tab is open and empty before anything is written, so what it shows later must have
  // reached it while it was open.
  await expect(messageBox(other)).toBeEmpty();
  await chooseFromMenu(page, 'Priority');
  await page.getByRole('button', { name: 'High' }).click();
  await expect(other.locator('app-composer')).toContainText('High');
  await messageBox(page).fill('Please press');
  await expect(messageBox(other)).toHaveText('Please press');
  // The tab that sends is not the one where the draft and its priority began. The first tab
  // therefore has to clear both without having sent anything itself.
  await messageBox(other).fill('Please press the red button');
  await tapSend(other);
  await expect(rowWith(page, 'Please press the red button')).toBeVisible();
  expect(room.messages.at(-1)).toMatchObject({ priority: MessagePriority.HIGH });
  await expect(messageBox(page)).toBeEmpty();
  await expect(page.locator('app-composer')).not.toContainText('High');

  // What is begun at once is no copy of what has just gone.
  await messageBox(page).fill('Please');
  await tapSend(page);
  // The letter is also how the sent "Please" begins. A box that cleared whatever resembles the
  // sent text would lose it.
  await messageBox(page).fill('P');
  // Two rows contain the word: "Please press the red button" from before and the new "Please".
  await expect(rowWith(other, 'Please')).toHaveCount(2);
  await expect(messageBox(page)).toHaveText('P');
});

test('a message that goes out late takes nothing that was begun since', async ({
  page,
  platform,
}) => {
  const room = addRoom(platform.world, {}, [{ fromId: patient, text: 'It beeps' }]);
  await enterRoom(page, platform, 'nurse', room);
  // While this fault lasts, the message does not get through, which keeps its row at "Sending" for
  // as long as the test needs.
  const lost = platform.faults.swallowEvent(SocketEvents.userMessagetoServer);
  await messageBox(page).fill('Please press the red button');
  await tapSend(page);
  // Leaving and opening the room again shows that the waiting message outlives the view in which
  // it was sent.
  await leaveRoom(page);
  await page.getByText('It beeps').click();
  await expect(rowWith(page, 'Please press')).toContainText('Sending');
  await messageBox(page).fill('Please');
  // The fault has to end before the drop. The new connection is what sends the message again, and
  // that attempt would be swallowed too.
  lost.end();
  platform.sockets.drop();
  await expect(rowWith(page, 'Please press')).toContainText('Sent');
  // The answer from the other side comes after the late message. When its row shows, the page has
  // dealt with both, and the check of the box is not too early.
  postMessage(platform, room, { fromId: patient, text: 'It has stopped' });
  await expect(rowWith(page, 'It has stopped')).toBeVisible();
  await expect(messageBox(page)).toHaveText('Please');
});

test('a reload keeps what is written, and asks before it drops a photo that it can’t keep', async ({
  page,
  platform,
}) => {
  // As in some private windows.
  await page.addInitScript(() => Object.assign(IDBFactory.prototype, { open: undefined }));
  const room = addRoom(platform.world, {}, [{ fromId: patient, text: 'It beeps' }]);
  const questions: string[] = [];
  // With a listener in place, Playwright leaves the dialog to it, and the page hangs until it is
  // answered. Dismissing a beforeunload dialog means staying on the page.
  page.on('dialog', (dialog) => {
    questions.push(dialog.type());
    void dialog.dismiss();
  });
  // Starts a reload that must be stopped by exactly one more question. It is started from within
  // the page because page.reload() would wait for a navigation that the dismissed dialog prevents.
  const stays = async () => {
    const asked = questions.length;
    await page.evaluate(() => location.reload());
    await expect.poll(() => questions).toHaveLength(asked + 1);
  };
  await enterRoom(page, platform, 'nurse', room);
  await rowWith(page, 'It beeps').getByRole('button', { name: 'Reply' }).press('Enter');
  await page.keyboard.type('Dear Maria');
  await chooseFromMenu(page, 'Priority');
  await page.getByRole('button', { name: 'High' }).click();
  await expect(page.locator('app-composer')).toContainText('High');
  // Words, quote and priority can all be kept without the file store, so this reload goes through
  // and the list of questions stays empty.
  await page.reload();
  await expect(messageBox(page)).toHaveText(/It beeps.*Dear Maria/);
  await expect(page.locator('app-composer')).toContainText('High');
  expect(questions).toEqual([]);

  // Holding the upload keeps the photo on its way, so that there is time to try a reload after
  // sending as well.
  const slow = platform.faults.hold(ApiEndpoints.messageFileUpload);
  await attachFiles(page, 'pump.png');
  await stays();
  // The photo is still unsent when the room is left, so the question has to come outside the room
  // too.
  await leaveRoom(page);
  await stays();
  await page.goBack();
  await tapSend(page);
  await stays();
  slow.end();
  await expect(rowWith(page, 'Dear Maria')).toContainText('Sent');
  // With the upload finished nothing can be lost any more. This reload adds no question, and the
  // list ends with the three from stays: in the room, outside it, and while sending.
  await page.reload();
  await expect(rowWith(page, 'Dear Maria')).toContainText('Sent');
  await expect(messageBox(page)).toBeEmpty();
  expect(questions).toEqual(['beforeunload', 'beforeunload', 'beforeunload']);
});

test('who is taken out of a chat while writing reads why, and takes the words along', async ({
  context,
  page,
  platform,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  const room = addRoom(platform.world);
  await enterRoom(page, platform, 'nurse', room);
  // Single key presses, so that the removal meets somebody in the middle of writing.
  await messageBox(page).pressSequentially('Give 5 ml');
  removeMember(platform, room, nurse);
  const told = page.getByRole('alertdialog');
  await expect(told).toContainText('no longer part of this chat');
  // More than the pause after which a question takes the keyboard.
  await page.keyboard.type(' an hour, and not 50 ml', { delay: 120 });
  // The keys typed above include spaces, and a space presses a focused button. The question must
  // still be there afterwards, with the words in it.
  await expect(told).toContainText('Give 5 ml');
  await expectAccessible(page);
  // Puts a refusing writeText on the clipboard object itself, where it hides the one inherited
  // from the prototype. The handle holds a function that deletes it again, which brings the
  // browser's own back.
  const copy = await page.evaluateHandle(() => {
    const { clipboard } = navigator;
    clipboard.writeText = () => Promise.reject(new Error('Refused'));
    return () => Reflect.deleteProperty(clipboard, 'writeText');
  });
  await answerAlert(page, 'Copy my text');
  // A refused copy must not close the question, as the words would go with it. It asks the writer
  // to select them by hand instead.
  await expect(told).toContainText(/select the text.*Give 5 ml/);
  // A double click selects a word, so a selection that is not empty shows that the text can be
  // selected.
  await told.getByText('Give 5 ml').dblclick();
  expect(await page.evaluate(() => String(getSelection()))).not.toBe('');
  await copy.evaluate((allow) => allow());
  await answerAlert(page, 'Copy my text');
  await expect(page).toHaveURL(/messages\/active$/);
  expect(await page.evaluate(() => navigator.clipboard.readText())).toContain('Give 5 ml');

  // A question would be answered with no, and the page would stay.
  await page.evaluate(() => {
    // The title marks this document. It can only change back when a new one has loaded.
    document.title = 'Before';
    location.reload();
  });
  await expect(page).not.toHaveTitle('Before');
});

test('who was taken out of a chat without a network takes along what she wrote and chose', async ({
  context,
  page,
  platform,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  const room = addRoom(platform.world);
  await enterRoom(page, platform, 'nurse', room);
  // Refusing comes first, or the page could connect again at once. The removal then happens while
  // it is offline, and it learns of it only when connections are let in again.
  platform.sockets.refuse(true);
  platform.sockets.disconnect();
  // Three kinds of things are at stake: a message sent but still waiting, words only begun, and a
  // file.
  await writeMessage(page, 'Give 5 ml');
  await messageBox(page).fill('an hour');
  await attachFiles(page, 'pump.png');
  removeMember(platform, room, nurse);
  platform.sockets.refuse(false);
  const told = page.getByRole('alertdialog');
  await expect(told).toContainText('no longer part of this chat');
  for (const lost of ['Give 5 ml', 'an hour', 'pump.png']) await expect(told).toContainText(lost);
  // Waiting starts before the click, because a download that began earlier would be missed.
  const saved = page.waitForEvent('download');
  await answerAlert(page, 'Save text and files');
  expect((await saved).suggestedFilename()).toBe('pump.png');
  await expect(page).toHaveURL(/messages\/active$/);
  const copied = await page.evaluate(() => navigator.clipboard.readText());
  // The copied texts are separated by an empty line. Sorting makes the check independent of their
  // order; capitals sort before small letters, so "Give 5 ml" comes first.
  expect(copied.split('\n\n').sort()).toEqual(['Give 5 ml', 'an hour']);
  // Everything has been handed over, so signing out leads straight to the login page without
  // asking about a draft.
  await signOut(page);
  await expect(page).toHaveURL('/login');
});

test('who can’t open the chat any more still gets what she had begun there', async ({
  page,
  platform,
}) => {
  const room = addRoom(platform.world);
  await enterRoom(page, platform, 'nurse', room);
  await messageBox(page).fill('Give 5 ml');
  // A plain file from the same origin: the app is not running there and cannot hear of the
  // removal, but what it stored in the browser remains.
  await page.goto('/assets/i18n/en.json');
  removeMember(platform, room, nurse);
  await page.goto(roomPath(room));
  await expect(page.getByRole('alertdialog')).toContainText(/no longer part.*Give 5 ml/s);
  await answerAlert(page, 'Go to inbox');
  // Reading the question was enough. The words do not come up a second time when she signs out.
  await signOut(page);
  await expect(page).toHaveURL('/login');
});

test('signing out asks for what has only been begun, as a reload does', async ({
  page,
  platform,
}) => {
  await enterRoom(page, platform, 'nurse', addRoom(platform.world));
  await messageBox(page).fill('Dear Maria');
  await signOut(page);
  await expect(page.locator('ion-alert')).toContainText('You have begun a message');
  await answerAlert(page, 'Stay signed in');
  await expect(messageBox(page)).toHaveText('Dear Maria');
  await page.reload();
  await expect(messageBox(page)).toBeFocused();
  // The text is typed without a click into the box, so the result also shows that the cursor
  // stands behind the restored words and not before them.
  await page.keyboard.type(', good morning');
  await expect(messageBox(page)).toHaveText('Dear Maria, good morning');

  // Since this start, no chat has been opened.
  await page.goto('/home');
  await signOut(page);
  await expect(page.locator('ion-alert')).toContainText(/begun a message.*Dear Maria, good/s);
  await page.goto('/assets/i18n/en.json');
  // The session ends while the app is not running. At its next start it meets the expired session
  // with a draft still stored, and has to say that something could not be saved.
  platform.sessions.expire(platform.account('nurse'));
  await page.goto('/home');
  await expect(page.getByRole('alert')).toContainText('could not be saved');
});

test('a filter that fails leaves the room as it was, to be tried again', async ({
  page,
  platform,
}) => {
  const room = addRoom(platform.world, {}, [
    { fromId: patient, text: 'It beeps' },
    { fromId: patient, text: 'Help!', priority: MessagePriority.HIGH },
  ]);
  await enterRoom(page, platform, 'nurse', room);
  // The room's own loading should be over before the outage starts, so that the failure hits the
  // filter's request.
  await untilRefreshed(platform, 'nurse');
  await messageBox(page).fill('Dear Maria');
  const filterByPriority = async () => {
    await page.getByRole('button', { name: 'Filter messages' }).click();
    await choose(page, 'Priority');
    await choose(page, 'High');
  };
  const outage = platform.faults.fail(ApiEndpoints.getChatMessages, 500);
  await filterByPriority();
  await expectToast(page, 'answer this call with 500');
  outage.end();
  await expect(messageBox(page)).toHaveText('Dear Maria');
  await expect(messageTexts(page)).toHaveText(['It beeps', 'Help!']);
  // By default a name matches as part of a longer one. With exact, a button that said more than
  // these words would not pass.
  await expect(page.getByRole('button', { name: 'Filter messages', exact: true })).toBeVisible();
  await filterByPriority();
  // The same steps work once the outage is over, and the filter now leaves one of the two
  // messages.
  await expect(messageTexts(page)).toHaveText(['Help!']);
  await expect(messageBox(page)).toHaveText('Dear Maria');
});

test('an earlier page that does not come leaves the reader in the room', async ({
  page,
  platform,
}) => {
  // More messages than the room loads at first, so that there is an earlier page to ask for.
  const written = Array.from({ length: 30 }, (_, at) => ({ fromId: patient, text: `Day ${at}` }));
  await enterRoom(page, platform, 'nurse', addRoom(platform.world, {}, written));
  await untilRefreshed(platform, 'nurse');
  await messageBox(page).fill('Dear Maria');
  const outage = platform.faults.fail(ApiEndpoints.getChatMessages, 500);
  const earlier = page.getByRole('button', { name: 'Load earlier messages' });
  await earlier.press('Enter');
  // Opening the room accounts for two requests, so the third is the one for the earlier page.
  // Without this wait the next checks could pass before the failure had even happened.
  await expect.poll(() => platform.received(ApiEndpoints.getChatMessages).length).toBe(3);
  await expect(earlier).toBeVisible();
  await expect(messageBox(page)).toHaveText('Dear Maria');
  outage.end();
  await loadAllPages(page);
  // All 30 are there once: the failed attempt has neither skipped a page nor doubled one.
  await expect(messageTexts(page)).toHaveCount(30);
});
