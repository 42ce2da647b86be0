import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { fieldsOf } from '../../server/incoming';
import type { Route } from '../../server/route';
import { isOneWay, requireRoom } from '../messaging/rooms';

export const subjectRoute: Route = {
  method: 'POST',
  endpoint: ApiEndpoints.updateChatSubject,
  answer: ({ user, query, body }, { world }) => {
    const [room] = requireRoom(world, query['chatroomid'], user);
    const { name } = fieldsOf(body);
    // One recipient must not write to all the others by way of the subject.
    const isRecipient = isOneWay(room) && room.createdBy !== user.id;
    if (typeof name !== 'string' || isRecipient) return { status: 0 };
    room.subject = name;
    return { status: 1 };
  },
};
