/*
 * Plays out life in a chat room: the nurse signs in to a real page while the tests act as
 * everybody else through the local platform. A test puts its rooms straight into the platform's
 * world, opens one, and then changes things from outside. postMessage, readRoom and the like are
 * given the whole platform, so an open page hears of the change at once; addMessage is given the
 * world alone, so the page must fetch to find out. Faults and routes are set before the step they
 * are to disturb. Expectations on the page retry by themselves, while plain ones on the world
 * don't, so those follow a step that has settled.
 */
import { readFileSync } from 'node:fs';
import {
  postMessage,
  readRoom,
  removeMember,
  tellDeleteStatus,
} from '../../local-platform/areas/messaging/announcements';
import { addRoom } from '../../local-platform/areas/messaging/builders';
import { addMessage, unreadMessages } from '../../local-platform/areas/messaging/messages';
import { memberOf, type Room } from '../../local-platform/areas/messaging/rooms';
import { demoAccounts } from '../../local-platform/world/people';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { expectAccessible } from '../support/accessibility';
import { answerAlert } from '../support/alerts';
import { Phone } from '../support/phone';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import { expectToast } from '../support/toasts';
import { choose } from './action-steps';
import {
  enterRoom,
  leaveRoom,
  messageTexts,
  roomPath,
  rowWith,
  untilInRoom,
  untilRefreshed,
} from './room-page';

const { nurse, patient, scheduler } = demoAccounts;
const ruth = 36;
const lines = (count: number) =>
  Array.from({ length: count }, (_, n) => ({
    fromId: n % 2 ? nurse : patient,
    text: `Line ${n}.`,
  }));

test('a room shows what happens in it: messages, readers, deletions, absences, a removal', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  const room = addRoom(world, { memberIds: [nurse, scheduler, ruth] }, [
    { fromId: patient, text: 'My pump beeps' },
    { fromId: nurse, text: 'I am on my way' },
  ]);
  // One absence has an end and no message, the other a message and no end, and the dialog must
  // cope with both. The year 2999 keeps the first from running out.
  world.person(scheduler).outOfOffice = { isOutOfOffice: true, endDateTime: '2999-02-01 09:30:00' };
  world.person(ruth).outOfOffice = { message: 'On rounds' };
  await enterRoom(page, platform, 'nurse', room);
  await expect(page.getByRole('heading', { level: 1 })).toHaveText(/Maria .* \+ 2/);

  const own = rowWith(page, 'on my way');
  await expect(own).toContainText('Sent');
  // The patient reads the room while the nurse looks on. The click waits for a button named
  // "Read", so it also proves that the label changed from "Sent" without a reload.
  readRoom(platform, room, memberOf(platform.world, room, patient)!);
  await own.getByRole('button', { name: 'Read' }).click();
  await expect(page.getByRole('dialog')).toContainText(/Read by 1 user\(s\)\s*Maria/);
  await expectAccessible(page);
  await page.keyboard.press('Escape');
  await expect(page.locator('ion-popover')).toHaveCount(0);

  const urgent = postMessage(platform, room, { fromId: patient, text: 'Air in line', priority: 1 });
  await expect(rowWith(page, 'Air in line')).toContainText('High');
  await expectAccessible(page);
  // The message is changed before it is announced, since the announcement is handed this same
  // object. The row must then lose its priority along with its text.
  urgent.deletedAt = urgent.sent;
  tellDeleteStatus(platform, room, urgent);
  await expect(rowWith(page, 'This message was deleted on')).not.toContainText(/High|Air/);

  await page.getByRole('button', { name: 'Two or more' }).click();
  await expect(page.locator('ion-modal')).toContainText(
    /End date : 02\/01\/2999 09:30 AM.*On rounds/,
  );
  await expectAccessible(page);
  await page.locator('ion-modal').getByRole('button', { name: 'Close' }).click();

  removeMember(platform, room, nurse);
  await answerAlert(page, 'Go to inbox');
  await expect(page).toHaveURL(/messages\/active$/);
});

test('earlier pages and late pictures move nothing that is being read', async ({
  page,
  platform,
}) => {
  // It stands last but one, so when it grows it pushes "The end" down, out of view unless the page
  // scrolls after it.
  const picture = { fromId: patient, text: '<img src="/late.png" alt="">' };
  const room = addRoom(platform.world, {}, [
    ...lines(43),
    picture,
    { fromId: patient, text: 'The end' },
  ]);
  // The promise puts its own resolve into arrive as it is made, so calling arrive() later lets the
  // waiting route answer. The picture thus can't load before the room is open and laid out.
  let arrive = () => {};
  const arrived = new Promise<void>((resolve) => (arrive = resolve));
  await page.route('**/late.png', async (route) => {
    await arrived;
    const body = '<svg xmlns="http://www.w3.org/2000/svg" width="200" height="600"/>';
    await route.fulfill({ body, contentType: 'image/svg+xml' });
  });
  await enterRoom(page, platform, 'nurse', room);
  arrive();
  await expect(messageTexts(page).locator('img')).toHaveJSProperty('height', 600);
  await expect(rowWith(page, 'The end')).toBeInViewport({ ratio: 0.99 });

  const earlier = page.getByRole('button', { name: 'Load earlier messages' });
  for (const [oldest, count] of [
    ['Line 25.', 40],
    ['Line 5.', 45],
  ] as const) {
    // Playwright scrolls to a button before it clicks. Doing that first keeps the click from
    // moving the list between the two measurements.
    await earlier.scrollIntoViewIfNeeded();
    const before = await rowWith(page, oldest).boundingBox();
    await earlier.click();
    await expect(messageTexts(page)).toHaveCount(count);
    // Polled, because the place may settle a moment after the rows are in. A precision of -0.5
    // allows a difference of 10^0.5 / 2, about 1.6 pixels.
    await expect
      .poll(async () => (await rowWith(page, oldest).boundingBox())?.y)
      .toBeCloseTo(before!.y, -0.5);
  }
  await expect(earlier).toHaveCount(0);
});

test('a lost connection costs neither the room nor a message', async ({ page, platform }) => {
  const room = addRoom(platform.world, {}, lines(2));
  await enterRoom(page, platform, 'nurse', room);
  // With the opening fetches over, the next call for messages is the one that follows the dropped
  // connection, and that is the one to fail.
  await untilRefreshed(platform, 'nurse');

  const outage = platform.faults.fail(ApiEndpoints.getChatMessages, 503);
  platform.sockets.drop();
  // Ending the outage before this toast could let the fetch succeed, and then nothing would have
  // been tested.
  await expectToast(page, 'answer this call with 503');
  await untilInRoom(platform, 'nurse', room);
  outage.end();
  postMessage(platform, room, { fromId: patient, text: 'Live again' });
  await expect(messageTexts(page)).toHaveText(['Line 0.', 'Line 1.', 'Live again']);

  platform.sockets.drop();
  addMessage(platform.world, room, { fromId: patient, text: 'Missed' });
  await expect(messageTexts(page)).toHaveText(['Line 0.', 'Line 1.', 'Live again', 'Missed']);

  // It counts as read, so no filter may hide it.
  await page.getByRole('button', { name: 'Filter messages' }).click();
  // None of the four messages has a priority, so "High" empties the list. The message that is
  // missed next has none either, and seeing all five rows shows that the filter was lifted for it.
  await choose(page, 'Priority');
  await choose(page, 'High');
  await expect(messageTexts(page)).toHaveCount(0);
  platform.sockets.drop();
  addMessage(platform.world, room, { fromId: patient, text: 'It bleeds' });
  await expect(messageTexts(page)).toHaveText([
    /^Line/,
    /^Line/,
    'Live again',
    'Missed',
    'It bleeds',
  ]);
});

test('only the room in view is joined and read, and it catches up when it is back', async ({
  page,
  platform,
}) => {
  const first = addRoom(platform.world, {}, [{ fromId: patient, text: 'First room' }]);
  const second = addRoom(platform.world, { createdBy: scheduler }, [
    { fromId: scheduler, text: 'Second room' },
  ]);
  // Looks the member up anew at each call, so that polling sees the state of that moment.
  const unread = () => unreadMessages(first, memberOf(platform.world, first, nurse)!);
  const present = (room: Room) => platform.sockets.rooms.clientsIn(room.id);
  const phone = await Phone.hold(page, 'android');
  await enterRoom(page, platform, 'nurse', first);

  await phone.pause();
  // The message must not be sent while the nurse is still in the room, or it would arrive live and
  // be read.
  await expect.poll(() => present(first)).toEqual([]);
  postMessage(platform, first, { fromId: patient, text: 'Are you there?' });
  expect(unread()).toHaveLength(1);
  await phone.resume();
  await expect(messageTexts(page)).toHaveText(['First room', 'Are you there?']);
  await expect.poll(unread).toHaveLength(0);

  const pushDeepLink = { state: 'group-chat', stateParams: { targetID: String(second.id) } };
  await phone.tapNotification({ 'user-data': { pushDeepLink } });
  await untilInRoom(platform, 'nurse', second);
  await expect.poll(() => present(first)).toEqual([]);
  postMessage(platform, first, { fromId: patient, text: 'Hello?' });
  // Sent after "Hello?" on purpose: once "Here" is on the page, the message to the first room has
  // had its chance to show up or be read by mistake.
  postMessage(platform, second, { fromId: scheduler, text: 'Here' });
  await expect(messageTexts(page)).toHaveText(['Second room', 'Here']);
  expect(unread()).toHaveLength(1);
});

test('the inbox counts nothing that was read in the room', async ({ page, platform }) => {
  platform.world.rooms = [];
  const room = addRoom(platform.world, {}, [{ fromId: patient, text: 'Hello' }]);
  await openSignedIn(page, platform, 'nurse', '/message-center/messages/active');
  const thread = page.locator(`#goto-chat-page-${room.id}`);
  await expect(thread).toContainText('1 Unread');
  await thread.click();
  await untilInRoom(platform, 'nurse', room);
  postMessage(platform, room, { fromId: patient, text: 'One more thing' });
  await expect(messageTexts(page)).toHaveText(['Hello', 'One more thing']);

  await leaveRoom(page);
  // Waiting for the new text first means that the missing "Unread" is judged on a row that is up
  // to date.
  await expect(thread).toContainText('One more thing');
  await expect(thread).not.toContainText('Unread');
  await expect(page.getByRole('button', { name: 'Menu', exact: true })).toBeVisible();
  await expect.poll(() => platform.reported('End Chat Session')).toHaveLength(1);
});

test('files open and download, and a foreign picture gets no token', async ({ page, platform }) => {
  const { files, links } = platform.world;
  // Stores a file as the patient's and returns its address, which is built with the name the store
  // gave it and not with the file name.
  const upload = (folder: string, fileName: string, contentType: string, content: Buffer) => {
    const { name } = files.put({ fileName, contentType, content, ownerId: patient });
    return links.to('api', `/clinic/writable/filetransfer/uploads/${patient}/${folder}/${name}`);
  };
  const photo = upload(
    'image/thumb_180x116',
    'pump.png',
    'image/png',
    readFileSync('src/assets/images/no-forms.png'),
  );
  const letter = upload('document', 'orders.docx', 'application/msword', Buffer.from('Orders'));
  // Messages carry their files as markup like this. The app has to turn it into buttons of its
  // own, which the test finds by the title.
  const picture = (url: string, title: string) =>
    `<br><img data-mediaType='image' src='${url}' ng-click='showCmisImage($event)' title='${title}'/>`;
  const room = addRoom(platform.world, {}, [
    {
      fromId: patient,
      text: picture(photo, 'pump.png') + picture('https://thief.example/a.png', 'a.png'),
    },
    {
      fromId: patient,
      text: `<img data-mediaType='document' data-src='${letter}' ng-click='showPdfOrDocs($event)' title='orders.docx'>`,
    },
  ]);
  // Requests to the foreign host are noted and cut off, so nothing leaves the machine. The address
  // must equal the written one to the letter, which rules out a token added to it.
  const foreign: string[] = [];
  await page.route('https://thief.example/**', (route) => {
    foreign.push(route.request().url());
    return route.abort();
  });
  await enterRoom(page, platform, 'nurse', room);
  await expect.poll(() => foreign[0]).toBe('https://thief.example/a.png');
  await expectAccessible(page);

  const viewer = page.locator('ion-modal');
  const closeViewer = async () => {
    await viewer.getByRole('button', { name: /Close|Back/ }).click();
    await expect(page.locator('ion-modal')).toHaveCount(0);
  };
  await page.getByRole('button', { name: 'Open pump.png' }).press('Enter');
  // The message holds the address of a thumbnail, and the viewer must show the large picture
  // instead. Its natural width stays 0 until it has really loaded.
  const fullSize = page.locator('ion-modal img[src*="/image/"]:not([src*=thumb])');
  await expect
    .poll(() => fullSize.evaluate((img: HTMLImageElement) => img.naturalWidth))
    .toBeGreaterThan(0);
  await closeViewer();

  await page.getByRole('button', { name: 'Open orders.docx' }).click();
  await expect(page.locator('ion-modal canvas').first()).toBeVisible();
  await closeViewer();

  // The wait begins before the click, or the event could be missed. The promise is awaited twice
  // below, and gives the same download both times.
  const download = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Download orders.docx' }).click();
  expect((await download).suggestedFilename()).toBe('orders.docx');
  expect(readFileSync(await (await download).path(), 'utf8')).toBe('Orders');
});

test("a stranger's room leads to the inbox", async ({ page, platform }) => {
  const room = addRoom(platform.world, { memberIds: [scheduler] }, lines(1));
  // Not with enterRoom, which would wait for the nurse to be in a room that doesn't let her in.
  await openSignedIn(page, platform, 'nurse', roomPath(room));
  await expect(page).toHaveURL(/messages\/active$/);
});
