/*
 * Keeps track of who rings, joins and leaves a video call, with at most one running call per chat
 * in world.videoCalls. A call holds the connections in it, the ids of those still ringing and the
 * initiator's connection, whose leaving ends it for everybody. People leave the ringing set by
 * joining, turning down, being busy or running out of time. Timers and repeated events may come
 * late, so the helpers first check whether the person or connection is still in its set and
 * otherwise do nothing.
 */
import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import { VideoConstants } from '../../../src/app/core/constants/video-constants';
import type { Platform } from '../../platform';
import { onConnectionEnd } from '../../server/connection-end';
import { Refusal } from '../../server/route';
import type { SocketAnswer, SocketAnswers, SocketClient } from '../../server/sockets';
import type { Person } from '../../world/people';
import { nameFor } from '../../world/names';
import { displayName } from '../../world/user-record';
import type { World } from '../../world/world';
import { activeMembers, findRoom, memberOf, requireRoom } from '../messaging/rooms';
import {
  claimLink,
  expireLinks,
  linkOf,
  offerRunningCall,
  openLinks,
  type VideoCall,
} from './records';

const { endCall, initiator, notAccept, onOnlineUsers, user: rejected } = VideoConstants;

/**
 * Starts a call in a video room that the caller has made for this chat. Depending on what already
 * runs in the chat, it joins that call, ignores a repeated ring or replaces the caller's older
 * call.
 */
const ring: SocketAnswer<'videoChatInitiate'> = (client, [payload], platform) => {
  const { world, sockets } = platform;
  const { user } = client;
  const [chat] = requireRoom(world, payload?.roomId, user);
  const room = world.videoRooms.find(({ record }) => record.roomKey === payload.roomData?.roomKey);
  // If no room has the key, room is undefined and its creator cannot equal the user, so this case
  // is refused here too.
  if (room?.createdBy !== user.id || room.chatRoomId !== chat.id) {
    throw new Refusal(403, 'A call takes place in a video room of your own.');
  }
  const roomId = String(chat.id);
  // From now on the busy answer no longer takes this room for a call that is about to start.
  room.isNew = false;
  const running = world.videoCalls.get(chat.id);
  if (running && running.initiator.user !== user) {
    // Two have called at once: the later one joins the call of the first.
    room.leadsTo = running.room;
    // Links already given out for the later room have to lead into the running call, or their
    // holders would find no call when they join.
    openLinks(world, room).forEach((link) => (link.room = running.room));
    letIn(platform, running, client);
    // To this device it looks as if its own call had been accepted; letIn has told the first
    // caller the same.
    client.send(SocketEvents.userAccpetYourCall, { roomId });
    return;
  }
  // Ringing again with the same room changes nothing. With another room, the caller's old call is
  // ended first, because the map has one place per chat.
  if (running?.room === room) return;
  if (running) end(platform, running, client);

  const members = activeMembers(world, chat).map(({ userId }) => world.person(userId));
  // Only members with a connected device are rung; the caller is left out even if signed in on
  // several.
  const online = members.filter((one) => one !== user && sockets.devicesOf(one).length);
  const call: VideoCall = {
    room,
    initiator: client,
    clients: new Set(),
    ringingIds: new Set(online.map(({ id }) => id)),
    hasAnybodyJoined: false,
  };
  world.videoCalls.set(chat.id, call);
  enter(platform, call, client);

  const rows = members.map((one) => ({ userId: String(one.id), displayName: displayName(one) }));
  for (const callee of online) {
    sockets.send(callee, SocketEvents.videoChatToUser, {
      reconnect: false,
      users: rows.filter(({ userId }) => Number(userId) !== user.id),
      roomId,
      from: nameFor(world, user, callee),
      fromId: String(user.id),
      tenantId: String(world.tenant.id),
      tenantName: world.tenant.name,
      heading: '',
      activeMessage: payload.activeMessage,
      chatroomUsersList: rows,
      roomData: room.record,
      applessVideo: openLinks(world, room).length > 0,
    });
  }
  // Or whoever lets the ring pass with the chat open could only start a second call there.
  sockets.rooms
    .clientsIn(chat.id)
    .filter((one) => online.includes(one.user))
    .forEach((one) => offerRunningCall(world, one, chat.id));
  // Nobody is ringing in this case, so the caller hears at once that no one is online, unless an
  // open link may still bring a guest.
  if (!online.length) tellIfNobodyComes(world, call, onOnlineUsers);
  // A device that is closed or signed out while it rings never reports its time-out.
  setTimeout(() => {
    // Whoever has answered by now is no longer in the ringing set, and an ended call has emptied
    // it, so turnDown skips them. The unref keeps this timer from holding the process open.
    online.forEach((callee) => turnDown(world, call, callee, notAccept));
  }, world.videoTimeouts.ringMs).unref();
};

/**
 * Brings a connection into the running call, either as a newcomer or in place of an earlier
 * connection of the same session.
 */
const join: SocketAnswer<'videoChatJoin'> = (client, [payload], platform) => {
  const { world, sockets } = platform;
  const { user } = client;
  // Without a roomId in the payload, the room that this connection opened last is taken.
  const [chat] = requireRoom(world, payload?.roomId ?? sockets.rooms.lastOf(client), user);
  const roomId = String(chat.id);
  const call = world.videoCalls.get(chat.id);
  const link = linkOf(world, client.session);
  // Somebody who came by a link can enter only the call it leads to, and only if the link can be
  // claimed. Otherwise the request ends without an answer, also when the call is already over.
  if (link && (link.room !== call?.room || !claimLink(world, client))) return;
  if (!call) {
    // It has ended while this device was on its way in.
    client.send(SocketEvents.videoChatRejectFromUser, { action: initiator, roomId });
    return;
  }
  if (call.clients.has(client)) return;
  // Only an explicit false looks for an earlier connection. With true or no value, the device goes
  // through letIn and the others hear that it has joined.
  const earlier = payload?.reconnect === false && earlierConnection(call, client);
  if (earlier) {
    takeOver(platform, call, earlier, client);
    // The last answer may have come while the caller was away.
    if (client === call.initiator) tellIfNobodyComes(world, call);
    return;
  }

  letIn(platform, call, client);
};

/**
 * Handles both turning down a ring and hanging up; the action in the payload and the state of the
 * connection decide which it is. Without a running call in the room it does nothing.
 */
const reject: SocketAnswer<'videoChatReject'> = (client, [payload], platform) => {
  const { world } = platform;
  const call = world.videoCalls.get(Number(payload?.roomId));
  if (!call) return;
  const { action } = payload;
  if (action === rejected || action === notAccept)
    return turnDown(world, call, client.user, action);

  // A hang-up during an outage arrives on the next connection.
  const earlier = earlierConnection(call, client);
  // The earlier connection must really be disconnected. A second live tab of the same session
  // would otherwise throw the first out of the call by hanging up.
  if (!call.clients.has(client) && earlier?.socket.disconnected) {
    // After this the client stands where the lost connection stood, as initiator too if that was
    // its part, so the leave below ends the call or reports one departure as usual.
    takeOver(platform, call, earlier, client);
  }
  // Who leaves, and as what, follows from the connection.
  if (call.clients.has(client)) leave(platform, call, client);
  // Who accepted and hung up before joining has rejected the call after all.
  else turnDown(world, call, client.user, rejected);
  // Who had called at the same time was not told of this call, and may join it again.
  const chat = findRoom(world, call.room.chatRoomId);
  // Leaving may have ended the call or the membership, so the chat is looked up again before an
  // offer is made.
  if (chat && memberOf(world, chat, client.user.id)) offerRunningCall(world, client, chat.id);
};

const busy: SocketAnswer<'busyUser'> = ({ user }, [payload], { world }) => {
  const call = world.videoCalls.get(Number(payload?.roomId));
  // Somebody who is about to call in the same chat will be in this call in a moment.
  const isCallingToo = world.videoRooms.some(
    ({ isNew, createdBy, chatRoomId }) =>
      isNew && createdBy === user.id && chatRoomId === call?.room.chatRoomId,
  );
  // The delete also tells whether the user was still ringing, so a second busy device of the same
  // user sends the caller nothing.
  if (isCallingToo || !call?.ringingIds.delete(user.id)) return;
  call.initiator.send(SocketEvents.userBusy, { busyUserName: displayName(user) });
  tellIfNobodyComes(world, call);
};

/** Who rings, joins and leaves. The pictures take another way. */
export const callEvents: SocketAnswers = {
  [SocketEvents.videoChatInitiate]: ring,
  [SocketEvents.videoChatJoin]: join,
  [SocketEvents.videoChatReject]: reject,
  [SocketEvents.busyUser]: busy,
};

/**
 * Adds a newcomer and announces them. They enter before the announcement, so they receive it as
 * well, and they stop ringing, so the time-out no longer counts them as absent.
 */
function letIn(platform: Platform, call: VideoCall, client: SocketClient): void {
  const { user } = client;
  const roomId = String(call.room.chatRoomId);
  enter(platform, call, client);
  call.ringingIds.delete(user.id);
  // Stays true for the rest of the call, even when everybody but the caller leaves, so
  // tellIfNobodyComes remains silent from here on.
  call.hasAnybodyJoined = true;
  const joined = { joineeId: String(user.id), joineeName: displayName(user), roomId };
  call.initiator.send(SocketEvents.userAccpetYourCall, { roomId });
  call.clients.forEach((one) => one.send(SocketEvents.userJoinedToRoom, joined));
  platform.sockets.send(user, SocketEvents.userJoinedToVideoChat, joined);
}

function enter(platform: Platform, call: VideoCall, client: SocketClient): void {
  call.clients.add(client);
  // Both ways lead to leave, which ignores a connection that is no longer in the call. If a new
  // connection takes over within rejoinMs, the old timer therefore finds nothing to remove.
  onConnectionEnd(client.socket, (wasLost) => {
    if (!wasLost) return leave(platform, call, client);
    // Picture and sound take another way and may well go on, so the device gets time to reconnect.
    setTimeout(() => leave(platform, call, client), platform.world.videoTimeouts.rejoinMs).unref();
  });
}

/** The server may not have noticed yet that it is lost. */
function earlierConnection(call: VideoCall, client: SocketClient): SocketClient | undefined {
  const own = [...call.clients].filter((one) => one !== client && one.session === client.session);
  // A connection known to be lost goes first, so that a live second device keeps its place as long
  // as there is another choice.
  return own.find(({ socket }) => socket.disconnected) ?? own[0];
}

/** The others hear nothing of it. */
function takeOver(
  platform: Platform,
  call: VideoCall,
  earlier: SocketClient,
  client: SocketClient,
): void {
  // The old connection is removed directly, because leave would report a departure or, for the
  // initiator, end the whole call.
  call.clients.delete(earlier);
  if (call.initiator === earlier) call.initiator = client;
  enter(platform, call, client);
}

/**
 * Records that a ringing person will not come and passes the reason on to the caller. The ringing
 * set is checked first, so each person is reported once, whether by hand or by the time-out.
 */
function turnDown(
  world: World,
  call: VideoCall,
  callee: Person,
  action: typeof rejected | typeof notAccept,
): void {
  if (!call.ringingIds.delete(callee.id)) return;
  call.initiator.send(SocketEvents.videoChatRejectFromUser, {
    action,
    initiator: call.initiator.user.id,
    rejectUser: callee.id,
    RejectUserName: displayName(callee),
    roomId: String(call.room.chatRoomId),
  });
  tellIfNobodyComes(world, call);
}

function leave(platform: Platform, call: VideoCall, client: SocketClient): void {
  // Hanging up and the end of the connection can both arrive here; only the first finds the client
  // in the set.
  if (!call.clients.delete(client)) return;
  if (client === call.initiator) return end(platform, call, client);
  const link = linkOf(platform.world, client.session);
  // The link becomes free again only if this very connection still holds it, so a holder who has
  // come in since is not pushed out.
  if (link?.holder === client) link.holder = undefined;
  // The client is already out of the set. If one of three leaves, size is 2, and both others are
  // told 1, the number besides themselves.
  for (const other of call.clients) {
    other.send(SocketEvents.userLeftRoom, {
      userId: client.user.id,
      userName: displayName(client.user),
      participents: call.clients.size - 1,
      roomId: String(call.room.chatRoomId),
    });
  }
}

/**
 * Ends the call for everybody: first it tells the devices, then it expires the links and empties
 * the call. Notices come first because their action depends on who is still in the call.
 */
function end({ world, sockets }: Platform, call: VideoCall, by: SocketClient): void {
  const { chatRoomId } = call.room;
  const { user } = call.initiator;
  const notice = { initiator: user.id, initiatorName: displayName(user), roomId: `${chatRoomId}` };
  const chat = findRoom(world, chatRoomId);
  // If the chat can no longer be found, only the connections in the call are told.
  const members = chat ? activeMembers(world, chat) : [];
  const devices = members.flatMap(({ userId }) => sockets.devicesOf(world.person(userId)));
  // A member's device may also be in the call, and the set makes sure that it is told once.
  for (const device of new Set([...devices, ...call.clients])) {
    // Neither the connection that ends the call nor guests who came by a link get this notice.
    if (device === by || linkOf(world, device.session)) continue;
    // Devices in the call hear that it has ended; those outside it, which may still be ringing,
    // hear that the initiator has withdrawn.
    const action = call.clients.has(device) ? endCall : initiator;
    device.send(SocketEvents.videoChatRejectFromUser, { ...notice, action });
  }
  expireLinks(world, call.room);
  // Timers may still hold this call object. With both sets empty, a late leave or turnDown finds
  // nobody and sends nothing.
  call.clients.clear();
  call.ringingIds.clear();
  world.videoCalls.delete(chatRoomId);
}

function tellIfNobodyComes(world: World, call: VideoCall, callStatus = ''): void {
  // Silent as long as somebody rings, has ever joined or may still come by an open link. It is
  // called after each refusal, so with two people ringing, only the second one's refusal brings
  // the message.
  if (call.ringingIds.size || call.hasAnybodyJoined || openLinks(world, call.room).length) return;
  const roomId = String(call.room.chatRoomId);
  call.initiator.send(SocketEvents.allUsersNotAccept, { callStatus, roomId });
}
