/*
 * Keeps the owner's reminder for a request in world.documentReminders. The route unpacks the body
 * and leaves the checks to keepReminder, which throws for a wrong owner, a wrong recipient or a
 * closed request before it touches the list.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { fieldsOf } from '../../server/incoming';
import { Refusal, type Route } from '../../server/route';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';
import { requireRequest } from '../documents/requests';
import { refuseIfClosed } from './progress';

export interface DocumentReminder {
  requestId: number;
  /** 0 when the request has no recipient. */
  recipientId: number;
  /**
   * Kept as the app sent them, documentId included.
   */
  settings: Record<string, unknown>;
}

declare module '../../world/world' {
  interface World {
    documentReminders: DocumentReminder[];
  }
}

/** Apps ask twice, over the socket and by a call; a request has one reminder. */
export function keepReminder(
  world: World,
  user: Person,
  recipient: unknown,
  otherData: unknown,
): void {
  const settings = fieldsOf(otherData);
  const request = requireRequest(world, settings['documentId'], user);
  const { id: requestId, ownerId, recipientId } = request;
  if (ownerId !== user.id)
    throw new Refusal(403, 'Only its owner sets the reminders of a request.');
  // A missing userId becomes NaN, which equals nothing, so even a request without a recipient
  // needs a userId that reads as 0.
  if (Number(fieldsOf(recipient)['userId']) !== recipientId) {
    throw new Refusal(400, 'Only the recipient of a request can be reminded of it.');
  }
  refuseIfClosed(request);
  // The old reminder of this request drops out as the new one goes in, so asking twice leaves one
  // entry.
  world.documentReminders = [
    ...world.documentReminders.filter((reminder) => reminder.requestId !== requestId),
    { requestId, recipientId, settings },
  ];
}

export const initiateReminder: Route = {
  method: 'POST',
  endpoint: ApiEndpoints.initiateDocumentReminder,
  answer: ({ user, body }, { world }) => {
    const { recipient, otherData } = fieldsOf(body);
    keepReminder(world, user, recipient, otherData);
    return { success: true };
  },
};
