import { ChatMessage, getDeletedDateTime, isDeleted, isMessageSending } from '../../chat-room';
import type { TextParams } from '../../core/ui/text-service';

/** How far an own message has come; nothing until the server has told the room's activity. */
export function markOf({ id, sent, failed }: ChatMessage, lastUserActivity: number | undefined) {
  if (isMessageSending(id)) return failed ? 'notSent' : 'sending';
  if (lastUserActivity === undefined) return undefined;
  return lastUserActivity >= sent ? 'read' : 'sent';
}

/** What stands in place of a deleted message's text; nothing for any other. */
export function deletionLines(row: ChatMessage): { key: string; params: TextParams }[] {
  if (!isDeleted(row)) return [];
  const history = row.deleteUndoHistory ?? [];
  const timeOf = (time: string | null | undefined) => (time ? getDeletedDateTime(time) : '');
  if (history.length <= 1) {
    const params = { message: row.message, deletedOn: timeOf(row.messageDeletedTime) };
    return [{ key: 'LABELS.MESSAGE_WAS_DELETED', params }];
  }
  return history.map(({ actionType, actionTime }, place) => ({
    key: 'LABELS.MESSAGE_WAS_DELETED_OR_UNDO',
    params: {
      index: history.length - place,
      action: Number(actionType) === 0 ? 'deleted' : 'restored',
      deletedOn: timeOf(actionTime),
    },
  }));
}
