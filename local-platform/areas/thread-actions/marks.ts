/*
 * Pins, unpins and reads several threads per request, and answers a socket question about the care
 * team's last reading. Both routes put all ids through requireRoom before they change the first
 * thread, so a refusal halfway leaves nothing half done. The socket question is answered with a
 * pair, a time and a flag, told apart by position alone.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import { fieldsOf, numbersOf } from '../../server/incoming';
import type { Route } from '../../server/route';
import type { SocketAnswers } from '../../server/sockets';
import { readRoom } from '../messaging/announcements';
import { unreadTotal } from '../messaging/inbox-list';
import { activeMembers, requireRoom } from '../messaging/rooms';
import { repliesOf } from '../messaging/thread-rows';

/** Pins and read marks. One foreign room among the ids refuses them all. */
export const markRoutes: Route[] = [
  {
    method: 'POST',
    endpoint: ApiEndpoints.updatePinStatus,
    answer: ({ user, body }, { world }) => {
      const { actionType, chatRoomIds } = fieldsOf(body);
      const threads = numbersOf(chatRoomIds).map((id) => requireRoom(world, id, user));
      // An empty list or any other action answers status 0 and touches no pin. Access has been
      // checked by then, so a foreign room is refused even when the action is wrong.
      if (!threads.length || (actionType !== 'pin' && actionType !== 'unpin')) return { status: 0 };
      threads.forEach(([, own]) => (own.isPinned = actionType === 'pin'));
      return { status: 1 };
    },
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.updateReadStatusMessage,
    answer: ({ user, body }, platform) => {
      const { world } = platform;
      const ids = numbersOf(fieldsOf(body)['chatroomIds']);
      ids
        .map((id) => requireRoom(world, id, user))
        .flatMap((thread) => [thread, ...repliesOf(world, ...thread)])
        .forEach((thread) => readRoom(platform, ...thread));
      // Counted after the threads and their replies are read, so the total holds only what is
      // still unread elsewhere.
      const counts = { messages: unreadTotal(world, user) };
      return { status: ids.length ? 1 : 0, counts, chatroomIds: ids.join(',') };
    },
  },
];

export const reviewEvents: SocketAnswers = {
  // When the care team last read the room, and whether the writer is a patient who waits for that.
  [SocketEvents.confirmReviewPushNotification]: ({ user }, [question], { world }) => {
    const [room] = requireRoom(world, question?.chatRoomId, user);
    const isPatient = (id: number) => world.person(id).group === AppConstants.patientGroupId;
    const team = activeMembers(world, room).filter(({ userId }) => !isPatient(userId));
    const writer = activeMembers(world, room).find(
      (one) => one.userId === Number(question.messageUserId),
    );
    // The 0 covers a room without active care team members, for which Math.max would give
    // -Infinity. The flag also needs the writer to be an active member still.
    return [
      Math.max(0, ...team.map(({ lastReadAt }) => lastReadAt)),
      !isPatient(user.id) && !!writer && isPatient(writer.userId),
    ];
  },
};
