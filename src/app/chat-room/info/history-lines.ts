import type { TextService } from '../../core/ui/text-service';
import { isDeleted } from '../chat-message';
import type { ChatMessage } from '../chat-records';
import { getDeletedDateTime } from '../rows/deletion';

/** When a message was deleted and restored, newest first; plain text. */
export function historyLines(row: ChatMessage, texts: Pick<TextService, 'translate'>): string[] {
  const entries = row.deleteUndoHistory ?? [];
  // A message that stands again may come with its undo as the only entry.
  if (entries.length === 1 && isDeleted(row)) {
    const deletedOn = getDeletedDateTime(row.messageDeletedTime);
    return [texts.translate('LABELS.MESSAGE_WAS_DELETED', { message: row.message, deletedOn })];
  }
  return entries.map(({ actionType, actionTime, actionMessage }, position) => {
    const action =
      Number(actionType) === 1 ? 'MESSAGES.MESSAGE_RESTORED_ON' : 'MESSAGES.MESSAGE_DELETED_ON';
    return texts.translate('LABELS.MESSAGE_DELETE_HISTORY', {
      index: entries.length - position,
      message: actionMessage || texts.translate(action),
      deletedOn: getDeletedDateTime(actionTime),
    });
  });
}
