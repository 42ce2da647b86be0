import type { Privileges } from '../../../src/app/core/constants/privileges';
import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import type { Platform } from '../../platform';
import { Refusal } from '../../server/route';
import type { Person } from '../../world/people';
import { clientsIn } from '../messaging/announcements';
import type { Room } from '../messaging/rooms';

export function requirePrivilege(user: Person, privilege: Privileges): void {
  if (!user.privileges.includes(privilege))
    throw new Refusal(403, 'You are not allowed to do this.');
}

/** Makes the change and tells everybody who had the room open, those whom it removes included. */
export function changeMembers<T>(platform: Platform, room: Room, by: Person, change: () => T): T {
  const present = clientsIn(platform, room);
  const result = change();
  for (const client of present) {
    client.send(SocketEvents.updateChatroomParticipants, { room: room.id, initiatorUserId: by.id });
  }
  return result;
}
