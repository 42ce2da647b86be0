import { AppConstants } from '../../../src/app/core/constants/app-constants';
import {
  ChatThreadType,
  ChatThreadTypeNumber,
} from '../../../src/app/core/constants/chat-enumerations';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { Refusal } from '../../server/route';
import { added } from '../../world/builders';
import { nowInSeconds, visitClock } from '../../world/clock';
import { isInPatientGroup } from '../../world/patient-access';
import type { Person } from '../../world/people';
import { isOn } from '../../world/user-record';
import type { World } from '../../world/world';
import type { Visit } from '../visits/visits';
import { comesByItself, hasLeft, holdsRole, isStaff, mayBeIn } from './membership';
import type { Message } from './messages';

/** Somebody who is in a room, or was, with what the room is to them alone. */
export interface Member {
  userId: number;
  /** Invited by name, perhaps beside a role. */
  isDirect: boolean;
  /** When that ends, in milliseconds. */
  directUntil?: number;
  /** Seconds since the epoch, like all times here. */
  removedAt?: number;
  /** Whether they were out when somebody last looked who is in the room. */
  isOut?: boolean;
  /** Whether they are in it only because the patient had no other reader. */
  stays?: boolean;
  /** Who archived it: only one's own archiving can be undone. */
  archivedBy?: number;
  isPinned: boolean;
  /** A number of `flagTypes`. */
  flag: number;
  /** Messages with a lower id were there before this member, and don't count as unread. */
  unreadFromId: number;
  /** What was written before is kept from them. */
  readsFromId?: number;
  lastReadAt: number;
}

export interface Room {
  id: number;
  kind: ChatThreadType;
  /** The topic of a group's room, the subject of a masked message. */
  subject: string;
  /** Without any, every site filter lets it pass. */
  siteIds: number[];
  createdBy: number;
  createdAt: number;
  /** The masked room that this one answers, else 0. */
  baseId: number;
  /** The message group of which this room is a topic. */
  groupId?: number;
  /** Whom it is about. The topics of a patient's discussion group are the "pdg" rooms with the id. */
  patientId?: number;
  admissionId?: string;
  /** Whose staff are in the room for as long as it's theirs. */
  visit?: Visit;
  /** The roles that were invited as a whole. */
  roleIds: number[];
  /** The records of all who have been in it. Who is in it today, `activeMembers` and `memberOf` tell. */
  members: Member[];
  /** Oldest first, with rising ids. */
  messages: Message[];
  tagIds: number[];
  forwardedToId?: number;
  isApplessMode: boolean;
}

export interface MessageGroup {
  id: number;
  name: string;
  memberIds: number[];
  siteIds: number[];
  /** Open to all staff of its sites, not only to its members. */
  isPublic: boolean;
  /** It has a room for each topic; otherwise one room only. */
  hasTopics: boolean;
}

const graceSeconds = 60;

declare module '../../world/world' {
  interface World {
    rooms: Room[];
    messageGroups: MessageGroup[];
  }
}

export type RoomFields = Partial<Omit<Room, 'members' | 'messages'>> & {
  createdBy: number;
  /** Beside the creator. */
  memberIds?: number[];
};

export function createRoom(world: World, { memberIds = [], ...fields }: RoomFields): Room {
  const room = added(world.rooms, {
    id: fields.id ?? world.nextId(),
    kind: ChatThreadType.STAFF_TO_STAFF,
    subject: '',
    siteIds: [],
    createdAt: nowInSeconds(),
    baseId: 0,
    tagIds: [],
    isApplessMode: false,
    ...fields,
    roleIds: [],
    members: [],
    messages: [],
  });
  // Who makes the room of a visit is in it for the visit.
  const named = room.visit ? memberIds : [room.createdBy, ...memberIds];
  named.forEach((id) => addMember(room, id));
  fields.roleIds?.forEach((roleId) => addRole(world, room, roleId));
  return room;
}

/** Invites somebody by name, for good or until a time. */
export function addMember(room: Room, userId: number, directUntil?: number): Member {
  return Object.assign(letIn(room, userId), { isDirect: true, directUntil });
}

/** Also brings back somebody who had left. They find the room's last message unread. */
export function letIn(room: Room, userId: number): Member {
  const unreadFromId = room.messages.findLast(({ fromId }) => fromId)?.id ?? 0;
  const member =
    room.members.find((one) => one.userId === userId) ??
    added(room.members, {
      userId,
      isDirect: false,
      isPinned: false,
      flag: AppConstants.flagTypes.noFlag,
      unreadFromId,
      lastReadAt: 0,
    });
  if (member.removedAt || member.isOut) {
    const back = { removedAt: undefined, isOut: false, archivedBy: undefined };
    Object.assign(member, { ...back, unreadFromId });
  }
  return member;
}

/** Invites all who have the role at the room's sites, today or later. */
export function addRole(world: World, room: Room, roleId: number): Member[] {
  room.roleIds = [...new Set([...room.roleIds, roleId])];
  return world.people
    .filter((one) => one.roleId === roleId && holdsRole(world, room, one))
    .map(({ id }) => letIn(room, id));
}

/** Takes out those who were in the room for the role alone, and returns them. */
export function removeRole(world: World, room: Room, roleId: number): Member[] {
  const ofRole = activeMembers(world, room).filter(
    ({ userId, isDirect }) => !isDirect && world.person(userId).roleId === roleId,
  );
  room.roleIds = room.roleIds.filter((id) => id !== roleId);
  const comes = comesByItself(world, room);
  const out = ofRole.filter(({ userId }) => !comes(world.person(userId)));
  out.forEach((one) => (one.isOut = true));
  return out;
}

export function findRoom(world: World, id: unknown): Room | undefined {
  return world.rooms.find((room) => room.id === Number(id));
}

/** Those who are in the room today; some may have archived it. */
export function activeMembers(world: World, room: Room): Member[] {
  room.members
    .filter(({ directUntil = Infinity }) => directUntil < visitClock())
    .forEach((one) => Object.assign(one, { isDirect: false, directUntil: undefined }));
  const comes = comesByItself(world, room);
  if (room.roleIds.length || room.visit) {
    const known = new Set(room.members.map(({ userId }) => userId));
    world.people
      .filter((one) => !known.has(one.id) && comes(one))
      .forEach(({ id }) => comeIn(world, room, id));
  }
  const today = new Set(
    room.members.filter(({ userId, isDirect, removedAt }) => {
      const person = world.person(userId);
      return !removedAt && ((isDirect && mayBeIn(world, room, person)) || comes(person));
    }),
  );
  // A guest from an agency neither has the visit nor can invite a colleague.
  const team = [...today].filter(({ userId }) => {
    const person = world.person(userId);
    return isStaff(person) || comes(person);
  });
  for (const one of room.members) {
    const isNeeded = () => !team.length || (one.stays && !hasMissed(world, room, one, team));
    const stays = !today.has(one) && !one.isOut && mayStay(world, room, one) && isNeeded();
    // What colleagues have dealt with meanwhile is no news to who comes back.
    const isBack = one.isOut && today.has(one) && !one.isDirect;
    if (isBack) one.unreadFromId = firstUnread(world, room);
    one.stays = stays;
    one.isOut = !today.has(one) && !stays;
  }
  return room.members.filter(({ isOut }) => !isOut);
}

/** A change of records must not take from a patient the last who read what she writes. */
function mayStay(world: World, room: Room, { userId, removedAt }: Member): boolean {
  const person = world.person(userId);
  const isPatients = !!room.patientId && room.kind !== ChatThreadType.PDG;
  return isPatients && !removedAt && !isInPatientGroup(person) && !hasLeft(person);
}

/**
 * Whether a colleague has read what somebody hasn't. Until then the last reader can invite one, and loses
 * no chat in the middle of an answer: who has it open misses nothing.
 */
function hasMissed(world: World, room: Room, { userId }: Member, team: Member[]): boolean {
  return messagesOf(world, room).some(
    ({ fromId, receipts }) =>
      fromId &&
      fromId !== userId &&
      !receipts.get(userId)?.readAt &&
      team.some((one) => receipts.get(one.userId)?.readAt),
  );
}

/** All of them: what the caller has may lack those that its reader may not read. */
function messagesOf(world: World, room: Room): Message[] {
  return (findRoom(world, room.id) ?? room).messages;
}

export function memberOf(world: World, room: Room, userId: number): Member | undefined {
  return activeMembers(world, room).find((one) => one.userId === userId);
}

/**
 * Nobody has invited them. So what the team has archived stays out of their inbox too, and they have to
 * read only what no other reader has.
 */
function comeIn(world: World, room: Room, userId: number): void {
  const team = room.members.filter((one) => !isInPatientGroup(world.person(one.userId)));
  const isArchived = team.length > 0 && team.every(({ archivedBy }) => archivedBy);
  const member = letIn(room, userId);
  if (isArchived) member.archivedBy = userId;
  member.unreadFromId = firstUnread(world, room);
  if (!isOn(world, ConfigKeys.showChatHistoryToNewParticipant)) {
    member.readsFromId = member.unreadFromId;
  }
}

/** The id of the first message that no reader has written or read, or else of the next one. */
function firstUnread(world: World, room: Room): number {
  const messages = messagesOf(world, room);
  // A visit may be an agency's, whose people then count, too.
  const counts = room.visit ? (one: Person) => !isInPatientGroup(one) : isStaff;
  const isReader = (id: number) => counts(world.person(id));
  const first = messages.find(
    ({ fromId, receipts }) =>
      fromId &&
      !isReader(fromId) &&
      ![...receipts].some(([id, { readAt }]) => readAt && isReader(id)),
  );
  return first?.id ?? (messages.at(-1)?.id ?? 0) + 1;
}

/** Who forwards a chat and leaves it tells the others only afterwards. */
export function mayTell(world: World, room: Room, userId: number): boolean {
  const { removedAt = 0 } = room.members.find((one) => one.userId === userId) ?? {};
  return !!memberOf(world, room, userId) || nowInSeconds() - removedAt <= graceSeconds;
}

/** Whoever has archived a group's room comes back by joining it anew. */
export function takesPart(world: World, room: Room, userId: number): boolean {
  const member = memberOf(world, room, userId);
  return !!member && !member.archivedBy;
}

/** The room that a call names. A stranger can't tell it from one that does not exist. */
export function requireRoom(world: World, id: unknown, user: Person): [Room, Member] {
  const room = findRoom(world, id);
  const member = room && memberOf(world, room, user.id);
  if (!room || !member) throw new Refusal(403, 'You are not part of this chat.');
  return [room, member];
}

/** A broadcast or a masked message: its recipients neither write there nor learn of each other. */
export function isOneWay({ kind, baseId }: Room): boolean {
  return !baseId && (kind === ChatThreadType.BROADCAST || kind === ChatThreadType.MASKED);
}

export function replyRooms(world: World, masked: Room): Room[] {
  return world.rooms.filter(({ baseId }) => baseId === masked.id);
}

/** The masked room under which this member's inbox shows a reply thread: its sender's does. */
export function parentFor(world: World, room: Room, userId: number): Room | undefined {
  const base = room.baseId ? findRoom(world, room.baseId) : undefined;
  return base?.createdBy === userId ? base : undefined;
}

/** What the inbox's filter calls the room's kind. */
export function threadTypeNumber({ kind }: Room): number {
  return ChatThreadTypeNumber[kind === ChatThreadType.STAFF_TO_STAFF ? 'staff' : kind];
}

/** The `messageType` of rows and histories, for which all chats between people are "general". */
export function messageTypeOf(room: Room): number {
  const type = threadTypeNumber(room);
  return type > ChatThreadTypeNumber['message-group'] ? ChatThreadTypeNumber.general : type;
}
