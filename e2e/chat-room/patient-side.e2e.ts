/*
 * Follows chats from the patient's side, mostly while the clock moves: whether there is a box to
 * write in, what the patient is told, and whether the nurse gets an alert. Rooms, first settings
 * and, where it matters, the device's time are in place before the page is entered. From then on
 * the page's clock is only moved forward, so the steps of a test add up. What the page shows is
 * compared with what the platform stored or received, and a message is awaited in its room before
 * the absence of an alert is taken to mean anything.
 */
import { postMessage, removeMember } from '../../local-platform/areas/messaging/announcements';
import { addRoom } from '../../local-platform/areas/messaging/builders';
import { replyRooms } from '../../local-platform/areas/messaging/rooms';
import { addVisit } from '../../local-platform/areas/visits/visits';
import { nowInSeconds } from '../../local-platform/world/clock';
import { demoAccounts } from '../../local-platform/world/people';
import { switchOff, switchOn } from '../../local-platform/world/settings';
import type { World } from '../../local-platform/world/world';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ChatThreadType } from '../../src/app/core/constants/chat-enumerations';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { PushWire } from '../../src/app/core/constants/push-wire';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import { expectAccessible } from '../support/accessibility';
import { answerAlert } from '../support/alerts';
import { leavePage } from '../support/controls';
import { setDeviceTime } from '../support/device-time';
import { expect, test } from '../support/test';
import { expectToast } from '../support/toasts';
import {
  attachFiles,
  filesNamed,
  messageBox,
  openFileChooser,
  tapSend,
  untilFilesAreKept,
  writeMessage,
} from './composer-box';
import { enterRoom, messageTexts, pushesTo, roomPath } from './room-page';

const { nurse, patient, caregiver } = demoAccounts;

/** Five minutes before the clinic's closing time, which the device shows three hours earlier. */
const beforeClosing = { timeZone: 'America/Los_Angeles', now: '2027-07-14T14:55:00-07:00' };

/**
 * The clinic closes at 15:00 by the device's clock, so this is five minutes past it.
 */
const afterClosing = { ...beforeClosing, now: '2027-07-14T15:05:00-07:00' };

/** The tests let hours pass without a touch. */
function keepSessionsOpen({ tenant }: World): void {
  tenant.config[ConfigKeys.sessionTimeout] = '10000';
}

test('the reply window closes by itself, and the nurse’s next message opens it', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  keepSessionsOpen(world);
  world.tenant.config[ConfigKeys.messageReplyTimeout] = '24';
  // Sent 23 hours and 50 minutes ago, the message leaves 10 minutes of the 24 hours. Moving the
  // clock by 10 minutes and 30 seconds then ends the window without a reload.
  const sent = nowInSeconds() - 23 * 3600 - 50 * 60;
  const room = addRoom(world, {}, [{ fromId: nurse, text: 'How is the pump?', sent }]);
  await setDeviceTime(page, { timeZone: 'Asia/Kolkata', now: new Date() });
  await enterRoom(page, platform, 'patient', room);
  await expect(messageBox(page)).toBeVisible();

  await page.clock.fastForward('10:30');
  await expect(page.getByText("You can't reply to Ann Lee")).toBeVisible();
  await expect(messageBox(page)).toHaveCount(0);
  await expectAccessible(page);

  postMessage(platform, room, { fromId: nurse, text: 'Are you there?' });
  await messageBox(page).pressSequentially('My line is red ');
  // One minute more than the new window lasts. The draft begun inside it keeps the box open.
  await page.clock.fastForward('24:01:00');
  await expect(page.getByText('You can still finish your message')).toBeVisible();
  await expectAccessible(page);
  // These keys go to whatever has the focus, so the text is completed only if the box was neither
  // replaced nor left when the window closed.
  await page.keyboard.type('and hot');
  await tapSend(page);
  await expect.poll(() => room.messages.at(-1)?.text).toBe('My line is red and hot');

  removeMember(platform, room, nurse);
  await page.reload();
  await expect(page.getByText('This chat has been closed.')).toBeVisible();
  // A click needs exactly one match, so this also shows that a closed chat offers a single button,
  // the one that starts a new chat.
  await page.locator('app-composer-area').getByRole('button').click();
  await expect.poll(() => platform.received(ApiEndpoints.startNewChat)).toHaveLength(1);
});

test('after closing time a patient is asked whether it is urgent', async ({ page, platform }) => {
  const { world } = platform;
  keepSessionsOpen(world);
  switchOn(world, ConfigKeys.enableDoubleVerification);
  const room = addRoom(world);
  await setDeviceTime(page, beforeClosing);
  await enterRoom(page, platform, 'patient', room);
  await expect(messageBox(page)).toBeVisible();

  // From 14:55 to 15:02 on the device, two minutes past closing.
  await page.clock.fastForward('07:00');
  await expect(page.getByText('Is your message urgent')).toBeVisible();
  await expectAccessible(page);
  await page.getByRole('button', { name: 'It can wait' }).click();
  await writeMessage(page, 'A question');
  await expect.poll(() => room.messages).toHaveLength(1);
  await attachFiles(page, 'label.png');
  await tapSend(page);
  // The email is awaited first: the list of pushes would also be empty if the platform had not
  // handled anything yet.
  await expect.poll(() => platform.receivedEvents(PushWire.sendEmailNotification)).toHaveLength(1);
  expect(platform.received(ApiEndpoints.pushNotification)).toEqual([]);

  // The next morning, and the next evening.
  await page.clock.fastForward('15:00:00');
  await messageBox(page).pressSequentially('It hurts ');
  await page.clock.fastForward('10:00:00');
  await page.keyboard.type('a lot');
  await tapSend(page);
  await answerAlert(page, "It's urgent");
  await expect.poll(() => room.messages.at(-1)?.text).toBe('It hurts a lot');
});

test('an emergency is heard after a question that could wait', async ({ page, platform }) => {
  const { world } = platform;
  keepSessionsOpen(world);
  switchOn(world, ConfigKeys.enableDoubleVerification);
  const room = addRoom(world, { memberIds: [nurse, caregiver] });
  const alerts = await pushesTo(platform, 'nurse');
  await setDeviceTime(page, afterClosing);
  await enterRoom(page, platform, 'patient', room);
  const area = page.locator('app-composer-area');
  // Returns only when the text is the last one stored in the room, so that alerts counted
  // afterwards belong to a message that has arrived.
  const say = async (text: string) => {
    await writeMessage(page, text);
    await expect.poll(() => room.messages.at(-1)?.text).toBe(text);
  };

  await area.getByRole('button', { name: 'It can wait' }).click();
  await expect(area).toContainText('Staff will read this when we open.');
  await say('Which tape may I use?');
  await say('Now there is blood in the line, please help!');
  expect(await alerts()).toEqual([]);
  await expectAccessible(page);

  // Tapped twice, it must not turn back. What she has just written is urgent too, also when somebody
  // who can't help has answered.
  postMessage(platform, room, { fromId: caregiver, text: 'Oh dear' });
  // The caregiver's answer has to be on the page before the tap, so that the patient's message
  // about the blood is no longer the last one.
  await expect(page.getByText('Oh dear')).toBeVisible();
  await area.getByRole('button', { name: "It's urgent" }).evaluate((button: HTMLElement) => {
    // At once: on a busy machine, real taps may be too far apart to be one.
    button.click();
    button.click();
  });
  // One alert, for the message written before the tap: the first question is not told, and the
  // second click has not undone the first.
  await expect.poll(alerts).toHaveLength(1);
  await expect(area).toContainText('Staff get an alert when you write.');
  await say('It does not stop');
  await expect.poll(alerts).toHaveLength(2);

  // The second tap of two would come sooner.
  await page.clock.fastForward('00:01');
  await area.getByRole('button', { name: 'It can wait' }).press('Enter');
  await say('It has stopped');
  await expect(area).toContainText('Staff will read this when we open.');
  expect(await alerts()).toHaveLength(2);

  // It is on its way, and gets lost there.
  const lost = platform.faults.swallowEvent(SocketEvents.userMessagetoServer);
  // Not sent with say(), which would wait in vain for a message that never gets stored.
  await writeMessage(page, 'It bleeds again');
  await page.clock.fastForward('00:01');
  await area.getByRole('button', { name: "It's urgent" }).click();
  await expect(area).toContainText('Staff get an alert when you write.');
  expect(await alerts()).toHaveLength(2);
  lost.end();
  // The dropped connection makes the page connect again and deliver what was lost, now as urgent.
  // The count may grow by more than one, so only a rise above 2 is asked for.
  platform.sockets.disconnect(({ user }) => user.id === patient);
  await expect.poll(async () => (await alerts()).length).toBeGreaterThan(2);
  expect(room.messages.at(-1)?.text).toBe('It bleeds again');

  // From shortly after 15:05 to shortly after 06:05, or 09:05 at the clinic: it is open again, and
  // the talk of alerts has to go by itself.
  await page.clock.fastForward('15:00:00');
  await expect(area).not.toContainText('alert');
  await expect(messageBox(page)).toBeVisible();
});

test('what waits for the network is urgent as soon as its writer says so, also after a reload', async ({
  page,
  platform,
}) => {
  switchOn(platform.world, ConfigKeys.enableDoubleVerification);
  const room = addRoom(platform.world);
  const alerts = await pushesTo(platform, 'nurse');
  await setDeviceTime(page, afterClosing);
  await enterRoom(page, platform, 'patient', room);
  const area = page.locator('app-composer-area');
  // One round with text alone and one with a photo, which has to outlast the reload as well.
  for (const files of [[], ['wound.png']]) {
    const before = (await alerts()).length;
    await area.getByRole('button', { name: 'It can wait' }).click();
    // Refusing comes before disconnecting, or the page could connect again at once and send the
    // message before it is called urgent.
    platform.sockets.refuse(true);
    platform.sockets.disconnect(({ user }) => user.id === patient);
    if (files.length > 0) await attachFiles(page, ...files);
    await writeMessage(page, 'It bleeds');
    await area.getByRole('button', { name: "It's urgent" }).click();
    await expect(area).toContainText('Staff get an alert when you write.');
    // A reload before the files are stored in the browser could lose them, and the message with
    // them.
    await untilFilesAreKept(page);
    await page.reload();
    platform.sockets.refuse(false);
    await expect.poll(alerts).toHaveLength(before + 1);
  }
  // Two rounds, two messages: what was kept over a reload is not sent twice.
  await expect.poll(() => room.messages).toHaveLength(2);
});

test('a patient whose message alerts nobody at night is told so', async ({ page, platform }) => {
  keepSessionsOpen(platform.world);
  switchOff(platform.world, ConfigKeys.workingHour);
  const room = addRoom(platform.world);
  const alerts = await pushesTo(platform, 'nurse');
  // Almost two hours after closing, at 19:55 clinic time, a message still alerts the nurse, as
  // working hours are switched off here. Seven minutes later, at 20:02, it no longer does.
  await setDeviceTime(page, { ...beforeClosing, now: '2027-07-14T16:55:00-07:00' });
  await enterRoom(page, platform, 'patient', room);
  const area = page.locator('app-composer-area');
  await writeMessage(page, 'Good evening');
  await expect.poll(alerts).toHaveLength(1);
  await expect(area).not.toContainText('call us');

  await page.clock.fastForward('07:00');
  await expect(area).toContainText("If it can't wait, please call us.");
  await expectAccessible(page);
  await writeMessage(page, 'There is blood in the line');
  // Storing is awaited first, so that the unchanged count of alerts speaks for the second message
  // too.
  await expect.poll(() => room.messages).toHaveLength(2);
  expect(await alerts()).toHaveLength(1);
});

test('at night the answer to a masked message and the chat of a visit say the same', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  switchOff(world, ConfigKeys.workingHour);
  const question = { fromId: nurse, text: 'Do you need supplies?' };
  const toMany = { kind: ChatThreadType.MASKED, createdBy: nurse, memberIds: [patient] };
  const masked = addRoom(world, toMany, [question]);
  const room = addRoom(world, {}, [question]);
  const visit = addVisit(world, { chatRoomId: room.id });
  const alerts = await pushesTo(platform, 'nurse');
  // This is 22:00 at the clinic, so both chats are opened at night.
  await setDeviceTime(page, { ...beforeClosing, now: '2027-07-14T19:00:00-07:00' });

  await enterRoom(page, platform, 'patient', masked);
  await leavePage(page, () => page.getByRole('button', { name: 'Reply' }).click());
  await expect(page.locator('app-composer-area')).toContainText(
    "If it can't wait, please call us.",
  );
  await writeMessage(page, 'My line is bleeding');
  // The answer goes to a room of the patient's own, which holds the nurse's question as well: one
  // and one make two.
  await expect.poll(() => replyRooms(world, masked)[0].messages).toHaveLength(2);

  // Uses the locator declared below it, which works because the first call comes after that
  // declaration. Each call loads the page afresh.
  const openVisitChat = async () => {
    await page.goto(`/schedule-center/visits/view/${visit.key}`);
    await page.locator('#btn-chat').click();
    await answerAlert(page, 'Chat');
    await expect(chat).toContainText(question.text);
  };
  const chat = page.locator('app-chat-modal');
  await openVisitChat();
  await expect(chat).toContainText("If it can't wait, please call us.");
  await expectAccessible(page);
  await chat.getByRole('textbox').fill('My line is bleeding');
  await chat.getByRole('button', { name: 'Send', exact: true }).click();
  await expect.poll(() => room.messages).toHaveLength(2);
  expect(await alerts()).toEqual([]);

  // Left unsent on purpose: the next opening loads the page under the stricter setting, and only a
  // draft that was kept lets the patient go on writing there.
  await chat.getByRole('textbox').fill('It does not ');
  switchOn(world, ConfigKeys.restrictToBranchHour);
  await openVisitChat();
  await expect(chat).toContainText('You can still finish your message');
  // Emptying the box must not close it halfway, or there would be nothing left to type into. It
  // goes once the message is sent.
  await chat.getByRole('textbox').fill('');
  await chat.getByRole('textbox').pressSequentially('It does not stop');
  await chat.getByRole('textbox').press('Enter');
  await expect(chat).toContainText('You can write to us again when we open.');
  await expect(chat.getByRole('textbox')).toHaveCount(0);
  await expectAccessible(page);
});

test('a clinic may hold patients to its hours, but takes a photo that was begun', async ({
  page,
  platform,
}) => {
  keepSessionsOpen(platform.world);
  switchOn(platform.world, ConfigKeys.restrictToBranchHour);
  await setDeviceTime(page, beforeClosing);
  const room = addRoom(platform.world);
  await enterRoom(page, platform, 'patient', room);
  await expect(messageBox(page)).toBeVisible();
  await page.clock.fastForward('07:00');
  // A new chat would be closed too.
  await expect(page.locator('app-composer-area')).toContainText('please call us');
  await expect(page.locator('app-composer-area').getByRole('button')).toHaveCount(0);
  await expect(messageBox(page)).toHaveCount(0);
  // From 15:02 to 05:02 on the device, 08:02 at the clinic, when patients may write again.
  await page.clock.fastForward('14:00:00');
  await expect(messageBox(page)).toBeVisible();

  // The chooser is opened during hours and answered ten hours later, at 15:02. An open chooser
  // counts as a message begun, although the box is still empty.
  const camera = await openFileChooser(page);
  await page.clock.fastForward('10:00:00');
  await expect(page.getByText('You can still finish your message')).toBeVisible();
  await camera.setFiles(filesNamed('wound.png'));
  await tapSend(page);
  await expect(messageBox(page)).toHaveCount(0);
  await expect.poll(() => room.messages).toHaveLength(1);
});

test('a broadcast takes no answer, a masked message only in a room of its own', async ({
  page,
  platform,
}) => {
  // Both kinds get the same members and text, so that only the kind can make the difference.
  const toMany = (kind: ChatThreadType) =>
    addRoom(
      platform.world,
      { kind, createdBy: nurse, memberIds: [patient, caregiver], subject: 'Snow' },
      [{ fromId: nurse, text: 'Do you need supplies?' }],
    );
  await enterRoom(page, platform, 'patient', toMany(ChatThreadType.BROADCAST));
  await expect(page.getByText("This message can't be answered.")).toBeVisible();

  const masked = toMany(ChatThreadType.MASKED);
  await enterRoom(page, platform, 'patient', masked);
  const reply = page.getByRole('button', { name: 'Reply' });
  // A failed reply must leave the patient in the masked room with a button that can be pressed
  // again, and without a box.
  const outage = platform.faults.fail(ApiEndpoints.maskedMessageReply, 500);
  await reply.click();
  await expectToast(page, 'answer this call with 500');
  await expect(reply).toBeEnabled();
  await expect(messageBox(page)).toHaveCount(0);
  await expect(page.getByRole('button', { name: 'Participants' })).toHaveCount(0);
  await expect(page.getByText('Snow')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Update subject' })).toHaveCount(0);
  outage.end();

  await reply.click();
  await writeMessage(page, 'Gloves, please');
  await expect(messageTexts(page)).toHaveText(['Do you need supplies?', 'Gloves, please']);
  // The room exists only since the second press, so it can't be looked up earlier.
  const [own] = replyRooms(platform.world, masked);
  await expect(page).toHaveURL(roomPath(own));
  await expect.poll(() => own.messages.at(-1)?.text).toBe('Gloves, please');
  // The answer has not gone to the room shared with the caregiver, which still holds the question
  // alone.
  expect(masked.messages).toHaveLength(1);
});
