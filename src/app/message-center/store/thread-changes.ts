// How events change a row of the inbox. Each function returns a new row.
import { AppConstants } from '../../core/constants/app-constants';
import { TagType } from '../../core/constants/chat-enumerations';
import type { Id } from '../../core/helpers/ids';
import { toNumberArray } from '../../core/helpers/lists';
import type { MessagePollingArgs } from '../../core/socket/socket-protocol';
import type { TagChange } from '../message-center.events';
import type { IncomingMessage } from '../sending/message.records';
import { InboxThread, ThreadTag } from './inbox.records';

/** Pinned threads first, then the latest. Threads that are equal in both keep their order. */
export function sortThreads(rows: readonly InboxThread[]): InboxThread[] {
  return [...rows].sort(
    (a, b) =>
      Number(!!b.pinnedStatus) - Number(!!a.pinnedStatus) ||
      (b.messageOrder ?? 0) - (a.messageOrder ?? 0),
  );
}

/**
 * A first page that was fetched again, and the later rows of the list. Nothing when all on the page
 * has changed: threads may then be missing between the two.
 */
export function joinPages(
  page: readonly InboxThread[],
  rows: readonly InboxThread[],
): InboxThread[] | undefined {
  const known = new Map(rows.map((row) => [row.chatroomId, row.messageOrder]));
  const isUnchanged = ({ chatroomId, messageOrder, pinnedStatus }: InboxThread) =>
    !pinnedStatus && known.get(chatroomId) === messageOrder;
  const last = page.at(-1);
  if (!last || !page.some(isUnchanged)) return undefined;
  const fetched = new Set(page.map(({ chatroomId }) => chatroomId));
  const sorted = sortThreads([...page, ...rows.filter((row) => !fetched.has(row.chatroomId))]);
  // What belongs between the threads of the page has left the list.
  return [...page, ...sorted.slice(sorted.indexOf(last) + 1)];
}

/** What the thread adds to the badge. */
export function unreadOf(row: InboxThread | undefined): number {
  return (row?.maskedSubCount ? row.maskedUnreadCount : row?.unreadCount) ?? 0;
}

export function isMasked(row: InboxThread): boolean {
  return row.messageType === Number(AppConstants.messageListTypes.masked);
}

/** A row that was fetched a moment ago may be ahead of the event that is still on its way. */
export function includesMessage(row: InboxThread | undefined, event: MessagePollingArgs): boolean {
  return Number(row?.id) >= Number(event.messageId) && Number(row?.sent) >= Number(event.sentTime);
}

export function updateMessageDetailsFromSocket(
  row: InboxThread,
  event: MessagePollingArgs,
  userId: number,
  isCounted = true,
): InboxThread {
  const priorities = [row.messagePriorityUnread, event.priorityId].map(Number).filter(Boolean);
  const time = Number(event.sentTime) || row.messageOrder;
  return {
    ...row,
    id: Number(event.messageId) || row.id,
    message: event.message ?? row.message,
    messageStatus: 1,
    isSelfMessage: false,
    // The lower number is the more urgent one.
    messagePriorityUnread: priorities.length ? Math.min(...priorities) : 0,
    messageMentionUnread:
      row.messageMentionUnread || getUnreadMention(event.mentionedUsers, userId),
    hasUnreadMessages: true,
    messageOrder: time,
    sent: time,
    unreadCount: (row.unreadCount ?? 0) + Number(isCounted),
  };
}

function getUnreadMention(mentioned: unknown, userId: number): number {
  return Number(toNumberArray(mentioned).includes(userId));
}

export function findReply(row: InboxThread, chatroomId: Id | undefined): InboxThread | undefined {
  return row.maskedReplyMessages?.find((reply) => reply.chatroomId === Number(chatroomId));
}

export function withReply(
  row: InboxThread,
  chatroomId: Id | undefined,
  change: (reply: InboxThread) => InboxThread,
): InboxThread {
  const found = findReply(row, chatroomId);
  if (!found) return row;
  const replies = row.maskedReplyMessages?.map((one) => (one === found ? change(one) : one));
  return { ...row, maskedReplyMessages: replies };
}

/** Somebody has answered a masked message. The thread's own `unreadCount` is not touched. */
export function withMaskedReply(
  row: InboxThread,
  event: MessagePollingArgs,
  userId: number,
): InboxThread {
  const time = Number(event.sentTime) || row.messageOrder;
  return {
    ...withReply(row, event.chatroomId, (reply) =>
      updateMessageDetailsFromSocket(reply, event, userId),
    ),
    hasUnreadMessages: true,
    maskedSubCount: row.maskedSubCount || 1,
    maskedUnreadCount: Math.max(row.maskedUnreadCount ?? 0, 0) + 1,
    deliveryTime: time,
    messageOrder: time,
  };
}

/** The reply threads were fetched anew: they say how many there are, and how much is unread. */
export function withFetchedReplies(row: InboxThread, replies: readonly InboxThread[]): InboxThread {
  const maskedUnreadCount = replies.reduce((sum, one) => sum + (one.unreadCount ?? 0), 0);
  return {
    ...row,
    maskedReplyMessages: replies,
    maskedSubCount: replies.length,
    maskedUnreadCount,
    hasUnreadMessages: Boolean(maskedUnreadCount || row.unreadCount),
    messageOrder: replies[0]?.sent ?? row.messageOrder,
  };
}

/** The last message as the server has it after a deletion or its undoing. */
export function withDeleteStatus(row: InboxThread, fetched: InboxThread): InboxThread {
  const { message, messageStatus, messageDeletedTime } = fetched;
  return { ...row, message, messageStatus, messageDeletedTime };
}

export function withOwnMessage(row: InboxThread, own: IncomingMessage): InboxThread {
  const tookOver = Number(row.userid) !== Number(own.userId) && {
    userid: own.userId,
    chatWithAvatar: row.fromAvatar,
    chatWith: row.fromName,
    chatWithRole: row.role,
  };
  const sent = Number(own.time);
  const latest = { message: own.data, messageStatus: 1, isSelfMessage: true };
  return { ...row, ...tookOver, ...latest, sent, messageOrder: sent };
}

/** Taking a tag off also takes the tags of the other level from the row, until it is fetched again. */
export function withTagChange(row: InboxThread, change: TagChange): InboxThread {
  const apply = (
    tags: readonly ThreadTag[],
    type: TagType,
    added: readonly ThreadTag[] | undefined,
    removedId: Id | undefined,
  ) => {
    if (added) {
      const isNew = ({ id }: ThreadTag) => !tags.some((tag) => tag.id === id && tag.type === type);
      return [...tags, ...added.filter(isNew).map((tag) => ({ ...tag, type }))];
    }
    if (!removedId) return tags;
    return tags.filter((tag) => tag.type === type && Number(tag.id) !== Number(removedId));
  };
  const { inboxTags, removedInboxTagId, messageTags, removedMessageTagId } = change;
  const tags = apply(row.messageTagList ?? [], TagType.THREAD, inboxTags, removedInboxTagId);
  return { ...row, messageTagList: apply(tags, TagType.MESSAGE, messageTags, removedMessageTagId) };
}
