import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { MessagePriority } from '../../../src/app/core/constants/chat-enumerations';
import { added } from '../../world/builders';
import { nowInSeconds } from '../../world/clock';
import type { World } from '../../world/world';
import { hasVisit, holdsRole } from './membership';
import { memberOf, type Member, type Room } from './rooms';

export interface Receipt {
  deliveredAt: number;
  readAt?: number;
}

export interface Message {
  id: number;
  /** The sender's own id for it, by which a repeat is known. */
  uniqueId: string;
  /** 0 for a system message. */
  fromId: number;
  /** Markup, as people write it. Clients get it through `shownText`. */
  text: string;
  sent: number;
  priority: number;
  mentionedIds: number[];
  repliedTo: number[];
  language: string;
  /** By user id; the sender has none. */
  receipts: Map<number, Receipt>;
  /** Numbers of `flagTypes`, by user id. */
  flags: Map<number, number>;
  tagIds: number[];
  areTagsApproved: boolean;
  /** Whom the tags tie it to. */
  patientId?: number;
  admissionId?: string;
  /** The name of the picture in the file store. */
  signature?: string;
  deletedAt?: number;
  /** Each deletion and each undo, oldest first. */
  history: { action: 'delete' | 'undo'; at: number }[];
}

export type MessageFields = Partial<Message> & Pick<Message, 'fromId' | 'text'>;

/** Stores a message without telling anybody; `postMessage` does both. */
export function addMessage(world: World, room: Room, fields: MessageFields): Message {
  // Whoever has come in since the last message does so first, and finds this one unread.
  const writer = memberOf(world, room, fields.fromId);
  // Who answers about a visit that isn't theirs waits for what comes back. A role has it while invited.
  const isOfRole = () => holdsRole(world, room, world.person(fields.fromId));
  if (writer && room.visit && !hasVisit(world, room.visit, writer.userId) && !isOfRole()) {
    writer.isDirect = true;
  }
  const id = fields.id ?? world.nextId();
  return added(room.messages, {
    id,
    uniqueId: String(id),
    sent: nowInSeconds(),
    priority: MessagePriority.NORMAL,
    mentionedIds: [],
    repliedTo: [],
    language: 'en-US',
    receipts: new Map(),
    flags: new Map(),
    tagIds: [],
    areTagsApproved: true,
    history: [],
    ...fields,
  });
}

export function isSystemMessage({ fromId }: Message): boolean {
  return fromId === AppConstants.administratorId;
}

/** A deleted message's text stays on the server. */
export function shownText({ text, deletedAt }: Message): string {
  return deletedAt ? 'This message was deleted' : text;
}

export function deletedTime({ deletedAt }: Message): string | null {
  return deletedAt ? new Date(deletedAt * 1000).toISOString() : null;
}

/** The room as this member may read it. */
export function asReadBy(room: Room, { readsFromId = 0 }: Member): Room {
  return { ...room, messages: room.messages.filter(({ id }) => id >= readsFromId) };
}

/** Nobody has to read a system message. */
export function isUnread(message: Message, member: Member): boolean {
  return (
    message.id >= member.unreadFromId &&
    message.fromId !== member.userId &&
    !isSystemMessage(message) &&
    !message.receipts.get(member.userId)?.readAt
  );
}

export function unreadMessages(room: Room, member: Member): Message[] {
  return room.messages.filter((message) => isUnread(message, member));
}

export function markDelivered(room: Room, { userId }: Member, at = nowInSeconds()): void {
  for (const { fromId, receipts } of room.messages) {
    if (fromId !== userId && !receipts.has(userId)) receipts.set(userId, { deliveredAt: at });
  }
}

/** Without telling anybody; `readRoom` does both. */
export function markRead(room: Room, member: Member, at = nowInSeconds()): void {
  markDelivered(room, member, at);
  for (const { receipts } of room.messages) {
    const receipt = receipts.get(member.userId);
    if (receipt) receipt.readAt ??= at;
  }
  member.lastReadAt = at;
}
