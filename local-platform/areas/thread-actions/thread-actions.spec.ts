/*
 * Runs the thread actions against a started platform, through its API and a socket, and checks
 * both the answer and the room behind it. Each test begins with one room of a nurse and a
 * scheduler, which has tag 401 and holds a patient's message with tag 403. Requests go through the
 * call helper, which signs the given person in for each of them.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { ChatThreadType } from '../../../src/app/core/constants/chat-enumerations';
import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import { callServer, connectSocket } from '../../server/testing';
import { startPlatform, type RunningPlatform } from '../../start';
import { demoAccounts } from '../../world/people';
import { addMaskedReply, addRoom } from '../messaging/builders';
import { memberOf, type Room } from '../messaging/rooms';

const { nurse, patient, scheduler, partner } = demoAccounts;
const [pharmacist, disabled, ofOtherSite, otherPatient] = [36, 37, 82, 62];

let platform: RunningPlatform;
let room: Room;

beforeEach(async () => {
  // The rooms that come with the platform are dropped, so that counts over all rooms, such as the
  // unread total, depend only on what a test adds.
  platform = await startPlatform();
  platform.world.rooms = [];
  room = addRoom(platform.world, { memberIds: [nurse, scheduler], tagIds: [401] }, [
    { fromId: patient, text: 'Good morning', tagIds: [403] },
  ]);
});

afterEach(() => platform.close());

/** The answer's body, or its status when it is a refusal. */
async function call(userId: number, endpoint: string, body: object): Promise<unknown> {
  // Opens a session directly on the platform, so a test can act as any person by id without going
  // through a sign-in.
  const { token } = platform.sessions.open(platform.world.person(userId));
  // The test's room is the default target. The body is spread after it, so a test may name another
  // chatroomId.
  const answer = await callServer(platform, 'api', `/clinic/vorabel/v4/${endpoint}`, {
    method: endpoint === ApiEndpoints.deleteChatroomMessage ? 'PUT' : 'POST',
    headers: { 'authentication-token': token },
    body: JSON.stringify({ chatroomId: room.id, ...body }),
  });
  // An answer with success false or status 0 is still an ok response and comes back as its body;
  // only refusals turn into a bare number such as 403.
  return answer.ok ? answer.json() : answer.status;
}

// The bodies are functions because this table is built before beforeEach has run, when there is no
// room to take an id from.
it.each<[string, number, string, () => object]>([
  ['a stranger archives', partner, ApiEndpoints.deleteChatroomMessage, () => ({ type: 1 })],
  ['a nurse archives for all', nurse, ApiEndpoints.deleteChatroomMessage, () => ({ type: 2 })],
  ['a patient forwards', patient, ApiEndpoints.rerouteMessage, () => ({ toId: pharmacist })],
  ['a stranger forwards', pharmacist, ApiEndpoints.rerouteMessage, () => ({ toId: pharmacist })],
  ['a patient removes a tag', patient, ApiEndpoints.deleteMessageTag, () => ({ tagid: 401 })],
  [
    'a foreign room is among the pins',
    nurse,
    ApiEndpoints.updatePinStatus,
    () => ({ actionType: 'pin', chatRoomIds: [room.id, 1] }),
  ],
  [
    'a foreign room is among those to archive',
    nurse,
    ApiEndpoints.archiveInboxItems,
    () => ({ chatroomIdsArchive: [room.id, 1] }),
  ],
])('changes nothing when %s', async (_what, userId, endpoint, body) => {
  // A deep copy, because the actions change the room in place and a plain reference would equal
  // itself whatever happened.
  const before = structuredClone(room);
  expect(await call(userId, endpoint, body())).toBe(403);
  expect(room).toEqual(before);
});

// The request also asks to remove the forwarder, so the nurse's remaining membership shows that a
// failed forward is not carried out by half.
it.each([disabled, ofOtherSite, otherPatient])('forwards no chat to person %i', async (toId) => {
  const request = { toId, rerouteBehaviour: 'removeForwarder' };
  expect(await call(nurse, ApiEndpoints.rerouteMessage, request)).toMatchObject({ success: false });
  expect([
    memberOf(platform.world, room, toId),
    memberOf(platform.world, room, nurse)?.userId,
  ]).toEqual([undefined, nurse]);
});

it('tells those who have a forwarded chat open that somebody else reads it', async () => {
  const { token } = platform.sessions.open(platform.world.person(scheduler));
  const socket = connectSocket(platform, token);
  // Listening starts before the forward; an event sent earlier would be missed and the wait below
  // would never end.
  const heard = new Promise((done) => socket.once(SocketEvents.updateChatroomParticipants, done));
  // The acknowledgement is awaited so that the scheduler has the room open before the nurse
  // forwards it.
  await socket.emitWithAck(SocketEvents.joinToChatroom, { user: scheduler, room: room.id });
  await call(nurse, ApiEndpoints.rerouteMessage, { toId: pharmacist });
  expect(await heard).toEqual({ room: room.id, initiatorUserId: nurse });
  socket.disconnect();
});

it('lets nobody restore what a colleague archived', async () => {
  await call(scheduler, ApiEndpoints.deleteChatroomMessage, { type: 2 });
  // The nurse is a member and gets an answer with status 0, not a 403, and the archiving keeps the
  // scheduler's name.
  expect(await call(nurse, ApiEndpoints.restoreChatroomMessage, {})).toMatchObject({ status: 0 });
  expect(memberOf(platform.world, room, nurse)?.archivedBy).toBe(scheduler);
});

it('reads the replies with their masked message, and counts what is left', async () => {
  const masked = addRoom(
    platform.world,
    { kind: ChatThreadType.MASKED, createdBy: nurse, memberIds: [patient] },
    [{ fromId: nurse, text: 'Who needs supplies?' }],
  );
  addMaskedReply(platform.world, masked, patient, [{ fromId: patient, text: 'I do' }]);
  // The reply is read along with the masked message although only the latter is named. The one
  // left over is the patient's greeting in the room from beforeEach.
  expect(
    await call(nurse, ApiEndpoints.updateReadStatusMessage, { chatroomIds: [masked.id] }),
  ).toEqual({ status: 1, counts: { messages: 1 }, chatroomIds: String(masked.id) });
});

it('removes a tag only from where it lies', async () => {
  const [message] = room.messages;
  const remove = (body: object) => call(nurse, ApiEndpoints.deleteMessageTag, body);
  // With messageId 0 the room's own tags are searched, which hold 401 but not 403. The second call
  // finds 403 on the message and leaves the room's 401 alone.
  expect(await remove({ tagid: 403, messageId: 0 })).toMatchObject({ success: false });
  expect(await remove({ tagid: 403, messageId: message.id })).toEqual({ success: true });
  expect([room.tagIds, message.tagIds]).toEqual([[401], []]);
});
