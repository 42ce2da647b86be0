/*
 * Adds the event about changed room members to the socket's typed protocol, purely by declaration
 * merging.
 */
import type { SocketEvents } from '../core/constants/socket-events';
import type { Id } from '../core/helpers/ids';

declare module '../core/socket/socket-protocol' {
  interface ServerEvents {
    /** Somebody was invited, removed or restored. */
    [SocketEvents.updateChatroomParticipants]: [change?: { room: Id; initiatorUserId: Id }];
  }
}
