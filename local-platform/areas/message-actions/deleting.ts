/*
 * Lets senders delete their messages and take that back, and offers the record of both through
 * GraphQL. A deletion is only a time in `deletedAt`, so the message itself stays and can return.
 * The route checks the action, the sender and the state in that order before it changes the
 * message, adds to its history and announces the result.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import type { GraphqlPart } from '../../server/graphql';
import { fieldsOf } from '../../server/incoming';
import { Refusal, type Route } from '../../server/route';
import { nowInSeconds } from '../../world/clock';
import { tellDeleteStatus } from '../messaging/announcements';
import type { Message } from '../messaging/messages';
import { requireMessage, requireOwnMessage } from './find-message';

const undoMinutes = 30;

export const messageStatusRoute: Route = {
  method: 'PUT',
  endpoint: ApiEndpoints.messageStatusEndpoint,
  answer: ({ user, body }, platform) => {
    const { id, action } = fieldsOf(body);
    if (action !== 'delete' && action !== 'undo')
      throw new Refusal(400, 'There is no such action.');
    const [room, message] = requireOwnMessage(platform.world, id, user);
    const at = nowInSeconds();
    const isDelete = action === 'delete';
    // A message in the wrong state is no refusal: the answer is `status: false`, and neither the
    // message nor its history changes.
    if (!(isDelete ? mayDelete(message) : mayUndo(message, at))) return { status: false };
    message.deletedAt = isDelete ? at : undefined;
    message.history.push({ action, at });
    tellDeleteStatus(platform, room, message);
    const text = isDelete ? 'Your message was deleted.' : 'Your message is back.';
    return { status: true, messageId: message.id, message: text };
  },
};

/**
 * A second delete would move `deletedAt` and so start the time for undoing anew.
 */
function mayDelete({ deletedAt, tagIds }: Message): boolean {
  return !deletedAt && tagIds.length === 0;
}

/**
 * Only full minutes count: 1859 seconds are 30 minutes and still allowed, 1860 are 31 and too
 * late.
 */
function mayUndo({ deletedAt }: Message, now: number): boolean {
  return !!deletedAt && Math.floor((now - deletedAt) / 60) <= undoMinutes;
}

/** Newest first. */
export function deleteUndoHistory({ history }: Message) {
  return history.toReversed().map(({ action, at }) => ({
    actionType: action === 'undo' ? 1 : 0,
    actionTime: new Date(at * 1000).toISOString(),
  }));
}

export const deleteHistory: GraphqlPart = {
  endpoint: 'default',
  schema: `
    type DeleteUndoEntry { actionType: Int, actionTime: String, actionMessage: String }
    type DeleteUndoHistory { deleteUndoHistory: [DeleteUndoEntry] }
    extend type Query { getDeleteUndoHistoryByMessageId(messageId: Int): DeleteUndoHistory }
  `,
  answers: {
    getDeleteUndoHistoryByMessageId: (
      { messageId }: { messageId: number },
      { user },
      { world },
    ) => {
      // Membership is enough here, so others in the room can read the history too.
      const [, message] = requireMessage(world, messageId, user);
      return { deleteUndoHistory: deleteUndoHistory(message) };
    },
  },
};
