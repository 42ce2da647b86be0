import type { SocketEvents } from '../../core/constants/socket-events';

declare module '../../core/socket/socket-protocol' {
  interface ServerEvents {
    /** A submitted form that allows edits has been changed. */
    [SocketEvents.formAllowEditPolling]: unknown[];
  }
}
