/*
 * Registers phones for notifications, and passes on what clients want others to be told, as a
 * socket event or as mail. Registrations live in the world's map of devices, keyed by device id.
 * Both ways of sending find their people through one function, which reads the client's target,
 * leaves out the sender and yields nobody for a room that the sender may not tell.
 */
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { PushWire } from '../../src/app/core/constants/push-wire';
import { ServerPaths } from '../../src/app/core/constants/server-paths';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import type { Area } from '../area';
import { fieldsOf } from '../server/incoming';
import { Refusal } from '../server/route';
import type { Person } from '../world/people';
import type { World } from '../world/world';
import { activeMembers, mayTell } from './messaging/rooms';

/** Notifications: which phones can get them, and what clients ask to be sent to others. */
export const push: Area = {
  routes: [
    {
      method: 'POST',
      server: 'push',
      endpoint: ServerPaths.createAWSPlatformUserEndpoint,
      answer: ({ user, body }, { world }) => {
        const { userId, registrationId, uniqueDeviceId } = fieldsOf(body);
        if (Number(userId) !== user.id) {
          throw new Refusal(403, 'A device can only be registered for oneself.');
        }
        if (!registrationId || !uniqueDeviceId) {
          throw new Refusal(422, 'A device needs its token and its id.');
        }
        const id = String(uniqueDeviceId);
        // Read before the entry is replaced below, since the answer depends on what was there.
        const known = world.devices.get(id);
        const token = String(registrationId);
        // A device has a single entry, so registering it from another account takes it over from
        // the earlier one.
        world.devices.set(id, { userId: user.id, token });
        // The same owner with the same token reports isRegistrationUpdated as false; a first
        // registration, a new token or a new owner reports true.
        const isKnown = known?.userId === user.id && known.token === token;
        return { status: 'success', isRegistrationUpdated: !isKnown };
      },
    },
    {
      method: 'POST',
      endpoint: ApiEndpoints.pushNotification,
      answer: ({ user, body }, { world, sockets }) => {
        const { chatRoomOrToId, message, privilegeKey, pushDeepLink } = fieldsOf(body);
        // The link travels as JSON text. Where none was sent, spreading false adds no key at all.
        const notification = {
          data: String(message),
          ...(pushDeepLink !== undefined && { push_deep_link: JSON.stringify(pushDeepLink) }),
        };
        // Without a privilegeKey everybody found is told, with one only those who hold it. The
        // status is 1 even if nobody is left.
        recipients(world, chatRoomOrToId, user)
          .filter(({ privileges }) => !privilegeKey || privileges.some((p) => p === privilegeKey))
          .forEach((person) => sockets.send(person, SocketEvents.pushNotifyToUser, notification));
        return { status: 1 };
      },
    },
  ],
  events: {
    [PushWire.sendEmailNotification]: ({ user }, [mail], { world }) => {
      const { chatRoomOrToId, subject, senderName, message } = fieldsOf(mail);
      for (const person of recipients(world, chatRoomOrToId, user)) {
        world.mailbox.notify(person, String(subject), `${senderName}: ${message}`);
      }
    },
  },
};

/** Clients name a chat room, one person or several, by their ids or by rows with a `userid`. */
function recipients(world: World, target: unknown, sender: Person): Person[] {
  // Brings the accepted forms down to a list of numbers: 7, [7] and [{ userid: 7 }] all become
  // [7], and an absent target becomes an empty list.
  const ids = [target ?? []].flat().map((one) => Number(fieldsOf(one)['userid'] ?? one));
  // A room takes precedence: once one of the ids is a room's, its active members are meant and the
  // ids themselves are no longer read as people.
  const room = world.rooms.find(({ id }) => ids.includes(id));
  if (room && !mayTell(world, room, sender.id)) return [];
  const wanted = room ? activeMembers(world, room).map(({ userId }) => userId) : ids;
  return world.people.filter((person) => wanted.includes(person.id) && person !== sender);
}
