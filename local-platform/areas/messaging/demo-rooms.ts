/*
 * Turns the scripted chats into rooms of the given world. The groups come first, because a group's
 * chat takes its sites and members from there, and the masked question comes before the replies
 * that are hung under it. For each chat the messages are timed backwards from its last line, the
 * room is added with them, and then every member's read, pin, archive and flag state is set.
 */
import { workdaysAgo } from '../../world/demo-time';
import type { World } from '../../world/world';
import { addMaskedReply, addMessageGroup, addRoom } from './builders';
import { attachPdf } from './demo-attachment';
import {
  directChats,
  groupChats,
  maskedQuestion,
  maskedReplies,
  type DemoChat,
} from './demo-chats';
import { markDelivered, markRead, type MessageFields } from './messages';
import type { Room } from './rooms';

/**
 * Seconds, like `sent`. In a chat of three lines the first lies 2 * 1380 = 2760 seconds, or 46
 * minutes, before the last.
 */
const secondsBetweenLines = 23 * 60;

export function addDemoRooms(world: World): void {
  addDemoGroups(world);
  directChats.forEach((chat, index) => addDemoChat(world, 1001 + index, chat));
  groupChats.forEach((chat, index) => addDemoChat(world, 1101 + index, chat));
  const masked = addDemoChat(world, 1201, maskedQuestion);
  maskedReplies.forEach((chat, index) => {
    const id = 1202 + index;
    const reply = addMaskedReply(world, masked, chat.lines[0][0], messagesOf(id, chat));
    // The message ids were already built from this id, so the room has to carry it too.
    reply.id = id;
    setMemberStates(reply, chat);
  });
}

function addDemoGroups(world: World): void {
  addMessageGroup(world, {
    id: 201,
    name: 'Harbour Street team',
    memberIds: [34, 35, 36, 38],
    siteIds: [7],
    hasTopics: true,
  });
  addMessageGroup(world, {
    id: 202,
    name: 'Pharmacy questions',
    memberIds: [34, 36, 38, 39, 40, 41],
    siteIds: [7, 9, 12],
    isPublic: true,
  });
  addMessageGroup(world, {
    id: 203,
    name: 'Eastgate team',
    memberIds: [34, 35, 38, 39],
    siteIds: [9],
  });
  addMessageGroup(world, {
    id: 204,
    name: 'Millbrook team',
    memberIds: [35, 39, 40],
    siteIds: [12],
  });
}

export function addDemoChat(world: World, id: number, chat: DemoChat): Room {
  const { kind, subject, siteIds, groupId, patientId, admissionId, tagIds } = chat;
  const group = world.messageGroups.find((one) => one.id === groupId);
  // Writers may repeat: lines by 61, 36 and 61 give the creator 61 and the writers 36 and 61.
  const [createdBy, ...writers] = chat.lines.map(([fromId]) => fromId);
  const given = {
    kind,
    subject,
    siteIds: siteIds ?? group?.siteIds,
    groupId,
    patientId,
    admissionId,
    tagIds,
  };
  const room = addRoom(
    world,
    {
      // A copy, since every platform changes its own world.
      ...structuredClone(Object.fromEntries(Object.entries(given).filter(([, value]) => value))),
      id,
      createdBy,
      memberIds: [...writers, ...(chat.memberIds ?? group?.memberIds ?? [])],
    },
    messagesOf(id, chat),
  );
  if (chat.attachment) attachPdf(world, room.messages[0], chat.attachment);
  setMemberStates(room, chat);
  return room;
}

/** Their ids lie below those of `nextId`, so that what is written later has higher ones. */
function messagesOf(roomId: number, chat: DemoChat): MessageFields[] {
  // There is room for ten lines: an eleventh in room 1001 would get 10020, the first id of room
  // 1002.
  return chat.lines.map(([fromId, text, fields], index) => ({
    id: roomId * 10 + index,
    fromId,
    text,
    sent: workdaysAgo(chat.daysAgo) - (chat.lines.length - 1 - index) * secondsBetweenLines,
    ...structuredClone(fields),
  }));
}

function setMemberStates(room: Room, chat: DemoChat): void {
  const seenAt = workdaysAgo(chat.daysAgo) + 5 * 60;
  for (const member of room.members) {
    const { userId } = member;
    const hasSeenAll = !chat.unreadBy?.includes(userId);
    // Who has not seen the last line reads a copy without it, at a time 1380 - 300 seconds, or 18
    // minutes, before it was sent. It still counts as delivered below.
    const seen = hasSeenAll ? room : { ...room, messages: room.messages.slice(0, -1) };
    markRead(seen, member, hasSeenAll ? seenAt : seenAt - secondsBetweenLines);
    markDelivered(room, member, seenAt);
    member.isPinned = chat.pinnedBy?.includes(userId) ?? false;
    member.archivedBy = chat.archivedBy?.includes(userId) ? userId : undefined;
    member.flag = chat.flags?.[userId] ?? member.flag;
  }
}
