/*
 * Brings loosely typed message records into the one row shape of the room. A live message first
 * has its fields renamed, data to message and time to sent, and then passes through the same
 * conversion as other records. The checks at the end rely on that conversion, since they compare
 * with strict equality.
 */
import { MessagePriority } from '../core/constants/chat-enumerations';
import { messageConstants } from '../core/constants/message-constants';
import { toNumberArray } from '../core/helpers/lists';
import type { IncomingMessage } from '../message-center';
import type { ChatMessage, ChatMessageRecord } from './chat-records';

/** Converts what arrives as text here and as a number there, and fills what live rows lack. */
export function toChatMessage(record: ChatMessageRecord): ChatMessage {
  // A record without an id gets an empty one, which isMessageSending takes for unsent.
  const id = String(record.id ?? '');
  return {
    ...record,
    id,
    uniqueId: String(record.uniqueId || id),
    message: record.message ?? '',
    userid: Number(record.userid),
    sent: Number(record.sent ?? record.sender_time ?? Date.now() / 1000),
    priorityId: Number(record.priorityId) || MessagePriority.NORMAL,
    messageStatus: Number(record.messageStatus ?? 1),
    readUsers: record.readUsers ?? [],
    mentionedUsers: toNumberArray(record.mentionedUsers),
    sign: record.sign || 'false',
  };
}

export function liveRow(record: IncomingMessage, displayName: string): ChatMessage {
  const { id, uniqueId, data, avatar, time, userId, language } = record;
  const { priorityId, mentionedUsers, repliedTo } = record;
  return toChatMessage({
    ...{ id, uniqueId, avatar, displayName, language, priorityId, mentionedUsers, repliedTo },
    message: data,
    sent: time,
    userid: userId,
  });
}

/** Whether the id is still the sender's own, which the server doesn't know. */
export function isMessageSending(id: string | number | null | undefined): boolean {
  // So "a-1" and an empty id give true, "12" gives false.
  return !id || String(id).includes('-');
}

export function isSystemMessage({ userid }: Pick<ChatMessage, 'userid'>): boolean {
  return userid === messageConstants.administratorId;
}

export function isDeleted({ messageStatus }: Pick<ChatMessage, 'messageStatus'>): boolean {
  // A record without a status was given 1 by toChatMessage, so it counts as standing.
  return messageStatus !== 1;
}
