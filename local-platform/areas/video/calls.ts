import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import { VideoConstants } from '../../../src/app/core/constants/video-constants';
import type { Platform } from '../../platform';
import { Refusal } from '../../server/route';
import type { SocketAnswer, SocketAnswers, SocketClient } from '../../server/sockets';
import { displayName } from '../../world/user-record';
import type { World } from '../../world/world';
import { activeMembers, requireRoom } from '../messaging/rooms';
import {
  claimLink,
  expireLinks,
  linkOf,
  offerRunningCall,
  openLinks,
  type VideoCall,
} from './records';

const { endCall, initiator, notAccept, onOnlineUsers, user: rejected } = VideoConstants;

const ring: SocketAnswer<'videoChatInitiate'> = (client, [payload], platform) => {
  const { world, sockets } = platform;
  const { user } = client;
  const [chat] = requireRoom(world, payload?.roomId, user);
  const room = world.videoRooms.find(({ record }) => record.roomKey === payload.roomData?.roomKey);
  if (room?.createdBy !== user.id || room.chatRoomId !== chat.id) {
    throw new Refusal(403, 'A call takes place in a video room of your own.');
  }
  const roomId = String(chat.id);
  const running = world.videoCalls.get(chat.id);
  if (running && running.initiator.user !== user) {
    // Two have called at once: the later one is left to join the call of the first.
    client.send(SocketEvents.userBusy, { busyUserName: displayName(running.initiator.user) });
    client.send(SocketEvents.allUsersNotAccept, { roomId });
    return;
  }
  if (running?.room === room) return;
  if (running) end(platform, running, client);

  const members = activeMembers(chat).map(({ userId }) => world.person(userId));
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
      from: displayName(user),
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
  if (!online.length) tellIfNobodyComes(world, call, onOnlineUsers);
};

const join: SocketAnswer<'videoChatJoin'> = (client, [payload], platform) => {
  const { world, sockets } = platform;
  const { user } = client;
  const [chat] = requireRoom(world, payload?.roomId ?? sockets.rooms.lastOf(client), user);
  const roomId = String(chat.id);
  const call = world.videoCalls.get(chat.id);
  const link = linkOf(world, client.session);
  if (link && (link.room !== call?.room || !claimLink(world, client))) return;
  if (!call) {
    // It has ended while this device was on its way in.
    client.send(SocketEvents.videoChatRejectFromUser, { action: initiator, roomId });
    return;
  }
  if (call.clients.has(client)) return;

  enter(platform, call, client);
  call.ringingIds.delete(user.id);
  call.hasAnybodyJoined = true;
  const joined = { joineeId: String(user.id), joineeName: displayName(user), roomId };
  call.initiator.send(SocketEvents.userAccpetYourCall, { roomId });
  call.clients.forEach((one) => one.send(SocketEvents.userJoinedToRoom, joined));
  sockets.send(user, SocketEvents.userJoinedToVideoChat, joined);
};

const reject: SocketAnswer<'videoChatReject'> = (client, [payload], platform) => {
  const { world } = platform;
  const { user } = client;
  const call = world.videoCalls.get(Number(payload?.roomId));
  if (!call) return;
  const { action } = payload;
  const isTurnedDown = action === rejected || action === notAccept;
  // Who leaves, and as what, follows from the connection.
  if (!isTurnedDown && call.clients.has(client)) return leave(platform, call, client);
  if (!call.ringingIds.delete(user.id)) return;
  call.initiator.send(SocketEvents.videoChatRejectFromUser, {
    // Who accepted and hung up before joining has rejected the call after all.
    action: isTurnedDown ? action : rejected,
    initiator: call.initiator.user.id,
    rejectUser: user.id,
    RejectUserName: displayName(user),
    roomId: String(call.room.chatRoomId),
  });
  tellIfNobodyComes(world, call);
};

const busy: SocketAnswer<'busyUser'> = ({ user }, [payload], { world }) => {
  const call = world.videoCalls.get(Number(payload?.roomId));
  if (!call?.ringingIds.delete(user.id)) return;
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

function enter(platform: Platform, call: VideoCall, client: SocketClient): void {
  call.clients.add(client);
  // A closed tab has left.
  client.socket.once('disconnect', () => leave(platform, call, client));
}

function leave(platform: Platform, call: VideoCall, client: SocketClient): void {
  if (!call.clients.delete(client)) return;
  if (client === call.initiator) return end(platform, call, client);
  const link = linkOf(platform.world, client.session);
  if (link?.holder === client) link.holder = undefined;
  for (const other of call.clients) {
    other.send(SocketEvents.userLeftRoom, {
      userId: client.user.id,
      userName: displayName(client.user),
      participents: call.clients.size - 1,
      roomId: String(call.room.chatRoomId),
    });
  }
}

function end({ world, sockets }: Platform, call: VideoCall, by: SocketClient): void {
  const { chatRoomId } = call.room;
  const { user } = call.initiator;
  const notice = { initiator: user.id, initiatorName: displayName(user), roomId: `${chatRoomId}` };
  const members = world.rooms.filter(({ id }) => id === chatRoomId).flatMap(activeMembers);
  const devices = members.flatMap(({ userId }) => sockets.devicesOf(world.person(userId)));
  for (const device of new Set([...devices, ...call.clients])) {
    if (device === by || linkOf(world, device.session)) continue;
    const action = call.clients.has(device) ? endCall : initiator;
    device.send(SocketEvents.videoChatRejectFromUser, { ...notice, action });
  }
  expireLinks(world, call.room);
  call.clients.clear();
  world.videoCalls.delete(chatRoomId);
}

function tellIfNobodyComes(world: World, call: VideoCall, callStatus = ''): void {
  if (call.ringingIds.size || call.hasAnybodyJoined || openLinks(world, call.room).length) return;
  const roomId = String(call.room.chatRoomId);
  call.initiator.send(SocketEvents.allUsersNotAccept, { callStatus, roomId });
}
