/*
 * Lets people join a video call through a link instead of a sign-in. `sendLinks` signs a token for
 * each guest and records a link under the same id; `verifyVideoToken` later trades that token for
 * a guest session with narrow rights. The status route then marks the link as joined, or expires
 * the room's links when the caller leaves. They share the records in `world.videoLinks`, and
 * neither route takes a link back from '2'.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { RoutePaths } from '../../../src/app/core/constants/route-paths';
import { ServerPaths } from '../../../src/app/core/constants/server-paths';
import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import { VideoConstants } from '../../../src/app/core/constants/video-constants';
import { fieldsOf } from '../../server/incoming';
import { Refusal, type Route } from '../../server/route';
import { tokenOf } from '../../server/violations';
import { added } from '../../world/builders';
import { channelOf } from '../../world/mailbox';
import { isInPatientGroup } from '../../world/patient-access';
import { forWhom } from '../../world/names';
import { displayName } from '../../world/user-record';
import type { World } from '../../world/world';
import { guestRecord } from '../links/guest-record';
import { activeMembers, requireRoom } from '../messaging/rooms';
import { expireLinks, linkOf, type VideoLink, type VideoRoom } from './records';

const flow = 'video';

/** One for each patient or contact in the chat; a chat without any sends them to its other members. */
export function sendLinks(world: World, room: VideoRoom): VideoLink[] {
  const caller = world.person(room.createdBy);
  const [chat] = requireRoom(world, room.chatRoomId, caller);
  const others = activeMembers(world, chat)
    .map(({ userId }) => world.person(userId))
    .filter((one) => one !== caller);
  // The choice between patients and others falls before the check for a channel. With one
  // unreachable patient and two reachable colleagues, the list is empty and the call is refused,
  // not sent to the colleagues.
  const patients = others.filter(isInPatientGroup);
  // Or the caller would wait for somebody who has unsubscribed.
  const guests = (patients.length ? patients : others).filter(channelOf);
  if (!guests.length) throw new Refusal(422, 'Nobody in this chat can be sent a link.');

  return guests.map((guest) => {
    // Drawn before signing, because the token carries it as `itemId` and `verifyVideoToken` finds
    // the link by it.
    const id = world.nextId();
    const token = world.linkTokens.sign({ flow, userId: guest.id, itemId: id });
    const url = world.links.to('app', RoutePaths.applessURLPathVideo, { token });
    const whom = forWhom(world, guest, chat.patientId, 'about');
    const who = `${displayName(caller)} of ${world.tenant.name}`;
    const text = `${who} is calling you${whom}. Join here: ${url}`;
    world.mailbox.notify(guest, 'Your video call', text);
    return added(world.videoLinks, { id, userId: guest.id, room, status: '0', sessions: [] });
  });
}

const guestNeeds: readonly string[] = [
  ApiEndpoints.logout,
  ApiEndpoints.trackActivity,
  ServerPaths.generateVidyoTocken,
  SocketEvents.isConnected,
  SocketEvents.hello,
  SocketEvents.joinToApp,
  SocketEvents.forseDisconnect,
  SocketEvents.leaveChatRoom,
];

/** These name a room, each in a field of its own. */
const roomFields: Record<string, string | undefined> = {
  [ApiEndpoints.getRoomUsers]: 'targetId',
  [SocketEvents.joinToChatroom]: 'room',
  [SocketEvents.videoChatJoin]: 'roomId',
  [SocketEvents.videoChatReject]: 'roomId',
};

export const linkRoutes: Route[] = [
  {
    method: 'GET',
    endpoint: ApiEndpoints.verifyVideoToken,
    open: true,
    answer: ({ query }, { world, sessions }) => {
      const { claims } = world.linkTokens.read(query['token'], flow);
      // A token without readable claims gives an undefined id, which matches no link and ends in
      // the same 404 as an unknown one.
      const link = world.videoLinks.find(({ id }) => id === claims?.itemId);
      if (!link) throw new Refusal(404, "This link isn't valid. Please ask for a new one.");

      const { chatRoomId, record } = link.room;
      const guest = world.person(link.userId);
      // Opening the link again adds another session. `linkOf` goes by this list, so a session
      // missing from it would count as no guest's at all.
      const session = added(link.sessions, sessions.open(guest));
      // Asked by name and values, and it reads `link.status` afresh each time, so expiry narrows
      // sessions that are already open. For chat room 12, `videoChatJoin` with a `roomId` of '12'
      // passes at status '0' or '1' and fails at '2', while a `roomId` of '13' fails at any
      // status.
      session.allows = (name, values) => {
        const field = roomFields[name];
        const isAboutCall = field !== undefined && Number(values[field]) === chatRoomId;
        // A guest who comes back too late hears in the room that the call is over.
        const isOpen = link.status !== '2' || name === SocketEvents.joinToChatroom;
        return guestNeeds.includes(name) || (isAboutCall && isOpen);
      };
      return {
        userData: { ...guestRecord(world, guest, session.token), privileges: [] },
        data: {
          status: link.status,
          chat_room: String(chatRoomId),
          ...(link.status !== '2' && { roomData: JSON.stringify(record) }),
        },
      };
    },
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.updateAppLessVideoStatus,
    // A guest's last report follows her sign-out.
    open: true,
    // The route is open, so each branch has to establish for itself who is reporting.
    answer: ({ body, headers }, { world, sessions }) => {
      const { action, token, chatroom } = fieldsOf(body);
      if (action === VideoConstants.sendAppLessAction.initiatorLeft) {
        // Sessions opened by a link carry `allows`, which is how a guest is told apart from a
        // caller here.
        const caller = sessions.find(tokenOf('api', headers));
        if (!caller || caller.allows) throw new Refusal(403, 'Only the caller ends a call.');
        // A room appears here once for each of its links. The repeats do nothing, since
        // `expireLinks` passes over links that are already at '2'.
        world.videoLinks
          .map(({ room }) => room)
          .filter((one) => one.chatRoomId === Number(chatroom) && one.createdBy === caller.user.id)
          .forEach((room) => expireLinks(world, room));
        return { status: 1 };
      }
      const link = linkOf(world, sessions.issued(String(token)));
      if (!link) throw new Refusal(403, 'No link has opened this session.');
      // Only a fresh link moves on. A late report on an expired link is answered with success but
      // leaves it at '2'.
      if (link.status === '0') link.status = '1';
      return { status: 1 };
    },
  },
];
