/*
 * Checks what the history, delivery and member routes tell different readers of the same room.
 * Every test gets a freshly started platform, builds a room directly in its world, and then asks
 * through the server as one or more signed-in people. The cases cover filters, paging, deleted
 * messages, strangers and removed members, and the secrecy among recipients of a masked message.
 */
import type {
  ChatRoomHistory,
  ChatRoomUsers,
  MessageDeliveryRecord,
} from '../../../src/app/chat-room/chat-records';
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { ChatThreadType } from '../../../src/app/core/constants/chat-enumerations';
import { callServer } from '../../server/testing';
import { startPlatform, type RunningPlatform } from '../../start';
import { demoAccounts } from '../../world/people';
import { addRoom } from '../messaging/builders';
import { markRead } from '../messaging/messages';
import { memberOf, type Room } from '../messaging/rooms';

const { nurse, patient, scheduler } = demoAccounts;
const otherPatient = 62;

let platform: RunningPlatform;
// `void` drops the value of the assignment, so the hook's promise resolves to nothing.
beforeEach(async () => void (platform = await startPlatform()));
afterEach(() => platform.close());

/**
 * Opens a session for the given person on each call, so one test can compare several readers.
 * Endpoints that begin with `coreservice` go to the core server as they are; the others need the
 * clinic's prefix on the api server.
 */
function get(userId: number, endpoint: string): Promise<Response> {
  const { token } = platform.sessions.open(platform.world.person(userId));
  const headers = { 'Authentication-Token': token };
  return endpoint.startsWith('coreservice')
    ? callServer(platform, 'core', `/${endpoint}`, { headers })
    : callServer(platform, 'api', `/clinic/vorabel/v4/${endpoint}`, { headers });
}

const historyOf = (room: Room, query = '') =>
  `${ApiEndpoints.getChatMessages}?room=${room.id}&${query}`;
const usersOf = (room: Room) =>
  `${ApiEndpoints.getRoomUsers}?targetId=${room.id}&includeArchivedUsers=true`;
/**
 * Asks about the first message, so the room must have been built with at least one.
 */
const deliveryOf = ({ messages }: Room) =>
  `coreservice/api/chatroom-message-delivery/${messages[0].id}/-1`;

/**
 * Reads the history as the nurse and joins the texts in the order of the answer, newest first. A
 * page without content gives an empty string.
 */
async function texts(room: Room, query: string): Promise<string> {
  const { content = [] } = (await (
    await get(nurse, historyOf(room, query))
  ).json()) as ChatRoomHistory;
  return content.map(({ message }) => message).join(' ');
}

// The expected texts run opposite to the order in which the room is filled below. The last row
// shows that filters add up: one message is urgent and another is flagged by the nurse, but none
// is both.
it.each([
  ['messageFilter=0', 'notice mention tagged flagged urgent'],
  ['messageFilter=1', 'mention tagged flagged urgent'],
  ['messageFilter=2', 'notice'],
  ['messagePriority=1', 'urgent'],
  ['flagVlaue=3', 'flagged'],
  ['tagIds=401,402', 'tagged'],
  [`mentionedUsers=${nurse}`, 'mention'],
  ['messagePriority=1&flagVlaue=3', ''],
])('filters the history by %s', async (query, expected) => {
  // The urgent message is flagged by the patient, not by the nurse who asks, so the flag filter
  // has to leave it out. The tagged one carries only 402, which shows that one of the tags asked
  // for is enough.
  const room = addRoom(platform.world, {}, [
    { fromId: patient, text: 'urgent', priority: 1, flags: new Map([[patient, 3]]) },
    { fromId: patient, text: 'flagged', flags: new Map([[nurse, 3]]) },
    { fromId: patient, text: 'tagged', tagIds: [402] },
    { fromId: patient, text: 'mention', mentionedIds: [nurse] },
    { fromId: 0, text: 'notice' },
  ]);
  expect(await texts(room, query)).toBe(expected);
});

it('filters before it pages, and pages by the oldest id shown', async () => {
  // Even numbers get priority 1 and odd ones 2, so 22 of the 44 lines match.
  const lines = Array.from({ length: 44 }, (_, n) => ({
    fromId: patient,
    text: `${n}`,
    priority: 1 + (n % 2),
  }));
  const room = addRoom(platform.world, {}, lines);
  // Running from 42 down to 4 in steps of two makes 20 lines, a full page although half of the
  // messages are filtered out. `messages[4]` holds the text 4, the oldest shown, so 2 and 0 are
  // left for the next page.
  expect(await texts(room, 'messagePriority=1')).toMatch(/^42 40 .* 6 4$/);
  expect(await texts(room, `messagePriority=1&last=${room.messages[4].id}`)).toBe('2 0');
});

it("keeps a deleted message's text and signature to itself", async () => {
  const room = addRoom(platform.world, {}, [
    { fromId: patient, text: 'secret', signature: 'secret.png', deletedAt: 1 },
  ]);
  // The raw text of the answer is searched, so the word would be noticed in any field, be it the
  // message or the name of the signature file.
  const answer = await (await get(nurse, historyOf(room, `id=${room.messages[0].id}`))).text();
  expect(answer).toContain('"messageStatus":0');
  expect(answer).not.toContain('secret');
});

it('tells strangers nothing, and the removed only that they are', async () => {
  const room = addRoom(platform.world, {}, [{ fromId: patient, text: 'Hello' }]);
  memberOf(platform.world, room, nurse)!.removedAt = 1;
  const statuses = (userId: number) =>
    Promise.all(
      [historyOf, deliveryOf, usersOf].map(async (of) => (await get(userId, of(room))).status),
    );
  // The statuses stand in the order history, delivery, members. Only the last route still answers
  // the removed nurse, and only with her own row.
  expect(await statuses(scheduler)).toEqual([403, 403, 403]);
  expect(await statuses(nurse)).toEqual([403, 403, 200]);
  const { data } = (await (await get(nurse, usersOf(room))).json()) as { data: ChatRoomUsers };
  expect(data.allParticipants).toMatchObject([{ userId: `${nurse}`, deleted: '1' }]);
});

it('shows the sender of a masked message its recipients, and them not each other', async () => {
  const room = addRoom(
    platform.world,
    { kind: ChatThreadType.MASKED, createdBy: nurse, memberIds: [patient, otherPatient] },
    [{ fromId: nurse, text: 'Flu shots' }],
  );
  room.members.forEach((member) => markRead(room, member));
  const known = async (userId: number) => {
    const { data } = (await (await get(userId, usersOf(room))).json()) as { data: ChatRoomUsers };
    const readers = (await (await get(userId, deliveryOf(room))).json()) as MessageDeliveryRecord[];
    return [data.allParticipants.map((one) => +one.userId), readers.map((one) => +one.userid)];
  };
  // The first list holds the members shown, the second the people in the delivery records, where
  // the sender herself does not appear.
  expect(await known(nurse)).toEqual([
    [nurse, patient, otherPatient],
    [patient, otherPatient],
  ]);
  // The patient still sees the nurse, who created the room, but finds the other patient in neither
  // list.
  expect(await known(patient)).toEqual([[nurse, patient], [patient]]);
});
