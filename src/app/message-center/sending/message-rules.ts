import { AppConstants } from '../../core/constants/app-constants';
import { isBlank, isPresent } from '../../core/helpers/blank';
import type { Id } from '../../core/helpers/ids';
import { ChatMessage, IncomingMessage, MessageReceipt } from './message.records';

/** What the rules read of a room's rows. */
export type RoomRow = Partial<Pick<ChatMessage, 'id' | 'uniqueId' | 'userid'>>;

const { administratorId, duplicate, messageFilterOptions } = AppConstants;

/** The local id that a receipt acknowledges. */
export function fetchMessageUniqueId(receipt: MessageReceipt): string | undefined {
  return receipt.status === duplicate ? receipt.clientId : receipt.unsendId || receipt.unique;
}

/** Finds only a row that the server has not given an id yet. */
export function getMessageChatIndex(rows: readonly RoomRow[] | undefined, localId: Id): number {
  return rows?.findIndex(({ id, uniqueId }) => id === localId && uniqueId === localId) ?? -1;
}

/** System messages don't count. */
export function isFirstChat(rows: readonly RoomRow[] | undefined): boolean {
  return !rows?.some(({ id, userid }) => isPresent(id) && String(userid) !== `${administratorId}`);
}

/** @param filter the `value` of one of `messageFilterOptions` */
export function showIncomingMessage(
  message: Pick<IncomingMessage, 'userId' | 'insertionStatus'>,
  filter: Id | undefined,
  userId: Id | undefined,
): boolean {
  const [, messagesOnly, systemOnly] = messageFilterOptions;
  const isSystemMessage = Number(message.userId) === administratorId;
  const isOwn = Number(message.userId) === Number(userId) && isBlank(message.insertionStatus);
  return (
    ((!isSystemMessage || isOwn) && String(filter) !== systemOnly.value) ||
    (isSystemMessage && String(filter) !== messagesOnly.value)
  );
}
