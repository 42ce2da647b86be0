import { AppConstants } from '../../core/constants/app-constants';
import { ChatThreadType } from '../../core/constants/chat-enumerations';
import { positiveDifference } from '../../core/helpers/lists';
import { InboxThread } from '../store/inbox.records';
import { unreadOf, withReply } from '../store/thread-changes';

type Kind = keyof typeof AppConstants.messageListTypes;

export function isOfKind(thread: InboxThread, ...kinds: Kind[]): boolean {
  return kinds.some((kind) => AppConstants.messageListTypes[kind] === String(thread.messageType));
}

/** A conversation among its members, unlike a broadcast or a masked message. */
export function isGeneralMessageOrGroup(category: string | undefined): boolean {
  const { GENERAL, PDG, MESSAGE_GROUP } = ChatThreadType;
  return category === GENERAL || category === PDG || category === MESSAGE_GROUP;
}

export function hasReplies({ maskedSubCount }: InboxThread): boolean {
  return Number(maskedSubCount) > 0;
}

export function unreadIn(threads: readonly (InboxThread | undefined)[]): number {
  return threads.reduce((sum, thread) => sum + Number(unreadOf(thread)), 0);
}

/** For the question before threads are archived: there, nothing counts what is still unread. */
export function unreadHeader(threads: readonly InboxThread[]) {
  const count = unreadIn(threads);
  return { header: count ? 'MESSAGES.NOT_READ_YET' : undefined, params: { count } };
}

/** The thread once the user has opened it, or one of its reply threads. */
export function afterOpening(thread: InboxThread, reply?: InboxThread): InboxThread {
  if (!reply) {
    const hasUnreadMessages = thread.hasUnreadMessages && hasReplies(thread);
    return { ...thread, unreadCount: 0, hasUnreadMessages };
  }
  const maskedUnreadCount = positiveDifference(thread.maskedUnreadCount, reply.unreadCount);
  return {
    ...withReply(thread, reply.chatroomId, afterReading),
    maskedUnreadCount,
    hasUnreadMessages: maskedUnreadCount > 0,
    childExpanded: false,
  };
}

/** The reply threads are dropped with their counts, and fetched anew when they are wanted. */
export function afterReading(thread: InboxThread): InboxThread {
  return {
    ...thread,
    hasUnreadMessages: false,
    unreadCount: 0,
    maskedUnreadCount: 0,
    messageMentionUnread: 0,
    messageMentionRead: thread.messageMentionRead || thread.messageMentionUnread,
    maskedReplyMessages: undefined,
    childExpanded: false,
  };
}
