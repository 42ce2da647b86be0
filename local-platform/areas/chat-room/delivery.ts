/*
 * Tells who has received and read a message, as far as the asker may know. The route finds the
 * room by the message, has the asker's access checked, and narrows `deliveryList` by the status
 * asked for. The history uses the same list for its readers, and `mayKnow` also decides which
 * members the room's user list shows, so a change to it affects all three.
 */
import type { MessageDeliveryRecord } from '../../../src/app/chat-room/chat-records';
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { DeliveryStatus } from '../../../src/app/core/constants/chat-enumerations';
import type { Route } from '../../server/route';
import type { Person } from '../../world/people';
import { nameFor } from '../../world/names';
import type { World } from '../../world/world';
import type { Message } from '../messaging/messages';
import { isOneWay, requireRoom, type Room } from '../messaging/rooms';

export const deliveryRoute: Route = {
  method: 'GET',
  endpoint: ApiEndpoints.deliveryStatusFetch,
  answer: ({ params, user }, { world }) => {
    const isAsked = ({ id }: Message) => id === Number(params['messageId']);
    // The request names no room, so the message is searched for in all of them. `requireRoom` has
    // to follow at once, since being found says nothing about whether the asker belongs there.
    const holder = world.rooms.find(({ messages }) => messages.some(isAsked));
    const [room] = requireRoom(world, holder?.id, user);
    const status = Number(params['deliveryStatus']);
    // An unread record has an empty `read_time`, which counts as false. READ therefore keeps the
    // records with a time, ALL keeps everything, and any other status keeps the unread ones.
    return deliveryList(world, room, room.messages.find(isAsked)!, user).filter(
      ({ read_time }) =>
        status === DeliveryStatus.ALL || !!read_time === (status === DeliveryStatus.READ),
    );
  },
};

/** Recipients of a masked message or a broadcast learn nothing of each other. */
export function mayKnow(room: Room, reader: Person, userId: number): boolean {
  // In a one-way room created by 5, reader 8 may know of 8 and 5 but not of 9, while reader 5 may
  // know of everybody.
  return !isOneWay(room) || userId === reader.id || [reader.id, userId].includes(room.createdBy);
}

/**
 * Keeps the order of the message's receipts. Times go out as text, and a message not yet read gets
 * an empty one, which callers test for.
 */
export function deliveryList(
  world: World,
  room: Room,
  { receipts }: Message,
  reader: Person,
): MessageDeliveryRecord[] {
  return [...receipts]
    .filter(([userId]) => mayKnow(room, reader, userId))
    .map(([userId, { deliveredAt, readAt }]) => ({
      userid: String(userId),
      displayName: nameFor(world, world.person(userId), reader),
      avatar: world.person(userId).avatar ?? '',
      userType: world.person(userId).group,
      deliverytime: String(deliveredAt),
      read_time: readAt ? String(readAt) : '',
    }));
}
