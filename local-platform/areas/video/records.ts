import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import type { VideoRoomRecord } from '../../../src/app/core/video/room-call-area';
import type { Session } from '../../server/sessions';
import type { SocketClient } from '../../server/sockets';
import type { World } from '../../world/world';
import type { MediaPeer } from './media-server';

/** A room of the video service. */
export interface VideoRoom {
  record: VideoRoomRecord;
  chatRoomId: number;
  createdBy: number;
  /** The browsers that are connected to it. */
  peers: MediaPeer[];
  /** Its creator has not called from it yet. */
  isNew: boolean;
  /** The room of the call that its creator found running, and is in now. */
  leadsTo?: VideoRoom;
}

/** A chat room has one at most. It lasts until its initiator leaves. */
export interface VideoCall {
  room: VideoRoom;
  initiator: SocketClient;
  /** The initiator among them. */
  clients: Set<SocketClient>;
  /** Who was rung and has not answered yet. */
  ringingIds: Set<number>;
  hasAnybodyJoined: boolean;
}

export interface VideoLink {
  id: number;
  userId: number;
  room: VideoRoom;
  /** Sent, joined, expired. */
  status: '0' | '1' | '2';
  /** The guest sessions that it has opened. */
  sessions: Session[];
  /** One guest at a time. */
  holder?: SocketClient;
}

declare module '../../world/world' {
  interface World {
    videoTokens: Set<string>;
    videoRooms: VideoRoom[];
    /** By chat room. */
    videoCalls: Map<number, VideoCall>;
    videoLinks: VideoLink[];
    /** How long the server waits for an answer to a ring, and for a lost connection to return. */
    videoTimeouts: { ringMs: number; rejoinMs: number };
  }
}

export function linkOf(world: World, session: Session | undefined): VideoLink | undefined {
  return world.videoLinks.find(({ sessions }) => session && sessions.includes(session));
}

export function openLinks(world: World, room: VideoRoom): VideoLink[] {
  return world.videoLinks.filter((link) => link.room === room && link.status !== '2');
}

/** Ends the room's links, and the visits of their guests. */
export function expireLinks(world: World, room: VideoRoom): void {
  for (const link of openLinks(world, room)) {
    link.status = '2';
    link.holder?.send(SocketEvents.exitVideoChat, { roomId: String(room.chatRoomId) });
  }
}

/** False for a guest whose link is open somewhere else, and she is told. */
export function claimLink(world: World, client: SocketClient): boolean {
  const link = linkOf(world, client.session);
  if (!link) return true;
  if (link.status === '2') {
    client.send(SocketEvents.exitVideoChat, { roomId: String(link.room.chatRoomId) });
    return false;
  }
  if (link.holder?.socket.connected && link.holder.session !== client.session) {
    client.send(SocketEvents.applessLinkAlreadyInUse);
    return false;
  }
  link.holder = client;
  return true;
}

export function offerRunningCall(world: World, client: SocketClient, chatRoomId: number): void {
  const roomData = world.videoCalls.get(chatRoomId)?.room.record;
  if (!roomData) return;
  client.send(SocketEvents.onGoingVideoCall, { roomId: String(chatRoomId), roomData });
}
