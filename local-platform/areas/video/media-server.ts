/*
 * Serves the browser script and carries messages between the browsers of a room. `join` checks
 * token, key and pin and answers with a stream that stays open, over which the peer hears who
 * comes, who goes and what others signal. `signal` is a separate request that finds its sender by
 * the secret from the welcome message and writes to the addressee's stream. Both work on the
 * `peers` of the rooms in `world.videoRooms`.
 */
import { randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { stripTypeScriptTypes } from 'node:module';
import { resolve } from 'node:path';
import { PassThrough } from 'node:stream';

import { VideoConstants } from '../../../src/app/core/constants/video-constants';
import type { VideoParticipant } from '../../../src/app/core/device/video-sdk-types';
import { fieldsOf } from '../../server/incoming';
import { Answer, Refusal, type Route } from '../../server/route';
import type { VideoRoom } from './records';

const { invalidResourceId, invalidToken } = VideoConstants.vidyoFailure;

export interface MediaPeer extends VideoParticipant {
  /** Known to this peer alone; its signals carry it. */
  secret: string;
  /** Its answer, a line of JSON for each message. It is in the room as long as that is open. */
  stream: PassThrough;
}

export interface Signal {
  description?: RTCSessionDescriptionInit;
  candidate?: RTCIceCandidateInit;
}

export type MediaMessage =
  | { type: 'welcome'; secret: string; peers: VideoParticipant[] }
  | { type: 'joined' | 'left'; peer: VideoParticipant }
  | { type: 'signal'; from: string; signal: Signal };

let script: string | undefined;

/** The video service: it only introduces browsers to each other, and never sees a session. */
export const mediaRoutes: Route[] = [
  {
    method: 'GET',
    server: 'video',
    endpoint: 'video-client.js',
    open: true,
    answer: () => {
      const file = resolve('local-platform/areas/video/video-client.ts');
      // Read and stripped once per process, so an edit to the client shows after a restart. The
      // function around it keeps its top-level names out of the page's global scope.
      script ??= `(() => {'use strict';${stripTypeScriptTypes(readFileSync(file, 'utf8'))}})();`;
      return new Answer(200, script, { 'Content-Type': 'text/javascript; charset=utf-8' });
    },
  },
  {
    method: 'POST',
    server: 'video',
    endpoint: 'join',
    open: true,
    answer: ({ body }, { world }) => {
      const { token, roomKey, roomPin, displayName } = fieldsOf(body);
      if (!world.videoTokens.has(String(token))) throw new Refusal(401, invalidToken);
      const room = world.videoRooms.find(({ record }) => record.roomKey === roomKey);
      // A wrong pin gets the same answer as an unknown key.
      if (!room || room.record.roomPin !== roomPin) throw new Refusal(404, invalidResourceId);
      // When the creator has found another call running, everybody who joins by this room's key is
      // put into that call's room, so they all meet in one.
      return admit(room.leadsTo ?? room, String(displayName));
    },
  },
  {
    method: 'POST',
    server: 'video',
    endpoint: 'signal',
    open: true,
    answer: ({ body }, { world }) => {
      const { secret, to, signal } = fieldsOf(body);
      const isSender = (peer: MediaPeer) => peer.secret === secret;
      // An unknown secret gives an empty list, and so the refusal below. The search stays within
      // the sender's own room, so a signal can't cross into another.
      const peers = world.videoRooms.find((room) => room.peers.some(isSender))?.peers ?? [];
      const sender = peers.find(isSender);
      if (!sender) throw new Refusal(403, 'You are in no room.');
      // `from` is taken from the peer that was found, not from the request.
      const message = { type: 'signal', from: sender.id, signal: fieldsOf(signal) } as const;
      // An addressee who has just left matches nobody; the signal is dropped and the sender still
      // gets a success.
      peers.filter(({ id }) => id === to).forEach((peer) => send(peer, message));
      return {};
    },
  },
];

function admit(room: VideoRoom, name: string): PassThrough {
  const peer = { id: randomUUID(), name };
  const newcomer: MediaPeer = { ...peer, secret: randomUUID(), stream: new PassThrough() };
  const peers = room.peers.map((other) => ({ id: other.id, name: other.name }));
  // The welcome has to be the first line, as it brings the secret that signals need. The newcomer
  // is pushed last, so she appears neither in her own list nor among those told of her arrival.
  send(newcomer, { type: 'welcome', secret: newcomer.secret, peers });
  room.peers.forEach((other) => send(other, { type: 'joined', peer }));
  room.peers.push(newcomer);
  newcomer.stream.once('close', () => {
    room.peers = room.peers.filter((other) => other !== newcomer);
    room.peers.forEach((other) => send(other, { type: 'left', peer }));
  });
  return newcomer.stream;
}

function send({ stream }: MediaPeer, message: MediaMessage): void {
  // When a room is deleted all its streams end together, and each one's closing still sends 'left'
  // to the rest. Writing to an ended stream would raise an error.
  if (stream.writable) stream.write(`${JSON.stringify(message)}\n`);
}
