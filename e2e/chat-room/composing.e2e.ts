/*
 * Tests what becomes of a message between the keyboard and the server: quotes, mentions, emoji,
 * priority, pasted text and files. A test adds a room to the platform's world, lets one or two
 * people enter it, and writes as a user would. It then compares the message shown in the list with
 * the one stored in `room.messages`, the live record. Held uploads, dropped connections and
 * failing calls are used to show that nothing is lost or sent twice.
 */
import { addRoom } from '../../local-platform/areas/messaging/builders';
import { addVirtualPatient } from '../../local-platform/world/builders';
import { demoAccounts } from '../../local-platform/world/people';
import { switchOff, switchOn } from '../../local-platform/world/settings';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { expectAccessible } from '../support/accessibility';
import { answerAlert } from '../support/alerts';
import { expect, test } from '../support/test';
import { attachFiles, chooseFromMenu, messageBox, tapSend, writeMessage } from './composer-box';
import {
  anotherPage,
  enterRoom,
  leaveRoom,
  loseEndOfTyping,
  messageTexts,
  rowWith,
  untilRefreshed,
} from './room-page';

const { nurse, patient } = demoAccounts;
const ruth = 36;

test('a nurse quotes a photo, mentions a colleague and answers urgently', async ({
  page,
  browser,
  platform,
}) => {
  const room = addRoom(platform.world, { memberIds: [nurse, ruth] });
  const phone = await anotherPage(browser, platform);
  await Promise.all([
    enterRoom(page, platform, 'nurse', room),
    enterRoom(phone, platform, 'patient', room),
  ]);

  // Both files are attached together and one is taken out again, so only the photo may go with the
  // message.
  await attachFiles(phone, 'pump.png', 'wrong.pdf');
  await phone.getByRole('button', { name: 'Remove wrong.pdf' }).click();
  await answerAlert(phone, 'Remove');
  // With the end of typing lost, "Typing" has to vanish because the message itself has come. The
  // loss is ended only after that check.
  const silence = loseEndOfTyping(platform);
  // The text ends in "@", which opens the list of people for the nurse further down but must not
  // do so for the patient.
  await messageBox(phone).pressSequentially('It beeps @');
  await expect(page.getByText('Typing')).toBeVisible();
  await expectAccessible(phone);
  await expect(phone.getByRole('listbox')).toHaveCount(0);
  await tapSend(phone);
  const photo = rowWith(page, 'It beeps');
  // A picture that fails to load has a natural width of 0, so 1 proves that the photo was really
  // fetched.
  await expect(photo.locator('app-message-text img')).toHaveJSProperty('naturalWidth', 1);
  await expect(page.getByText('Typing')).toHaveCount(0);
  silence.end();

  const reply = photo.getByRole('button', { name: 'Reply' });
  await reply.press('Enter');
  // Taking the quote away must leave the box empty and let the same message be quoted again.
  await page.getByRole('button', { name: 'Remove the quote' }).click();
  await expect(messageBox(page)).toHaveText('');
  await reply.press('Enter');
  await expect(messageBox(page)).toBeFocused();
  await page.keyboard.type('@');
  // The nurse is a member too, but isn't offered to herself.
  await expect(page.getByRole('option')).toHaveText([
    'Maria Santos Patient',
    'Ruth Varga Pharmacist',
  ]);
  await expectAccessible(page);
  // The search goes on past the space, and the letters leave one person of the two.
  await page.keyboard.type('ruth v');
  await expect(page.getByRole('option')).toHaveCount(1);
  // With the list open, Enter takes the person and sends nothing.
  await page.keyboard.press('Enter');
  await page.keyboard.type(' please look ');

  await page.getByRole('button', { name: 'Emoji' }).click();
  await expect(page.getByRole('button', { name: 'grinning face', exact: true })).toBeVisible();
  await page.getByRole('searchbox').fill('syringe');
  await page.getByRole('button', { name: 'syringe' }).click();
  // The emoji panel is still open, but the keys must go to the message again and not to the search
  // field.
  await page.keyboard.type(' Tom');
  await expectAccessible(page);
  // An empty search brings back the emoji used before, which is just the one chosen a moment ago.
  await page.getByRole('searchbox').clear();
  await expect(page.getByRole('toolbar', { name: 'Recently used' })).toHaveText('💉');
  await page.keyboard.press('Escape');
  await expect(page.locator('ion-popover')).toHaveCount(0);

  await chooseFromMenu(page, 'Priority');
  await page.getByRole('button', { name: 'High' }).click();
  await expect(page.locator('app-composer')).toContainText('High');
  await tapSend(page);
  // Checks the order of quote, mention, text and emoji. The dot before the emoji stands for one
  // character, so either kind of space will do.
  await expect(rowWith(phone, 'please look')).toContainText(
    /It beeps.*Ruth Varga.+please look.💉 Tom/,
  );
  // Priority and text belong to the message sent, and must not stay behind for the next.
  await expect(page.locator('app-composer')).not.toContainText(/High|look/);

  const [first, answer] = room.messages;
  expect(answer).toMatchObject({ priority: 1, mentionedIds: [ruth], repliedTo: [first.id] });
  // The controls and addresses that the box needs for showing a quote or a mention must not be
  // stored with the text.
  expect(answer.text).not.toMatch(/auth=|<input|close/);
});

test('only plain text is pasted, and a box that looks empty sends nothing', async ({
  page,
  platform,
}) => {
  const room = addRoom(platform.world);
  await enterRoom(page, platform, 'nurse', room);
  await messageBox(page).pressSequentially(' \n\n ');
  await tapSend(page);
  await expect(messageBox(page)).toBeEmpty();

  // The event offers the same paste as HTML and as plain text. The plain one must be taken, with
  // its "<b>" kept as characters and its line break as `<br>`.
  await messageBox(page).evaluate((box) => {
    const clipboardData = new DataTransfer();
    clipboardData.setData('text/html', '<b>bold</b>');
    clipboardData.setData('text/plain', 'one <b>\ntwo');
    box.dispatchEvent(new ClipboardEvent('paste', { clipboardData, cancelable: true }));
  });
  await tapSend(page);
  // The whole list is compared, so this also shows that the blank message from before was never
  // stored.
  await expect.poll(() => room.messages.map(({ text }) => text)).toEqual(['one &lt;b&gt;<br>two']);
});

test('what is typed after a tap on the quote goes out, with the priority of the tap before', async ({
  page,
  platform,
}) => {
  const room = addRoom(platform.world, {}, [{ fromId: patient, text: 'It beeps' }]);
  await enterRoom(page, platform, 'nurse', room);
  await rowWith(page, 'It beeps').getByRole('button', { name: 'Reply' }).press('Enter');
  // The double click puts the selection into the quote, and what is typed next must still become
  // part of the answer.
  await messageBox(page).getByText('It beeps').dblclick();
  await page.keyboard.type('Please press the button');
  await chooseFromMenu(page, 'Priority');
  await page.getByRole('button', { name: 'High' }).click();
  await tapSend(page);
  // Index 0 is the message the room began with. The answer doesn't exist at first, so the poll
  // repeats until it does.
  await expect
    .poll(() => room.messages[1])
    .toMatchObject({
      priority: 1,
      text: expect.stringContaining('Please press the button'),
    });
});

test('at a desk a chat opens to be written in, and Enter sends', async ({ page, platform }) => {
  const room = addRoom(platform.world, { memberIds: [nurse, ruth] }, [
    { fromId: patient, text: 'It beeps' },
  ]);
  await enterRoom(page, platform, 'nurse', room);
  await expect(messageBox(page)).toBeFocused();
  // The first Enter takes the mention, Shift+Enter breaks the line, and only the Enter after
  // "please look" sends.
  await page.keyboard.type('Dear @ruth');
  await page.keyboard.press('Enter');
  await page.keyboard.press('Shift+Enter');
  await page.keyboard.type('please look');
  // One message, the one the room began with: neither key has sent anything so far.
  expect(room.messages).toHaveLength(1);
  await page.keyboard.press('Enter');
  await page.keyboard.type('Thanks');
  await page.keyboard.press('Enter');
  await expect(messageBox(page)).toHaveText('');
  // The `s` flag lets the dot match the line break inside the message.
  await expect(messageTexts(page)).toHaveText([
    'It beeps',
    /Dear Ruth Varga.*please look$/s,
    'Thanks',
  ]);

  // Whatever is chosen for the message in between, the keys stay where its text was being written.
  const goOn = async (text: string) => {
    await expect(messageBox(page)).toBeFocused();
    await page.keyboard.type(text);
  };
  // The text grows around each interruption: "arm ", then from the start "Her arm ", then at the
  // end "Her arm is swollen " and "again". A caret put back in the wrong place would jumble the
  // words.
  await goOn('arm ');
  await page.keyboard.press('Home');
  await chooseFromMenu(page, 'Priority');
  await page.getByRole('button', { name: 'High' }).click();
  await goOn('Her ');
  await page.keyboard.press('End');
  await attachFiles(page, 'arm.png', 'leg.png');
  await goOn('is swollen ');
  await page.getByRole('button', { name: 'Remove leg.png' }).click();
  await answerAlert(page, 'Remove');
  await goOn('again');
  await page.keyboard.press('Enter');
  // The messages before had no priority, so this waits for the new one.
  await expect.poll(() => room.messages.at(-1)).toMatchObject({ priority: 1 });
  expect(room.messages.at(-1)?.text).toMatch(/arm\.png.*Her arm is swollen again/s);
});

test('an upload is what it was at the tap, also when the page is left', async ({
  page,
  platform,
}) => {
  const room = addRoom(platform.world);
  await enterRoom(page, platform, 'nurse', room);
  await untilRefreshed(platform, 'nurse');
  // No upload can finish until the end of this hold, so both are under way while the connection
  // drops and the page is left.
  const slow = platform.faults.hold(ApiEndpoints.messageFileUpload);
  await attachFiles(page, 'one.pdf');
  // "%20" looks like an escaped space. It must be stored as typed, neither decoded nor escaped
  // again.
  await writeMessage(page, '0.9%20 ml');
  await attachFiles(page, 'two.pdf');
  await writeMessage(page, 'second');
  // Both messages are in the list although neither file has been stored yet.
  await expect(messageTexts(page)).toHaveText([/ml/, /second/]);

  // A join must not start a running upload again.
  const joins = platform.received(ApiEndpoints.getChatMessages).length;
  platform.sockets.drop();
  // One fetch more than before the drop proves that the room was joined again. Only then does the
  // count of two messages tell that nothing was doubled.
  await expect
    .poll(() => platform.received(ApiEndpoints.getChatMessages).length)
    .toBeGreaterThan(joins);
  await expect(messageTexts(page)).toHaveCount(2);
  // The page is left first and the uploads are released after it, so they must outlive the room's
  // page.
  await leaveRoom(page);
  slow.end();

  await expect.poll(() => room.messages).toHaveLength(2);
  const uploads = platform.received(ApiEndpoints.messageFileUpload);
  // They run side by side, so either may come first.
  expect(uploads.map(({ files }) => files.map(({ name }) => name)).sort()).toEqual([
    ['one.pdf'],
    ['two.pdf'],
  ]);
  expect(room.messages.map(({ text }) => text)).toContainEqual(
    expect.stringMatching(
      /title='one\.pdf'.*<span class="comment-attachment"> 0\.9%20 ml <\/span>$/s,
    ),
  );
});

test('only its creator switches a chat to links', async ({ page, platform }) => {
  const { world } = platform;
  switchOn(world, ConfigKeys.enableApplessMessaging);
  const toLinks = page.getByRole('button', { name: 'Send them as links' });
  await enterRoom(page, platform, 'nurse', addRoom(world));
  await toLinks.click();
  await expect(page.getByText('Only the person who started this chat')).toBeVisible();

  // The same user, but now as the creator of the chat, so the switch is allowed.
  const own = addRoom(world, { createdBy: nurse, memberIds: [patient] });
  await enterRoom(page, platform, 'nurse', own);
  const outage = platform.faults.fail(ApiEndpoints.applessChatMode, 500);
  await toLinks.click();
  await answerAlert(page, 'Send as links');
  // The failed attempt is told to the user, and the button must still offer links for the second
  // try.
  await page.getByText("We couldn't change how messages are sent").click();
  outage.end();
  await toLinks.click();
  await answerAlert(page, 'Send as links');
  await expect(page.getByRole('button', { name: 'Send them in the app' })).toBeVisible();
  expect(own.isApplessMode).toBe(true);

  // With links switched off, a chat whose only other member is a virtual patient can reach nobody,
  // so Send is disabled.
  switchOff(world, ConfigKeys.enableApplessMessaging);
  const unreachable = addRoom(world, {
    createdBy: nurse,
    memberIds: [addVirtualPatient(world).id],
  });
  await enterRoom(page, platform, 'nurse', unreachable);
  await expect(page.getByRole('button', { name: 'Send', exact: true })).toBeDisabled();
});

test.describe('on a phone', () => {
  test.use({ hasTouch: true, isMobile: true });

  test("with a phone's keyboard open, the chat keeps its messages in sight", async ({
    page,
    platform,
  }) => {
    const room = addRoom(platform.world, { memberIds: [nurse] }, [
      { fromId: patient, text: 'My pump beeps' },
    ]);
    // The window is low from the start, to give the height a phone has left above its keyboard.
    await page.setViewportSize({ width: 390, height: 460 });
    await enterRoom(page, platform, 'nurse', room);
    const back = page.getByRole('button', { name: 'Back' });
    // `boundingBox` gives null for an element that isn't visible, so the list must be on the page
    // whenever this is called.
    const listHeight = async () => (await page.getByRole('log').boundingBox())!.height;
    await expect(back).toBeInViewport();
    const before = await listHeight();

    await messageBox(page).click();
    // Writing takes the bar with the Back button out of sight, and the list gets its room: over
    // 100 pixels more, polled as the layout may take a moment.
    await expect(back).not.toBeInViewport();
    await expect.poll(listHeight).toBeGreaterThan(before + 100);
    // A tap on a message leaves the box, and the Back button must return.
    await rowWith(page, 'My pump beeps').click();
    await expect(back).toBeInViewport();
  });
});
