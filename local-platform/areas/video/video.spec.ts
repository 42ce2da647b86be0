/*
 * Plays out video calls, and the joining of a room by token or by link, on a local platform that
 * is started for each test, with clients connected over Socket.IO. Tests send room events with
 * `say`, which waits for the server, and then read what a client received with `heard`. Reading
 * empties the list, so an expectation covers only what came since the previous read. Sockets
 * opened through `online` gather in a shared array and are disconnected before the platform
 * closes.
 */
import type { Socket } from 'socket.io-client';

import { VideoConstants } from '../../../src/app/core/constants/video-constants';
import type { AccountName } from '../../platform';
import { callServer, connectSocket } from '../../server/testing';
import { startPlatform, type RunningPlatform } from '../../start';
import { linksIn } from '../../world/mailbox';
import { addRoom } from '../messaging/builders';
import { sendLinks } from './links';
import type { VideoRoom } from './records';
import { addVideoRoom } from './video-rooms';

const { invalidResourceId, invalidToken } = VideoConstants.vidyoFailure;

let platform: RunningPlatform;
let room: VideoRoom;
let roomId: string;
const sockets: Socket[] = [];

beforeEach(async () => {
  platform = await startPlatform();
  // The order of the names matters: the nurse comes first and so creates the room, while the
  // patient and the scheduler become its members.
  const [createdBy, ...memberIds] = (['nurse', 'patient', 'scheduler'] as const).map(
    (name) => platform.account(name).id,
  );
  roomId = String(addRoom(platform.world, { createdBy, memberIds }).id);
  room = addVideoRoom(platform.world, Number(roomId), createdBy);
});

afterEach(async () => {
  // `splice(0)` empties the shared array as it hands over the sockets, so the next test starts
  // with none.
  sockets.splice(0).forEach((socket) => socket.disconnect());
  await platform.close();
});

/**
 * Without a token a new session is opened; passing an earlier token brings the same session back,
 * as `reconnect` does below.
 */
async function online(name: AccountName, token = platform.openSession(name).token) {
  const socket = connectSocket(platform, token);
  sockets.push(socket);
  const heard: string[] = [];
  // An event is recorded by its `action` if it has one, otherwise by its name. Listening starts
  // before the join, so nothing sent in response to that is missed.
  socket.onAny((event: string, data?: { action?: string }) => heard.push(data?.action ?? event));
  await socket.emitWithAck('joinToApp', { user: platform.account(name).id });
  /** Resolves when the server has dealt with it. */
  const say = (event: string, data: object = {}) =>
    socket.emit(event, { roomId, roomData: room.record, ...data }).emitWithAck('isConnected');
  return {
    socket,
    token,
    say,
    // The round trip comes first: Socket.IO keeps the order on a connection, so what the server
    // sent before its acknowledgement is already in the list.
    heard: () => socket.emitWithAck('isConnected').then(() => heard.splice(0)),
  };
}

function post(server: 'video' | 'api', path: string, body: object, headers = {}) {
  return callServer(platform, server, path, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', ...headers },
    body: JSON.stringify(body),
  });
}

it('tells the caller that nobody comes after the last answer, and hears no stranger', async () => {
  const [nurse, patient, scheduler, stranger] = await Promise.all(
    (['nurse', 'patient', 'scheduler', 'partner'] as const).map((name) => online(name)),
  );
  // The nurse created this room, so an attempt by the patient must not start a call.
  await patient.say('videoChatInitiate');
  expect(platform.world.videoCalls.size).toBe(0);

  await nurse.say('videoChatInitiate');
  // The partner is no member of the room. Neither message may show up in the nurse's list, nor may
  // the partner hear anything.
  await stranger.say('videoChatJoin');
  await stranger.say('videoChatReject', { action: 'initiator' });
  await patient.say('busyUser');
  expect([await nurse.heard(), await stranger.heard()]).toEqual([['userBusy'], []]);
  // The patient was busy, so this refusal is the last answer due, and the caller hears a second
  // event after it.
  await scheduler.say('videoChatReject', { action: 'notAccept' });
  expect(await nurse.heard()).toEqual(['notAccept', 'allUsersNotAccept']);
});

it('brings the later of two callers into the call of the first, and says so to neither', async () => {
  const [nurse, scheduler] = [await online('nurse'), await online('scheduler')];
  // A second video room for the same chat, created by the scheduler. Her own call must end up in
  // the nurse's room, which `leadsTo` records as the very same object.
  const own = addVideoRoom(platform.world, Number(roomId), platform.account('scheduler').id);
  await nurse.say('videoChatInitiate');
  await scheduler.say('busyUser');
  await scheduler.say('videoChatInitiate', { roomData: own.record });
  expect(await nurse.heard()).toEqual(['userAccpetYourCall', 'userJoinedToRoom']);
  expect(own.leadsTo).toBe(room);
  expect((await scheduler.heard()).at(-1)).toBe('userAccpetYourCall');

  // Having left, she is busy like anybody else, and can come back.
  await scheduler.say('videoChatReject', { action: 'initiator' });
  expect(await scheduler.heard()).toEqual(['onGoingVideoCall']);
  expect(await nurse.heard()).toEqual(['userLeftRoom']);
});

it('counts a join once, and ends the call when the caller disconnects', async () => {
  const [nurse, patient, scheduler] = await Promise.all(
    (['nurse', 'patient', 'scheduler'] as const).map((name) => online(name)),
  );
  await nurse.say('videoChatInitiate');
  await patient.say('videoChatJoin');
  // The repeated join is deliberate: the nurse must still hear just one pair of events.
  await patient.say('videoChatJoin');
  expect(await nurse.heard()).toEqual(['userAccpetYourCall', 'userJoinedToRoom']);

  nurse.socket.disconnect();
  // A disconnect has no acknowledgement to wait for, so the test polls until the call is gone.
  await expect.poll(() => platform.world.videoCalls.size).toBe(0);
  expect((await patient.heard()).at(-1)).toBe('endcall');
  // The scheduler never joined: she hears the ring and then 'initiator', where the patient, who
  // was in the call, gets 'endcall'.
  expect(await scheduler.heard()).toEqual(['videoChatToUser', 'initiator']);
});

it('does not wait for a tab that was closed', async () => {
  const [nurse, patient] = [await online('nurse'), await online('patient')];
  await nurse.say('videoChatInitiate');
  await patient.say('videoChatJoin');
  await nurse.heard();
  // Otherwise the client would connect again by itself after the close.
  patient.socket.io.reconnection(false);
  const { ws } = patient.socket.io.engine.transport as unknown as { ws: WebSocket };
  // 1001 is the WebSocket code for "going away", which a browser sends when a page is closed.
  ws.close(1001);
  // Each attempt empties the list, so the poll succeeds on the one that finds the event.
  await expect.poll(() => nurse.heard()).toEqual(['userLeftRoom']);
});

describe('a lost connection', () => {
  // Cuts the nurse off in the middle of a call. Closing the engine beneath the socket sends no
  // Socket.IO disconnect packet, and the poll waits until the server has noticed the loss.
  async function loseCaller() {
    const [nurse, patient] = [await online('nurse'), await online('patient')];
    await nurse.say('videoChatInitiate');
    await patient.say('videoChatJoin');
    await patient.heard();
    nurse.socket.io.reconnection(false);
    nurse.socket.io.engine.close();
    await expect.poll(() => platform.sockets.devicesOf(platform.account('nurse'))).toEqual([]);
    return { patient, reconnect: () => online('nurse', nurse.token) };
  }

  it('leaves the call running, and its caller the caller', async () => {
    const { patient, reconnect } = await loseCaller();
    const nurse = await reconnect();
    await nurse.say('videoChatJoin', { reconnect: false });
    expect([await nurse.heard(), await patient.heard()]).toEqual([[], []]);
    // From someone who only joined, this message gives 'userLeftRoom', as in the test with two
    // callers. Here 'endcall' shows that the nurse is still the caller.
    await nurse.say('videoChatReject', { action: 'initiator' });
    expect(await patient.heard()).toEqual(['endcall']);
  });

  it('does not lose a hang-up that was made meanwhile', async () => {
    const { patient, reconnect } = await loseCaller();
    // The hang-up is sent without joining the call again first.
    await (await reconnect()).say('videoChatReject', { action: 'initiator' });
    expect(await patient.heard()).toEqual(['endcall']);
  });

  it('ends the call when it stays away, and says so to a late return', async () => {
    // Set before the call begins, so that the wait for a return runs out almost at once.
    platform.world.videoTimeouts.rejoinMs = 1;
    const { patient, reconnect } = await loseCaller();
    await expect.poll(() => platform.world.videoCalls.size).toBe(0);
    const nurse = await reconnect();
    await nurse.say('videoChatJoin', { reconnect: false });
    expect([await nurse.heard(), await patient.heard()]).toEqual([['initiator'], ['endcall']]);
  });
});

it('ends a ring whose device never reports back', async () => {
  platform.world.videoTimeouts.ringMs = 1;
  // The patient is connected but never answers, so only the timeout can end the ring.
  const [nurse] = [await online('nurse'), await online('patient')];
  await nurse.say('videoChatInitiate');
  // The call itself must still be there: without it the optional chain gives undefined, which is
  // not 0.
  await expect.poll(() => platform.world.videoCalls.get(Number(roomId))?.ringingIds.size).toBe(0);
  expect(await nurse.heard()).toEqual(['notAccept', 'allUsersNotAccept']);
});

// Each row spoils one field of an otherwise valid request. The last two keep the good token, so
// what fails is the room's key or PIN.
it.each([
  ['an unknown token', { token: 'made-up' }, invalidToken],
  ['a wrong key', { roomKey: 'other' }, invalidResourceId],
  ['a wrong PIN', { roomPin: '0' }, invalidResourceId],
])('keeps %s out of a video room', async (_what, wrong, message) => {
  platform.world.videoTokens.add('good');
  const answer = await post('video', '/join', { ...room.record, token: 'good', ...wrong });
  expect(await answer.json()).toEqual({ message });
});

it('refuses to call by link who has unsubscribed', () => {
  // This alone leaves nobody to send to, although the nurse and the scheduler are in the chat too.
  platform.account('patient').optedOutOf = ['email', 'sms'];
  expect(() => sendLinks(platform.world, room)).toThrow('Nobody in this chat can be sent a link.');
  expect(platform.world.videoLinks).toEqual([]);
});

it("confines a link's session to its room", async () => {
  const { world } = platform;
  sendLinks(world, room);
  const [link] = world.mailbox.of(platform.account('patient')).flatMap(linksIn);
  const api = (path: string, token = '') =>
    callServer(platform, 'api', `/clinic/vorabel/v4/${path}`, {
      headers: { 'Authentication-Token': token },
    });
  // The link's query string is passed on as it is, and exchanged for a session token and a user
  // id.
  const verified = await api(`verify-appless-video-token.php${new URL(link).search}`);
  const { authenticationToken, userId } = (await verified.json()).userData;
  const otherRoom = addRoom(world).id;

  const members = (id: unknown) => api(`get-room-users.php?targetId=${id}`, authenticationToken);
  expect([(await members(roomId)).status, (await members(otherRoom)).status]).toEqual([200, 403]);
  const guest = await online('patient', authenticationToken);
  const join = (id: unknown) =>
    guest.socket.emitWithAck('joinToChatroom', { user: userId, room: id });
  expect([await join(roomId), await join(otherRoom)]).toMatchObject(['true', { status: 403 }]);
  // The guest is connected at this point, yet does not count as a device of the patient.
  expect(platform.sockets.devicesOf(platform.account('patient'))).toEqual([]);
});
