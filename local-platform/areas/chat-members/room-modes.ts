/*
 * Handles two special ways of running a chat: switching a room's appless delivery on or off, and
 * opening the thread in which a recipient answers a masked message. Such an answer goes into a
 * room of its own, which is looked up before one is made, so that asking again returns the same
 * id.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { ChatThreadType } from '../../../src/app/core/constants/chat-enumerations';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { fieldsOf } from '../../server/incoming';
import { Refusal, type Route } from '../../server/route';
import { isOn } from '../../world/user-record';
import { addMaskedReply } from '../messaging/builders';
import { markRead } from '../messaging/messages';
import { memberOf, replyRooms, requireRoom } from '../messaging/rooms';

export const roomModes: Route[] = [
  {
    method: 'POST',
    endpoint: ApiEndpoints.applessChatMode,
    version: 'v5',
    answer: ({ user, body }, { world }) => {
      const { chatRoomId, appLessMode } = fieldsOf(body);
      const [room] = requireRoom(world, chatRoomId, user);
      if (room.createdBy !== user.id || !isOn(world, ConfigKeys.enableApplessMessaging)) {
        throw new Refusal(403, 'You can not change how this chat is delivered.');
      }
      // The conversion to a number has to come first, because `Boolean('0')` is true. So `'0'`
      // becomes 0 and then false, `'1'` becomes true, and a missing value becomes NaN and then
      // false.
      room.isApplessMode = Boolean(Number(appLessMode));
      return { success: true };
    },
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.maskedMessageReply,
    answer: ({ user, body }, { world }) => {
      const [room] = requireRoom(world, fieldsOf(body)['chatroomId'], user);
      if (room.kind !== ChatThreadType.MASKED || room.baseId || room.createdBy === user.id) {
        throw new Refusal(403, 'Only the recipients of a masked message reply to it.');
      }
      // A second tap, or a second device, leads to the same thread.
      const known = replyRooms(world, room).find((reply) => memberOf(world, reply, user.id));
      if (known) return { chatroomId: known.id };
      // Only the sender's messages that are not deleted go into the new thread, and of those just
      // author, text and time. Flags, tags and receipts stay behind in the masked room.
      const question = room.messages
        .filter(({ fromId, deletedAt }) => fromId === room.createdBy && !deletedAt)
        .map(({ fromId, text, sent }) => ({ fromId, text, sent }));
      const reply = addMaskedReply(world, room, user.id, question);
      // Without this the copied question would wait as unread for the person who is replying to
      // it. The `!` relies on `addMaskedReply` having made the user a member.
      markRead(reply, memberOf(world, reply, user.id)!);
      return { chatroomId: reply.id };
    },
  },
];
