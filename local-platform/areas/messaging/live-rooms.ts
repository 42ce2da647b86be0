/*
 * Answers the socket events of a chat room: joining, leaving, typing, sending and acknowledging.
 * Joining enters the client in `sockets.rooms`, and people's messages are refused without that
 * entry. What is sent takes one of two paths: a person's message is checked, stored once,
 * confirmed to its sender and then announced, while a notice is written in the administrator's
 * name and is either stored or merely passed on. Push notifications go to members who have no
 * client in the room.
 */
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ChatThreadType, MessagePriority } from '../../../src/app/core/constants/chat-enumerations';
import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import type {
  ChatMessagePayload,
  SystemMessagePayload,
} from '../../../src/app/message-center/sending/message.records';
import type { Platform } from '../../platform';
import { numbersOf } from '../../server/incoming';
import { Refusal } from '../../server/route';
import type { SocketAnswers, SocketClient } from '../../server/sockets';
import { nowInSeconds } from '../../world/clock';
import { isInPatientGroup } from '../../world/patient-access';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';
import { claimLink, offerRunningCall } from '../video/records';
import { announceMessage, clientsIn, tellNewMember, witnessesOf } from './announcements';
import { addMessage } from './messages';
import {
  activeMembers,
  findRoom,
  isOneWay,
  mayTell,
  memberOf,
  requireRoom,
  type Room,
} from './rooms';
import { endTyping, startTyping } from './typing';

const { administratorId, duplicate, falseAsString, trueAsString } = AppConstants;

/** Notices name their room in another field than people's messages. */
export function roomIdIn(record: { chatroomId?: unknown; chatRoomId?: unknown }): unknown {
  // The presence of `uniqueId` marks a person's message, not its value: a message with an empty
  // one still takes that path and is refused in takeMessage.
  return 'uniqueId' in record ? record.chatroomId : record.chatRoomId;
}

/** Joining rooms, and writing in them. */
export const liveRooms: SocketAnswers = {
  [SocketEvents.joinToChatroom]: (client, [record], { world, sockets }) => {
    const room = findRoom(world, record?.room);
    const { id } = client.user;
    // The record names a user as well, who has to be the one this socket belongs to.
    if (!room || !memberOf(world, room, id) || Number(record.user) !== id) return [falseAsString];
    // This comes before the join, so a client that is turned down here does not enter the room.
    if (!claimLink(world, client)) return [falseAsString];
    sockets.rooms.join(client, room.id);
    offerRunningCall(world, client, room.id);
    client.send(SocketEvents.lastUserActivity, lastReadByOthers(world, room, id));
    return [trueAsString];
  },
  [SocketEvents.leaveChatRoom]: (client, [roomId], { sockets }) => {
    endTyping(client);
    sockets.rooms.leave(client, roomId);
  },
  [SocketEvents.typing]: (client, [text], platform) => {
    const { world, sockets } = platform;
    // An empty text is the sign that the user has stopped typing.
    if (!text) return endTyping(client);
    // The event does not name its room, so the one that `sockets.rooms` holds as the client's last
    // is taken.
    const room = findRoom(world, sockets.rooms.lastOf(client));
    if (!room || !memberOf(world, room, client.user.id) || isOneWay(room)) return;
    startTyping(platform, client, room, String(text));
  },
  [SocketEvents.userMessagetoServer]: (client, [record], platform) => {
    if (typeof record?.data !== 'string' || !record.data.trim()) {
      throw new Refusal(422, 'A message needs a text.');
    }
    if ('uniqueId' in record) takeMessage(client, record, platform);
    else takeSystemMessage(client, record, platform);
    return [{}];
  },
  [SocketEvents.messagePollingAck]: ({ user }, [ack], { world }) => {
    const room = findRoom(world, ack?.chatroomId);
    const message = room?.messages.findLast(({ id }) => id === Number(ack.messageId));
    if (room && message && memberOf(world, room, user.id) && message.fromId !== user.id) {
      // An earlier receipt is kept, so a repeated acknowledgement does not move the time of
      // delivery.
      const receipt = message.receipts.get(user.id) ?? { deliveredAt: nowInSeconds() };
      message.receipts.set(user.id, receipt);
    }
  },
  // The real servers only log it.
  [SocketEvents.messagePollingNewThreadAck]: () => undefined,
};

function takeMessage(client: SocketClient, payload: ChatMessagePayload, platform: Platform): void {
  const { world, sockets } = platform;
  const { user } = client;
  const [room] = requireRoom(world, roomIdIn(payload), user);
  if (Number(payload.userId) !== user.id) throw new Refusal(403, 'You can only write as yourself.');
  // Membership alone is not enough: this very client must have joined, not just another one of the
  // same user.
  if (!sockets.rooms.has(client, room.id)) throw new Refusal(409, 'Join the chat first.');
  if (isOneWay(room) && room.createdBy !== user.id) {
    throw new Refusal(403, 'Only the sender writes in this chat.');
  }
  const { uniqueId } = payload;
  if (!uniqueId) throw new Refusal(422, 'A message needs an id.');

  // A client may send a message again when no confirmation reached it. The same id from the same
  // user is then confirmed with the first id and time, marked as a duplicate, and neither stored
  // nor announced twice. Equal ids from two users do not clash.
  const known = room.messages.find((one) => one.uniqueId === uniqueId && one.fromId === user.id);
  // New messages alone are held back; a repeated one is confirmed even if the staff have left
  // since.
  if (!known && isUnheard(world, room, user)) {
    throw new Refusal(409, 'Nobody of the clinic is in this chat any more.');
  }
  // A missing or unknown priority matches none and becomes NORMAL below.
  const priority = Object.values(MessagePriority).find((one) => one === Number(payload.priorityId));
  const message =
    known ??
    addMessage(world, room, {
      uniqueId,
      fromId: user.id,
      text: payload.data,
      priority: priority ?? MessagePriority.NORMAL,
      mentionedIds: numbersOf(payload.mentionedUsers).filter((id) => memberOf(world, room, id)),
      repliedTo: numbersOf(payload.repliedTo),
      language: payload.language ?? '',
    });
  client.send(SocketEvents.updateUserMessage, {
    chatroomId: room.id,
    id: message.id,
    sent: message.sent,
    ...(known ? { status: duplicate, clientId: uniqueId } : { unique: uniqueId }),
  });
  if (known) return;
  announceMessage(platform, room, message);
  // A status other than zero holds the push back; the message itself has been announced already.
  if (payload.pushData && !Number(payload.doubleVerificationStatus)) {
    pushToAbsent(platform, room, user.id, payload.pushData);
  }
}

/** Whether a patient would write to her relatives alone. Nothing tells her app that the staff are out. */
function isUnheard(world: World, room: Room, writer: Person): boolean {
  // Chats of a message group are exempt, as patients may be among themselves there. Elsewhere one
  // active member from outside the patient group is enough to let the message through.
  return (
    isInPatientGroup(writer) &&
    room.kind !== ChatThreadType.MESSAGE_GROUP &&
    activeMembers(world, room).every(({ userId }) => isInPatientGroup(world.person(userId)))
  );
}

function pushToAbsent(
  platform: Platform,
  room: Room,
  senderId: number,
  { message, pushDeepLink }: NonNullable<ChatMessagePayload['pushData']>,
): void {
  const { world, sockets } = platform;
  // The sender counts as present even without a client in the room, and so gets no push about
  // their own message.
  const present = [senderId, ...clientsIn(platform, room).map(({ user }) => user.id)];
  const absent = activeMembers(world, room).filter(({ userId }) => !present.includes(userId));
  for (const { userId } of absent) {
    sockets.send(world.person(userId), SocketEvents.pushNotifyToUser, {
      data: message,
      push_deep_link: JSON.stringify(pushDeepLink),
    });
  }
}

/** The inbox sends system messages too, so their sender need not be in the room. */
function takeSystemMessage(
  client: SocketClient,
  payload: SystemMessagePayload,
  platform: Platform,
): void {
  const { world, sockets } = platform;
  // A notice without a room id belongs to the room that its client joined last.
  const room = findRoom(world, roomIdIn(payload) ?? sockets.rooms.lastOf(client));
  const { user } = client;
  if (!room || !mayTell(world, room, user.id)) {
    throw new Refusal(403, 'You are not part of this chat.');
  }
  // Stored only if the sender asks for it, is a member and the room is not one-way. Otherwise the
  // notice gets a fresh id and goes out to the witnesses, but is not in the room's messages
  // afterwards.
  if (payload.insert && memberOf(world, room, user.id) && !isOneWay(room)) {
    const stored = addMessage(world, room, { fromId: administratorId, text: payload.data });
    announceMessage(platform, room, stored, { topic: payload.topic });
  } else {
    const id = world.nextId();
    const { data } = payload;
    const line = { chatroomId: room.id, id, uniqueId: String(id), data, message: data };
    for (const other of witnessesOf(platform, room, user.id)) {
      const record = { ...line, userId: administratorId, time: nowInSeconds() };
      other.send(SocketEvents.userMessage, record, '');
    }
  }
  // The field may be missing, a single entry or a list, and an entry is a bare id or an object
  // with `userid`. So 5, `[5]` and `[{ userid: '5' }]` all end as `[5]`. Ids outside the room are
  // dropped.
  [payload.notificationToId ?? []]
    .flat()
    .map((one) => Number(typeof one === 'object' ? one.userid : one))
    .filter((userId) => memberOf(world, room, userId))
    .forEach((userId) => tellNewMember(platform, room, userId));
}

/**
 * In a one-way room the recipients learn nothing of each other: a recipient gets the creator's
 * time, the creator the latest among the recipients. The leading 0 is the answer when nobody else
 * is left, where Math.max would give -Infinity.
 */
function lastReadByOthers(world: World, room: Room, userId: number): number {
  const others = activeMembers(world, room)
    .filter((one) => one.userId !== userId)
    .filter((one) => !isOneWay(room) || [userId, one.userId].includes(room.createdBy));
  return Math.max(0, ...others.map(({ lastReadAt }) => lastReadAt));
}
