import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import type { Platform } from '../../platform';
import type { Person } from '../../world/people';
import { clientsIn } from '../messaging/announcements';
import type { Room } from '../messaging/rooms';

/** Makes the change and tells everybody who had the room open, those whom it removes included. */
export function changeMembers<T>(platform: Platform, room: Room, by: Person, change: () => T): T {
  const present = clientsIn(platform, room);
  const result = change();
  for (const client of present) {
    client.send(SocketEvents.updateChatroomParticipants, { room: room.id, initiatorUserId: by.id });
  }
  return result;
}
