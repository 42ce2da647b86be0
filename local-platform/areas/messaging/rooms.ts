import { AppConstants } from '../../../src/app/core/constants/app-constants';
import {
  ChatThreadType,
  ChatThreadTypeNumber,
} from '../../../src/app/core/constants/chat-enumerations';
import { Refusal } from '../../server/route';
import { added } from '../../world/builders';
import { nowInSeconds } from '../../world/clock';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';
import type { Message } from './messages';

/** Somebody who is in a room, or was, with what the room is to them alone. */
export interface Member {
  userId: number;
  /** Invited by name, perhaps beside a role. */
  isDirect: boolean;
  /** The roles of the room through which they are in it. */
  roleIds: number[];
  /** Seconds since the epoch, like all times here. */
  removedAt?: number;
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
  /** The roles that were invited as a whole; their people are among the members. */
  roleIds: number[];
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
  [room.createdBy, ...memberIds].forEach((id) => addMember(room, id));
  fields.roleIds?.forEach((roleId) => addRole(world, room, roleId));
  return room;
}

/** Also brings back somebody who was removed. They find the room's last message unread. */
export function addMember(room: Room, userId: number, throughRoleId?: number): Member {
  const unreadFromId = room.messages.findLast(({ fromId }) => fromId)?.id ?? 0;
  const member =
    room.members.find((one) => one.userId === userId) ??
    added(room.members, {
      userId,
      isDirect: false,
      roleIds: [],
      isPinned: false,
      flag: AppConstants.flagTypes.noFlag,
      unreadFromId,
      lastReadAt: 0,
    });
  if (member.removedAt) {
    Object.assign(member, { removedAt: undefined, archivedBy: undefined, unreadFromId });
  }
  if (throughRoleId === undefined) member.isDirect = true;
  else member.roleIds = [...new Set([...member.roleIds, throughRoleId])];
  return member;
}

/** Brings in the staff who have the role at one of the room's sites. */
export function addRole(world: World, room: Room, roleId: number): Member[] {
  room.roleIds = [...new Set([...room.roleIds, roleId])];
  return world.people
    .filter((one) => one.group === AppConstants.staffGroupId && one.roleId === roleId)
    .filter((one) => one.account === 'active' && isAtSites(room, one.siteIds))
    .map((one) => addMember(room, one.id, roleId));
}

export function isAtSites(room: Pick<Room, 'siteIds'>, siteIds: readonly number[]): boolean {
  return !room.siteIds.length || room.siteIds.some((id) => siteIds.includes(id));
}

export function findRoom(world: World, id: unknown): Room | undefined {
  return world.rooms.find((room) => room.id === Number(id));
}

/** Those who have not been removed; some may have archived the room. */
export function activeMembers(room: Room): Member[] {
  return room.members.filter(({ removedAt }) => !removedAt);
}

export function memberOf(room: Room, userId: number): Member | undefined {
  return room.members.find((one) => one.userId === userId && !one.removedAt);
}

/** Whoever has archived a group's room comes back by joining it anew. */
export function takesPart(room: Room, userId: number): boolean {
  const member = memberOf(room, userId);
  return !!member && !member.archivedBy;
}

/** The room that a call names. A stranger can't tell it from one that does not exist. */
export function requireRoom(world: World, id: unknown, user: Person): [Room, Member] {
  const room = findRoom(world, id);
  const member = room && memberOf(room, user.id);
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
