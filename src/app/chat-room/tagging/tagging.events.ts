/*
 * Declares the tag update event for both directions of the socket; an incoming one may lack its
 * payload.
 */
import type { SocketEvents } from '../../core/constants/socket-events';
import type { MessageTagsUpdate } from '../chat-records';

declare module '../../core/socket/socket-protocol' {
  interface ServerEvents {
    [SocketEvents.updateMessageTags]: [update?: MessageTagsUpdate];
  }

  interface ClientEvents {
    [SocketEvents.updateMessageTags]: { args: [update: MessageTagsUpdate] };
  }
}
