// What happens in a room, together with the events that tell its members of it.
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import { StartConstants } from '../../../src/app/core/constants/start-constants';
import type { MessagePollingArgs } from '../../../src/app/core/socket/socket-protocol';
import type {
  IncomingMessage,
  MessageReader,
} from '../../../src/app/message-center/sending/message.records';
import type { TagChange } from '../../../src/app/message-center/message-center.events';
import type { Platform } from '../../platform';
import type { SocketClient } from '../../server/sockets';
import { nowInSeconds } from '../../world/clock';
import { hasAccount, type Person } from '../../world/people';
import { forWhom, nameFor } from '../../world/names';
import { avatarOf } from '../../world/pictures';
import { isOn } from '../../world/user-record';
import type { World } from '../../world/world';
import { mailLink } from '../links/mail-link';
import {
  addMessage,
  isSystemMessage,
  markRead,
  type Message,
  type MessageFields,
} from './messages';
import { activeMembers, isOneWay, memberOf, parentFor, type Member, type Room } from './rooms';
import { seesTags } from './thread-rows';

type Servers = Pick<Platform, 'world' | 'sockets'>;

/** The connections that have the room open. */
export function clientsIn({ world, sockets }: Servers, room: Room): SocketClient[] {
  return sockets.rooms.clientsIn(room.id).filter(({ user }) => memberOf(world, room, user.id));
}

/** Those of them that may learn what this user does there. */
export function witnessesOf(servers: Servers, room: Room, userId: number): SocketClient[] {
  return clientsIn(servers, room).filter(
    ({ user }) =>
      user.id !== userId && (!isOneWay(room) || [user.id, userId].includes(room.createdBy)),
  );
}

/** Stores a message and tells the members, as if its sender had just written it. */
export function postMessage(servers: Servers, room: Room, fields: MessageFields): Message {
  const message = addMessage(servers.world, room, fields);
  announceMessage(servers, room, message);
  return message;
}

/** Connections in the room get the message, its sender's too; the other members' inboxes hear of it. */
export function announceMessage(
  servers: Servers,
  room: Room,
  message: Message,
  extra: Partial<IncomingMessage> = {},
): void {
  const { world } = servers;
  const present = clientsIn(servers, room);
  const sender = isSystemMessage(message) ? undefined : world.person(message.fromId);
  for (const client of present) {
    client.send(
      SocketEvents.userMessage,
      { ...liveRecord(world, room, message), ...extra },
      sender ? nameFor(world, sender, client.user) : '',
    );
  }
  if (isSystemMessage(message)) return;
  // Also for those who are out: the patient or the visit may come back to them.
  room.members.forEach((member) => unarchive(world, room, member));
  const others = activeMembers(world, room).filter(({ userId }) => userId !== message.fromId);
  const isThere = ({ userId }: Member) => present.some(({ user }) => user.id === userId);
  // All at once: who may stay only until a colleague has read more would be out before their own turn.
  others.filter(isThere).forEach((member) => markRead(room, member));
  for (const member of others) {
    const isPresent = isThere(member);
    if (isPresent) readRoom(servers, room, member);
    else mailChatLink(world, room, world.person(member.userId));
    tellInbox(servers, room, member.userId, {
      ...pollingOf(message),
      ...(!isPresent && { localpushData: phoneNotification(world, room, member) }),
    });
  }
}

/** To those who have no app, and in link mode to all whom the room's creator writes to. */
function mailChatLink(world: World, room: Room, person: Person): void {
  if (!isOn(world, ConfigKeys.enableApplessMessaging)) return;
  if (hasAccount(person) && !(room.isApplessMode && person.id !== room.createdBy)) return;
  const whom = forWhom(world, person, room.patientId, 'about');
  mailLink(world, person, {
    flow: 'message',
    itemId: room.id,
    subject: 'A new message',
    text: `You have a new message${whom} from ${world.tenant.name}`,
  });
}

/** Sends "messagePolling" about the room to one user's devices. */
export function tellInbox(
  { world, sockets }: Servers,
  room: Room,
  userId: number,
  args: MessagePollingArgs = {},
): void {
  const parent = parentFor(world, room, userId);
  sockets.send(world.person(userId), SocketEvents.messagePolling, {
    args: {
      chatroomId: room.id,
      chatThreadType: room.kind,
      ...(parent && { baseId: parent.id, meessageFromMaskedChild: true }),
      ...args,
    },
  });
}

/** To the inboxes of all who may see tags, but for the one who changed them. */
export function tellTagChange(servers: Servers, room: Room, change: TagChange, byId: number): void {
  const customData = { action: 'updateInboxTags', ...change };
  activeMembers(servers.world, room)
    .filter(({ userId, archivedBy }) => userId !== byId && !archivedBy)
    .filter(({ userId }) => seesTags(servers.world.person(userId)))
    .forEach(({ userId }) => tellInbox(servers, room, userId, { customData }));
}

/** Puts the room into the inbox of somebody who has just been brought in. */
export function tellNewMember(servers: Servers, room: Room, userId: number): void {
  const latest = room.messages.findLast(
    (message) => !isSystemMessage(message) && !message.deletedAt,
  );
  tellInbox(servers, room, userId, latest && pollingOf(latest));
}

/** The room leaves their inbox, and their connections hear nothing more of it. */
export function removeMember(servers: Servers, room: Room, userId: number): void {
  const member = memberOf(servers.world, room, userId);
  if (!member) return;
  member.removedAt = nowInSeconds();
  tellRemoved(servers, room, userId);
}

export function tellRemoved(servers: Servers, room: Room, userId: number): void {
  tellInbox(servers, room, userId, { removeChatroomFromListOnPolling: true });
}

/** Call it after `deletedAt` has changed. */
export function tellDeleteStatus({ world, sockets }: Servers, room: Room, message: Message): void {
  for (const { userId } of activeMembers(world, room)) {
    const parent = parentFor(world, room, userId);
    sockets.send(world.person(userId), SocketEvents.updateChatMessageDeleteStatus, {
      chatroomId: room.id,
      messageId: message.id,
      ...(parent && { isChildThread: true, parentChatRoomId: parent.id }),
    });
  }
}

/** The member has read all there is, and the others in the room see so. */
export function readRoom(servers: Servers, room: Room, member: Member): void {
  markRead(room, member);
  const person = servers.world.person(member.userId);
  const readUsers: Omit<MessageReader, 'displayName'> = {
    userid: person.id,
    avatar: person.avatar ?? '',
    userType: person.group,
    lastactivity: member.lastReadAt,
  };
  for (const client of witnessesOf(servers, room, person.id)) {
    client.send(SocketEvents.updateUserMessageReadStatus, {
      chatroomId: room.id,
      readUsers: { ...readUsers, displayName: nameFor(servers.world, person, client.user) },
    });
    client.send(SocketEvents.lastUserActivity, member.lastReadAt);
  }
}

/** A patient's question must not wait unseen in an archive. */
function unarchive(world: World, room: Room, member: Member): void {
  const parent = parentFor(world, room, member.userId);
  for (const one of [member, parent && memberOf(world, parent, member.userId)]) {
    if (one) one.archivedBy = undefined;
  }
}

/** It shows on a locked screen, so it says nothing of the message. */
function phoneNotification(world: World, room: Room, { userId }: Member) {
  const reader = world.person(userId);
  const sound = reader.notificationSound ?? AppConstants.defaultNotificationSound;
  return {
    soundname: sound.toLowerCase(),
    message: `You have a new message${forWhom(world, reader, room.patientId, 'about')}.`,
    pushDeepLink: {
      state: StartConstants.deepLinkingStates.groupChat,
      stateParams: { targetID: String(room.id) },
    },
  };
}

function liveRecord(world: World, room: Room, message: Message): IncomingMessage {
  return {
    chatroomId: room.id,
    id: message.id,
    uniqueId: message.uniqueId,
    userId: message.fromId,
    data: message.text,
    message: message.text,
    avatar: isSystemMessage(message) ? '' : avatarOf(world, world.person(message.fromId)),
    time: message.sent,
    priorityId: message.priority,
    mentionedUsers: message.mentionedIds,
    repliedTo: message.repliedTo,
    language: message.language,
    insertionStatus: AppConstants.defaultInsertionStatus,
  };
}

function pollingOf(message: Message): MessagePollingArgs {
  return {
    messageId: message.id,
    type: AppConstants.messageInputType.text,
    message: message.text,
    sentTime: message.sent,
    priorityId: message.priority,
    mentionedUsers: message.mentionedIds,
  };
}
