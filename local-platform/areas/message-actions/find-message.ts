/*
 * Finds a message by its ID for a user, along with its room, or refuses. Ownership is tested after
 * membership, so only someone in the room learns that a message belongs to another person.
 */
import { Refusal } from '../../server/route';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';
import { asReadBy, type Message } from '../messaging/messages';
import { memberOf, type Room } from '../messaging/rooms';

/** A message of one of the user's rooms. A stranger can't tell it from one that does not exist. */
export function requireMessage(world: World, id: unknown, user: Person): [Room, Message] {
  for (const room of world.rooms) {
    const member = memberOf(world, room, user.id);
    const messages = member ? asReadBy(room, member).messages : [];
    // The ID may be anything a request holds. What is no number becomes NaN, equals no ID and ends
    // in the refusal.
    const message = messages.find((one) => one.id === Number(id));
    if (message) return [room, message];
  }
  throw new Refusal(403, 'This message is not in one of your chats.');
}

export function requireOwnMessage(world: World, id: unknown, user: Person): [Room, Message] {
  const [room, message] = requireMessage(world, id, user);
  if (message.fromId !== user.id) throw new Refusal(403, 'Only its sender can change a message.');
  return [room, message];
}
