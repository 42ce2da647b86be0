import { ChatThreadType } from '../../../src/app/core/constants/chat-enumerations';
import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import type { Platform } from '../../platform';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';
import { clientsIn } from '../messaging/announcements';
import { activeMembers, type Room } from '../messaging/rooms';

/**
 * Makes the change and tells everybody who had the room open, those whom it removes included. Who
 * enters or leaves a patient's discussion group hears of it on every other page too.
 */
export function changeMembers<T>(platform: Platform, room: Room, by: Person, change: () => T): T {
  const present = clientsIn(platform, room);
  const before = memberIds(platform.world, room);
  const result = change();
  for (const client of present) {
    client.send(SocketEvents.updateChatroomParticipants, { room: room.id, initiatorUserId: by.id });
  }
  if (room.kind === ChatThreadType.PDG) {
    const after = memberIds(platform.world, room);
    const cameOrWent = [...before, ...after].filter(
      (id) => before.includes(id) !== after.includes(id),
    );
    cameOrWent
      .flatMap((id) => platform.sockets.devicesOf(platform.world.person(id)))
      .filter((client) => !present.includes(client))
      .forEach((client) => client.send(SocketEvents.pdgParticipantUpdate));
  }
  return result;
}

const memberIds = (world: World, room: Room) =>
  activeMembers(world, room).map(({ userId }) => userId);
