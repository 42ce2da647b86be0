/*
 * Creates and deletes video rooms and sends their links, as GraphQL mutations. A room belongs to
 * the user who created it: `createVidyoRoom` checks her chat, the switch and her privilege, and
 * the other two go through `ownRoom`, which finds the room by its `roomEntity`. Everything is kept
 * in `world.videoRooms`, where the media service looks up the key and pin that are handed out
 * here.
 */
import { randomInt, randomUUID } from 'node:crypto';

import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { Privileges } from '../../../src/app/core/constants/privileges';
import type { Platform } from '../../platform';
import type { GraphqlPart } from '../../server/graphql';
import { Refusal, type SignedInCall } from '../../server/route';
import { added } from '../../world/builders';
import { isOn } from '../../world/user-record';
import type { World } from '../../world/world';
import { isOneWay, requireRoom } from '../messaging/rooms';
import { requirePrivilege } from '../rights';
import { sendLinks } from './links';
import { expireLinks, type VideoRoom } from './records';

export function addVideoRoom(world: World, chatRoomId: number, createdBy: number): VideoRoom {
  const id = world.nextId();
  // All text, as the schema declares it. The pin has six digits with no leading zero, because
  // `randomInt` leaves out its upper bound: 100000 to 999999.
  const record = {
    host: new URL(world.links.to('video')).host,
    roomEntity: String(id),
    roomKey: randomUUID(),
    roomName: `call-${id}`,
    roomPin: String(randomInt(100_000, 1_000_000)),
  };
  return added(world.videoRooms, { record, chatRoomId, createdBy, peers: [], isNew: true });
}

function createVidyoRoom(
  { chatroomId }: { chatroomId?: number },
  { user }: SignedInCall,
  { world }: Platform,
) {
  // Comes first, so the switch and the privilege are looked at only for a chat that `requireRoom`
  // has let through.
  const [chat] = requireRoom(world, chatroomId, user);
  requireSwitch(world, ConfigKeys.enableVideoChat);
  requirePrivilege(user, Privileges.activateVideoChat, 'You may not start video calls.');
  // Its recipients would see each other.
  if (isOneWay(chat)) throw new Refusal(403, 'Nobody can be called from this message.');
  return addVideoRoom(world, chat.id, user.id).record;
}

/** Its `chatroomId` is the video room's own id. */
function deleteVidyoRoom(
  { chatroomId }: { chatroomId?: number },
  { user }: SignedInCall,
  { world }: Platform,
) {
  const room = ownRoom(world, chatroomId, user.id);
  // The room goes out of the list first, so nobody can join while it closes. Then the guests are
  // told through their links, and last the streams end, which the browsers see as a terminated
  // call.
  world.videoRooms = world.videoRooms.filter((one) => one !== room);
  expireLinks(world, room);
  room.peers.forEach(({ stream }) => stream.end());
  return { status: 1, message: 'The room is deleted.' };
}

function sendApplessData(
  { params }: { params?: { roomEntity?: string } },
  { user }: SignedInCall,
  { world }: Platform,
) {
  const room = ownRoom(world, params?.roomEntity, user.id);
  requireSwitch(world, ConfigKeys.enableApplessVideoChat);
  // Several links may have gone out, but the answer has space for one and names the first. There
  // is one at least, because `sendLinks` refuses when nobody can be reached.
  const [{ id, userId }] = sendLinks(world, room);
  const { username } = world.person(userId);
  return { userid: userId, username, chatroomId: room.chatRoomId, videoId: id };
}

function requireSwitch(world: World, key: ConfigKeys): void {
  if (!isOn(world, key)) throw new Refusal(403, 'This kind of call is switched off.');
}

function ownRoom(world: World, roomEntity: unknown, userId: number): VideoRoom {
  // Compared as text, since one mutation passes a number and the other a string: 57 and '57' find
  // the same room. A missing id becomes 'undefined', which no room has.
  const room = world.videoRooms.find(({ record }) => record.roomEntity === String(roomEntity));
  // An unknown room has no creator and gets the same refusal as somebody else's.
  if (room?.createdBy !== userId) throw new Refusal(403, 'This video room is not yours.');
  return room;
}

/**
 * The names in `answers` have to match the mutations in the schema.
 */
export const videoRooms: GraphqlPart = {
  endpoint: 'default',
  schema: `
    input videoRoomDetails { user: String, tenant: String }
    input ApplessVideoInput {
      chatroomId: Int
      roomKey: String
      roomPin: String
      roomName: String
      roomEntity: String
      host: String
      action: String
      videoId: Int
      forwardUser: Int
    }
    type VideoRoom {
      host: String
      roomKey: String
      roomName: String
      roomPin: String
      roomEntity: String
    }
    type DeletedVideoRoom { status: Int, message: String }
    type SentVideoLink { userid: Int, username: String, chatroomId: Int, videoId: Int }
    extend type Mutation {
      createVidyoRoom(sessionToken: String!, chatroomId: Int, params: videoRoomDetails): VideoRoom
      deleteVidyoRoom(sessionToken: String!, chatroomId: Int): DeletedVideoRoom
      sendApplessData(
        sessionToken: String!
        chatroomId: Int
        params: ApplessVideoInput
      ): SentVideoLink
    }
  `,
  answers: { createVidyoRoom, deleteVidyoRoom, sendApplessData },
};
