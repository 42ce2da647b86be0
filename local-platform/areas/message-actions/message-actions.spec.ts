/*
 * Tests deleting, restoring, signing, tagging and translating messages, mostly against a running
 * platform. Each test starts with a new platform and a room with one message from the nurse.
 * Requests go out over HTTP or sockets with a session opened for the acting person, and results
 * are read from the answers and from `room` and `message`. Those are the platform's own objects,
 * not copies, so a test can also set a message's state before it acts.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import { callServer, connectSocket } from '../../server/testing';
import { startPlatform, type RunningPlatform } from '../../start';
import { addStaff } from '../../world/builders';
import { nowInSeconds } from '../../world/clock';
import { demoAccounts } from '../../world/people';
import { addRoom } from '../messaging/builders';
import type { Message } from '../messaging/messages';
import type { Room } from '../messaging/rooms';
import { translate } from './word-list';

const { nurse, patient, scheduler } = demoAccounts;
/**
 * Tags by ID. `refill` is for another audience than `pump`, and `orderChange` needs approval; the
 * tests below depend on both.
 */
const [pump, refill, orderChange] = [403, 404, 407];

let platform: RunningPlatform;
let room: Room;
let message: Message;

beforeEach(async () => {
  platform = await startPlatform();
  room = addRoom(platform.world, {}, [{ fromId: nurse, text: 'Please restart the pump.' }]);
  [message] = room.messages;
});

afterEach(() => platform.close());

function tokenOf(userId: number): string {
  return platform.sessions.open(platform.world.person(userId)).token;
}

/** The answer's body, or its status when it is a refusal. */
async function call(userId: number, endpoint: string, body: object): Promise<unknown> {
  // The endpoint's prefix decides the server, the path and the method together.
  const isCore = endpoint.startsWith('coreservice/');
  const path = isCore ? `/${endpoint}` : `/clinic/vorabel/v4/${endpoint}`;
  const answer = await callServer(platform, isCore ? 'core' : 'api', path, {
    method: isCore ? 'PUT' : 'POST',
    headers: { 'authentication-token': tokenOf(userId) },
    body: JSON.stringify(body),
  });
  return answer.ok ? answer.json() : answer.status;
}

const act = (userId: number, action: string, body: object) =>
  call(userId, `${ApiEndpoints.chatSignatureAction}?action=${action}`, body);

const minutesAgo = (minutes: number) => nowInSeconds() - minutes * 60;

// The state is a function, so `minutesAgo` counts from the running test and not from when the
// table was built. The row with 30 minutes has 59 seconds to spare, since only full minutes count.
it.each<[string, number, string, () => Partial<Message>, boolean | 403]>([
  ['its sender deletes it', nurse, 'delete', () => ({}), true],
  ['another member deletes it', patient, 'delete', () => ({}), 403],
  ['it is deleted with a tag on it', nurse, 'delete', () => ({ tagIds: [pump] }), false],
  ['it is restored after 30 minutes', nurse, 'undo', () => ({ deletedAt: minutesAgo(30) }), true],
  ['it is restored after 31 minutes', nurse, 'undo', () => ({ deletedAt: minutesAgo(31) }), false],
])('decides on a message when %s', async (_what, userId, action, state, outcome) => {
  Object.assign(message, state());
  const answer = await call(userId, ApiEndpoints.messageStatusEndpoint, { id: message.id, action });
  // A refusal arrives as a bare 403, while a message in the wrong state gives a body with `status:
  // false`.
  expect(answer).toEqual(outcome === 403 ? 403 : expect.objectContaining({ status: outcome }));
  // Histories start empty, also in the undo rows, where `deletedAt` is set by hand. Only a change
  // that went through adds an entry.
  expect(message.history).toHaveLength(outcome === true ? 1 : 0);
});

it('lets only a sender with the privilege sign, and shows no signature of a deleted message', async () => {
  const sign = `data:image/png;base64,${btoa('strokes')}`;
  const [ofPatient] = addRoom(platform.world, {}, [{ fromId: patient, text: 'Hi' }]).messages;
  // Each refusal lacks one condition: the nurse has the privilege but did not send this message,
  // and the patient sent it but has no privilege.
  expect(await act(nurse, 'uploadSignature', { id: ofPatient.id, sign })).toBe(403);
  expect(await act(patient, 'uploadSignature', { id: ofPatient.id, sign })).toBe(403);

  await act(nurse, 'uploadSignature', { id: message.id, sign });
  expect(await act(patient, 'removeSignature', { id: message.id })).toBe(403);
  // A function, because the picture is fetched twice: before the message is deleted and after.
  const picture = () =>
    callServer(platform, 'api', `/clinic/writable/filetransfer/uploads/${message.signature}`);
  expect(await (await picture()).text()).toBe('strokes');
  message.deletedAt = nowInSeconds();
  expect((await picture()).status).toBe(404);
});

describe('tags', () => {
  // A valid request by default, so that each refusal below can spoil one thing. `single` carries
  // the patient the tags are about and `multiple` the tag IDs, separated by semicolons.
  const tag = (userId: number, changes: object) =>
    act(userId, 'addchattags', {
      chatroomIds: [room.id],
      id: [message.id],
      single: '0',
      multiple: `${pump}`,
      ...changes,
    });

  // Status 403 is for people who may not tag here, 422 for a request that names something unfit.
  it.each<[string, number, object, number]>([
    ['a stranger to the room', scheduler, {}, 403],
    ['a member without the privilege', patient, {}, 403],
    ['a tag of another audience', nurse, { multiple: `${pump};${refill}` }, 422],
    ['a message of another room', nurse, { id: [1] }, 422],
    ["another patient's admission", nurse, { single: patient, admissionId: 'adm-62-1' }, 422],
  ])('are refused for %s', async (_what, userId, changes, status) => {
    expect(await tag(userId, changes)).toBe(status);
    // Nothing may be applied in part: in the third row `pump` alone would be fine, yet it must not
    // stay on the message.
    expect([room.tagIds, message.tagIds]).toEqual([[], []]);
  });

  it('go on the messages that are named, else on the thread, and only once', async () => {
    expect(await tag(nurse, { multiple: `${orderChange}`, single: patient })).toEqual({
      success: true,
      approvalRequired: true,
    });
    // Without message IDs the tag goes on the room. The same request again reports no success and
    // adds no second copy.
    await tag(nurse, { id: [] });
    expect(await tag(nurse, { id: [] })).toMatchObject({ success: false });
    expect(room.tagIds).toEqual([pump]);
    // Still as the first request left it, so tagging the thread has not touched the message.
    expect(message).toMatchObject({
      tagIds: [orderChange],
      patientId: patient,
      areTagsApproved: false,
    });
  });

  it('reach staff only, and without the details of a patient who is not theirs to see', async () => {
    // George is a patient whom the staff member of site 7 may not see in detail.
    const [george, ofOtherSite] = [62, addStaff(platform.world, { siteIds: [7] }).id];
    room = addRoom(platform.world, { memberIds: [nurse, ofOtherSite] }, [
      { fromId: nurse, text: 'Hello' },
    ]);
    [message] = room.messages;
    const [sender, ...others] = [nurse, ofOtherSite, patient].map((id) =>
      connectSocket(platform, tokenOf(id)),
    );
    const join = (socket: typeof sender, user: number) =>
      socket.emitWithAck(SocketEvents.joinToChatroom, { user, room: room.id });
    // Both must be in the room before anything is tagged, or the events would pass them by.
    await Promise.all([join(others[0], ofOtherSite), join(others[1], patient)]);
    // Listens before the event is caused, so that it can't be missed.
    const heard = new Promise((done) => others[0].once(SocketEvents.updateMessageTags, done));
    const toPatient: string[] = [];
    others[1].onAny((event: string) => toPatient.push(event));

    await tag(nurse, { id: [message.id], single: george });
    const update = {
      currentChatroomId: room.id,
      messageIds: [message.id],
      tagNames: [{ id: pump }],
    };
    // The event claims another sender and carries details of the patient. What the other staff
    // member hears has neither: the server puts in the real sender and leaves the details out.
    sender.emit(SocketEvents.updateMessageTags, {
      ...update,
      updatedBy: scheduler,
      assosiatedPatient: { displayname: 'George' },
      patientTagInfo: { patientId: george },
    });
    expect(await heard).toEqual({ ...update, updatedBy: nurse });
    // Its answer comes behind whatever the patient was sent.
    await join(others[1], patient);
    // Compares the full list of events, so any news of tags sent to the patient would fail here.
    expect(toPatient).toEqual([SocketEvents.lastUserActivity]);

    const path = `/clinic/vorabel/v4/${ApiEndpoints.getChatMessages}?room=${room.id}`;
    const historyOf = async (userId: number) => {
      const headers = { 'authentication-token': tokenOf(userId) };
      return (await callServer(platform, 'api', path, { headers })).text();
    };
    // Shows that the name is in the history for someone who may see it. Without this, the next
    // line could pass just because the name is never there.
    expect(await historyOf(nurse)).toContain('Whitlock');
    expect(await historyOf(ofOtherSite)).not.toContain('Whitlock');
    [sender, ...others].forEach((socket) => socket.disconnect());
  });
});

// The first row leaves the `la` inside the tag alone, the second keeps a name as it is, and the
// third is taken for English despite its two `la`, so it comes back unchanged.
it.each([
  ['Mi <b title="la">bomba</b> pita hoy', 'en', 'My <b title="la">pump</b> beeps today', 'es'],
  ['Good morning, Maria', 'es', 'Buenos días, Maria', 'en'],
  ['My pump, la la', 'en', 'My pump, la la', 'en'],
])('translates %s into %s', (text, language, translatedText, detectedSourceLanguage) => {
  expect(translate(text, language)).toEqual({ translatedText, detectedSourceLanguage });
});
