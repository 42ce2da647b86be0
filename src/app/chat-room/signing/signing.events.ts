/*
 * Merges the signature events into the socket protocol's two interfaces, so their payloads are
 * type-checked; with nothing but type imports and declarations, it adds no code at run time.
 */
import type { SocketEvents } from '../../core/constants/socket-events';
import type { Id } from '../../core/helpers/ids';

declare module '../../core/socket/socket-protocol' {
  interface ServerEvents {
    [SocketEvents.signatureFromUser]: [signed: { id: Id; sign: string }];
    [SocketEvents.removesignatureFromUser]: [unsigned: { id: Id }];
  }

  interface ClientEvents {
    [SocketEvents.signatureToUser]: {
      args: [{ id: Id; sign: string; userId: Id; chatroomId: number }];
    };
    [SocketEvents.removeSignature]: { args: [{ id: Id; userId: Id; chatroomId: string }] };
  }
}
