/*
 * Tries chat from outside, on a platform started for the test: rooms and messages are put straight
 * into its world, then accounts act on them over HTTP or a socket. `call` sends one request,
 * `inbox` builds on it, and `device` opens a socket that notes whatever the server sends it. The
 * platform and the list of open sockets are shared by the helpers and renewed around each test.
 * Much depends on order, since a device must be announced before it joins a room, and must have
 * joined before it may write there.
 */
import type { Socket } from 'socket.io-client';

import type { InboxThread } from '../../../src/app/message-center/store/inbox.records';
import type { AccountName } from '../../platform';
import { callServer, connectSocket } from '../../server/testing';
import { startPlatform, type RunningPlatform } from '../../start';
import { addPatient } from '../../world/builders';
import { daysAgo } from '../../world/clock';
import { postMessage, removeMember } from './announcements';
import { addMaskedReply, addRoom } from './builders';
import { addMessage } from './messages';
import { memberOf } from './rooms';

/**
 * User ids, for what is put into the world directly; sessions are opened by account name instead.
 * The two have to agree: one test expects a receipt under 34 because the account 'nurse' was in
 * the room.
 */
const [nurse, scheduler, patient, caregiver] = [34, 35, 61, 71];

let platform: RunningPlatform;
const sockets: Socket[] = [];

beforeEach(async () => {
  platform = await startPlatform();
});
afterEach(async () => {
  // `splice(0)` empties the list while handing over its contents, so the next test doesn't
  // disconnect these again. They go before the platform closes, while there is still a server to
  // leave.
  sockets.splice(0).forEach((socket) => socket.disconnect());
  await platform.close();
});

/**
 * A body decides the method, so leaving it out makes a GET. A form is passed on as it is, because
 * `JSON.stringify` would turn it into `{}` and lose the files.
 */
function call(account: AccountName, path: string, body?: object): Promise<Response> {
  return callServer(platform, 'api', path, {
    method: body ? 'POST' : 'GET',
    headers: { 'Authentication-Token': platform.openSession(account).token },
    body: body instanceof FormData ? body : JSON.stringify(body),
  });
}

/**
 * Even without a request this is a POST, since the default `{}` counts as a body. `ids` keeps the
 * order of the answer, which the tests on paging and pinning compare.
 */
async function inbox(account: AccountName, request: object = {}) {
  const answer = await call(account, '/clinic/vorabel/v5/message-inbox-list.php', request);
  const { data } = (await answer.json()) as {
    data: { messages: InboxThread[]; totalUnreadMessagesCount: number };
  };
  return { ...data, ids: data.messages.map(({ chatroomId }) => chatroomId) };
}

/** A device that is announced and has tried to join these rooms. */
async function device(account: AccountName, ...roomIds: number[]) {
  const user = platform.account(account).id;
  const socket = connectSocket(platform, platform.openSession(account).token);
  sockets.push(socket);
  const events: [string, unknown][] = [];
  // Listens before the device is announced, so that nothing sent in reply to that is missed. Only
  // the first argument of an event is kept.
  socket.onAny((name: string, first: unknown) => events.push([name, first]));
  await socket.emitWithAck('joinToApp', { user });
  const joins = await Promise.all(
    roomIds.map((room) => socket.emitWithAck('joinToChatroom', { user, room })),
  );
  return {
    joins,
    socket,
    // `fields` come last, so a test can replace any default, even the user or the id. Two plain
    // calls both send 'u1' and therefore count as one message repeated.
    write: (chatroomId: number, fields = {}) =>
      socket.emitWithAck('userMessagetoServer', {
        ...{ uniqueId: 'u1', data: 'Hello', userId: user, chatroomId },
        ...fields,
      }),
    heard: async (name: string) => {
      // What was sent before this answer has arrived with it.
      await socket.emitWithAck('isConnected');
      // The list is never cleared: a second look gives the earlier events again, followed by the
      // new ones.
      return events.filter(([one]) => one === name).map(([, first]) => first);
    },
  };
}

describe('the heading of a chat', () => {
  // A thread that isn't in the inbox gives undefined, which fails `toMatchObject`, so a missing
  // chat can't pass for a right heading.
  const heading = async (account: AccountName, id: number) =>
    (await inbox(account)).messages.find(({ chatroomId }) => chatroomId === id);

  it('tells staff which of two patients of one name it is, and nobody else', async () => {
    const { world } = platform;
    const [{ firstName, lastName }, born] = [world.person(patient), '11/30/1981'];
    const namesake = addPatient(world, { firstName, lastName, dateOfBirth: born });
    const members = { memberIds: [nurse, namesake.id, 81], createdBy: namesake.id };
    const { id } = addRoom(world, members, [{ fromId: namesake.id, text: 'Hello' }]);
    addMessage(world, addRoom(world), { fromId: patient, text: 'Hello' });

    const names = (await inbox('nurse')).messages.map(({ chatHeading }) => chatHeading);
    // The inbox holds other threads as well, hence `arrayContaining`. In the first heading the
    // namesake is named and user 81 is the "+ 1"; the nurse who reads it isn't counted.
    expect(names).toEqual(
      expect.arrayContaining(['Maria Santos (11/30/1981) + 1', 'Maria Santos (03/07/1950)']),
    );
    const users = await call('nurse', `/clinic/vorabel/v4/get-room-users.php?targetId=${id}`);
    expect(JSON.stringify(await users.json())).toContain(`"Maria Santos (${born})"`);
    expect(await heading('partner', id)).toMatchObject({ chatHeading: 'Maria Santos + 1' });
  });

  it('says that others read it too, and through which role', async () => {
    const { world } = platform;
    const alone = addRoom(world, { createdBy: nurse, memberIds: [scheduler] });
    const memberIds = [scheduler, 36, 42];
    const group = addRoom(world, { createdBy: nurse, memberIds });
    const ofRole = addRoom(world, { createdBy: nurse, memberIds, roleIds: [4] });
    expect(await heading('nurse', alone.id)).toMatchObject({ chatHeading: 'Tom Okafor' });
    // Three others are in the room: 35 is named, 36 and 42 make the 2.
    expect(await heading('nurse', group.id)).toMatchObject({ chatHeading: 'Tom Okafor + 2' });
    expect(await heading('nurse', ofRole.id)).toMatchObject({
      chatSubHeading: 'All with the role Scheduler',
    });
  });
});

describe('a message', () => {
  it('is stored and announced once, and read by those who are in the room', async () => {
    const room = addRoom(platform.world, { memberIds: [nurse, scheduler] });
    const [sender, inRoom, elsewhere] = await Promise.all([
      device('patient', room.id),
      device('nurse', room.id),
      device('scheduler'),
    ]);
    await sender.write(room.id);
    await sender.write(room.id);
    expect(room.messages).toHaveLength(1);
    const [{ id, sent, receipts }] = room.messages;
    // The repeat is answered with the id and time of the message already stored, so the sender can
    // match it to its own 'u1' without a second copy.
    expect(await sender.heard('updateUserMessage')).toEqual([
      { chatroomId: room.id, id, sent, unique: 'u1' },
      { chatroomId: room.id, id, sent, status: 'duplicate', clientId: 'u1' },
    ]);
    expect(await inRoom.heard('userMessage')).toMatchObject([{ id, data: 'Hello' }]);
    expect(await elsewhere.heard('messagePolling')).toMatchObject([{ args: { messageId: id } }]);
    expect(await sender.heard('messagePolling')).toEqual([]);
    // The scheduler is a member and was told by polling, but had not joined the room, so that
    // doesn't count as delivered. The sender gets no receipt either.
    expect([...receipts.keys()]).toEqual([nurse]);
  });

  it('is refused from a stranger, from outside the room, and in another’s name', async () => {
    const room = addRoom(platform.world);
    const stranger = await device('partner', room.id);
    expect(stranger.joins).toEqual(['false']);
    // In order: a stranger is refused with 403, and again when the message has no `uniqueId` and
    // carries other fields; a nurse who hasn't joined gets 409; one who has joined but writes as
    // the patient gets 403.
    const answers = [
      await stranger.write(room.id),
      await stranger.write(room.id, { chatRoomId: room.id, uniqueId: undefined, insert: true }),
      await (await device('nurse')).write(room.id),
      await (await device('nurse', room.id)).write(room.id, { userId: patient }),
    ];
    expect(answers.map(({ status }) => status)).toEqual([403, 403, 409, 403]);
    expect(room.messages).toEqual([]);
  });

  it('no longer reaches somebody who was removed while the room was open', async () => {
    const room = addRoom(platform.world);
    const removed = await device('nurse', room.id);
    removeMember(platform, room, nurse);
    postMessage(platform, room, { fromId: patient, text: 'Private' });
    expect(await removed.heard('userMessage')).toEqual([]);
    // `toMatchObject` also compares the length of an array, so this single event shows that the
    // removal was announced and 'Private' was not.
    expect(await removed.heard('messagePolling')).toMatchObject([
      { args: { removeChatroomFromListOnPolling: true } },
    ]);
  });
});

it.each<[string, (socket: Socket, roomId: number) => void]>([
  ['says so', (socket) => socket.emit('typing', false)],
  ['leaves the room', (socket, roomId) => socket.emit('leaveChatRoom', roomId)],
  ['closes the page', (socket) => socket.disconnect()],
])('typing ends when the writer %s', async (_how, end) => {
  const { id } = addRoom(platform.world, { createdBy: nurse, memberIds: [patient] });
  const [writer, reader] = await Promise.all([device('patient', id), device('nurse', id)]);
  writer.socket.emit('typing', 'Typing');
  // Nothing acknowledges `typing`, so the test waits until the reader has it. Ending sooner could
  // leave no typing to end, and the last check would prove little.
  await expect.poll(() => reader.heard('userTyping')).toEqual(['Typing']);
  end(writer.socket, id);
  await expect.poll(() => reader.heard('userTyping')).toEqual(['Typing', false]);
});

describe('a masked message', () => {
  function addMasked() {
    // With no other rooms, the tests below can compare whole lists and totals, such as exactly one
    // unread message.
    platform.world.rooms = [];
    const fields = { kind: 'masked' as const, createdBy: nurse, memberIds: [patient, caregiver] };
    return addRoom(platform.world, fields, [{ fromId: nurse, text: 'Flu shot?' }]);
  }

  it('shows no recipient anything of another', async () => {
    const masked = addMasked();
    const [one, other] = await Promise.all([
      device('patient', masked.id),
      device('caregiver', masked.id),
    ]);
    one.socket.emit('typing', 'Typing');
    // The answer also shows that the server has received the typing event sent just before on the
    // same socket, so finding none at the other recipient later isn't a matter of looking too
    // early.
    expect(await one.write(masked.id)).toMatchObject({ status: 403 });
    postMessage(platform, masked, { fromId: nurse, text: 'Until Friday.' });
    addMaskedReply(platform.world, masked, patient, [{ fromId: patient, text: 'Yes' }]);

    expect(await other.heard('userTyping')).toEqual([]);
    expect(await other.heard('updateUserMessageReadStatus')).toEqual([]);
    expect(JSON.stringify(await inbox('caregiver'))).not.toContain('Maria');
    const path = `/clinic/vorabel/v4/get-masked-reply-messages.php?chatroomId=${masked.id}`;
    expect(await (await call('caregiver', path)).json()).toEqual({ message: [] });
  });

  it('gathers its replies for its sender, and gives way to the reply for who wrote it', async () => {
    const masked = addMasked();
    const sender = await device('nurse');
    const reply = addMaskedReply(platform.world, masked, patient);
    postMessage(platform, reply, { fromId: patient, text: 'Yes' });
    expect(await sender.heard('messagePolling')).toMatchObject([
      { args: { chatroomId: reply.id, baseId: masked.id, meessageFromMaskedChild: true } },
    ]);
    // One entry in the list means that the reply isn't a thread of its own for the nurse; it only
    // shows in the counts of the masked message.
    expect(await inbox('nurse')).toMatchObject({
      messages: [{ chatroomId: masked.id, maskedSubCount: 1, maskedUnreadCount: 1 }],
      totalUnreadMessagesCount: 1,
    });
    expect((await inbox('patient')).ids).toEqual([reply.id]);
    postMessage(platform, masked, { fromId: nurse, text: 'Until Friday.' });
    // A newer masked message brings its thread back for the patient, above the reply, which stays.
    expect((await inbox('patient')).ids).toEqual([masked.id, reply.id]);
  });
});

describe('the inbox', () => {
  it('pages the demo nurse’s threads without a gap or a repeat, pinned first', async () => {
    const pages = await Promise.all([1, 2, 3].map((page) => inbox('nurse', { page })));
    const ids = pages.flatMap((page) => page.ids);
    // A page holds 20 threads, and the empty third page shows that all of them fitted on the first
    // two.
    expect([ids[0], pages[0].ids.length, pages[2].ids.length]).toEqual([1001, 20, 0]);
    expect(new Set(ids).size).toBe(ids.length);
    expect((await inbox('nurse', { archived: true })).ids).toEqual([1004, 1026]);
  });

  // Each filter alone must single out the same thread. 'AIR in' has to match across the markup and
  // in another case, and 'whitlock' isn't in the text, so the search must look beyond the
  // messages.
  it.each([
    { tagIds: [403] },
    { flagId: 3 },
    { priority: 1 },
    { mention: true },
    { unread: true },
    { searchKeyword: 'AIR in' },
    { searchKeyword: 'whitlock' },
    { siteIds: [9] },
    { chatThreadTypes: [5] },
    { dateRange: { end: new Date(daysAgo(5) * 1000).toISOString() } },
  ])('finds a thread behind the first page by %j', async (filter) => {
    const { world } = platform;
    world.rooms = [];
    const text = 'It says <b>air</b> in line';
    const wanted = addRoom(world, { createdBy: caregiver, tagIds: [403] }, [
      { fromId: caregiver, text, priority: 1, mentionedIds: [nurse], sent: daysAgo(6) },
    ]);
    memberOf(world, wanted, nurse)!.flag = 3;
    // These 21 are newer than the wanted thread, which is six days old, so with 20 to a page it
    // would come 22nd, on the second page. The nurse wrote them herself, so none is unread for
    // her.
    for (let count = 0; count < 21; count++) {
      addRoom(world, { createdBy: nurse, memberIds: [patient] }, [{ fromId: nurse, text: 'Hi' }]);
    }
    expect((await inbox('nurse', { filter })).ids).toEqual([wanted.id]);
  });

  it('lists a chat that is at no site of its reader, whichever sites are chosen', async () => {
    const { world } = platform;
    const room = addRoom(world, {}, [{ fromId: patient, text: 'I have a fever' }]);
    // The patient is now at 12 alone, which the filter below leaves out. The chat must be listed
    // all the same, or choosing sites would hide it without a word.
    world.person(patient).siteIds = [12];
    expect((await inbox('nurse', { filter: { siteIds: [7, 9] } })).ids).toContain(room.id);
  });

  it('finds no chat by words that its reader may not read', async () => {
    const texts = ['My test is positive', 'Thank you'];
    const room = addRoom(
      platform.world,
      {},
      texts.map((text) => ({ fromId: patient, text })),
    );
    // The nurse reads from the second message on, so searching for the first one's words must not
    // find the room, while 'Thank you' does.
    memberOf(platform.world, room, nurse)!.readsFromId = room.messages[1].id;
    const found = await Promise.all(
      texts.map((searchKeyword) => inbox('nurse', { filter: { searchKeyword } })),
    );
    expect(found.map(({ ids }) => ids.includes(room.id))).toEqual([false, true]);
  });
});

it('serves an upload to its owner and to the rooms that the owner has put it in', async () => {
  const { world } = platform;
  const form = new FormData();
  // The name and the declared type disagree on purpose: the file must later be served as
  // image/png, by its name, and not as the HTML it claims to be.
  form.append('file[]', new File(['<script>'], 'wound.png', { type: 'text/html' }));
  form.append('file[]', new File(['x'], 'run.exe'));
  const answer = await call('patient', '/clinic/vorabel/v4/chatfile-upload.php', form);
  const results = (await answer.json()) as { msg: string }[];
  expect(results).toMatchObject([{ success: true, view: 'image' }, { success: false }]);

  const path = `/clinic/writable/filetransfer/uploads/${patient}/image/${results[0].msg}`;
  const asPicture = (account: AccountName) =>
    callServer(platform, 'api', `${path}?auth=${platform.openSession(account).token}`);
  const room = addRoom(world);
  addMessage(world, room, { fromId: nurse, text: path });
  // The nurse's own message with the path opens nothing for her; only after the owner has posted
  // it in the room does the same request succeed.
  expect((await asPicture('nurse')).status).toBe(404);
  addMessage(world, room, { fromId: patient, text: path });
  expect((await asPicture('nurse')).headers.get('content-type')).toBe('image/png');
  expect((await call('partner', path)).status).toBe(404);
  expect((await callServer(platform, 'api', path)).status).toBe(403);
});
