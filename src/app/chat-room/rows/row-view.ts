import { MessagePriority } from '../../core/constants/chat-enumerations';
import { isDeleted, isMessageSending } from '../chat-message';
import type { ChatMessage } from '../chat-records';
import { isUndoAvailable } from './deletion';

/** What of the room and its reader decides how a row looks. */
export interface RowContext {
  currentUser: number;
  enableSign: boolean;
  enableFlagging: boolean;
  isSelecting: boolean;
  isArchivedMessage: boolean;
  takesReplies: boolean;
}

/** The priorities that a row shows. */
export const priorityMarks = [
  { key: MessagePriority.HIGH, name: 'high', label: 'PRIORITIES.HIGH' },
  { key: MessagePriority.LOW, name: 'low', label: 'PRIORITIES.LOW' },
];

/** How a member's message shows, and what can be done with it. */
export function rowView(row: ChatMessage, context: RowContext, now = Date.now()) {
  const isOwn = row.userid === context.currentUser;
  const isSending = isMessageSending(row.id);
  const stands = !isDeleted(row);
  const isSigned = row.sign !== 'false';
  const showPriority = stands && row.priorityId !== MessagePriority.NORMAL;
  // The server would not know the id of a row that is still sending.
  const takesActions = stands && !isSending && !context.isSelecting;
  const swipes = takesActions && context.enableFlagging;
  return {
    isOwn,
    isSending,
    isUploading: !!row.uploading && !row.failed,
    isDeleted: !stands,
    showPriority,
    showMention: !showPriority && row.mentionedUsers.includes(context.currentUser),
    showSignature: stands && isSigned,
    hasMenu: stands && !context.isSelecting,
    canSign: takesActions && isOwn && !isSigned && context.enableSign,
    canUndo: isOwn && !stands && isUndoAvailable(row.messageDeletedTime, now),
    canReply: swipes && context.takesReplies,
    canFlag: swipes && !context.isArchivedMessage,
  };
}

/** How far the user's own message has come; nothing until the server has told the room's activity. */
export function deliveryMark(row: ChatMessage, lastUserActivity: number | undefined) {
  if (isMessageSending(row.id)) return row.failed ? 'notSent' : 'sending';
  if (lastUserActivity === undefined) return undefined;
  return lastUserActivity >= row.sent && row.readUsers.length > 0 ? 'read' : 'sent';
}
