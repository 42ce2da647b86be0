/*
 * Adds the event that announces a bulk message's recipients to the socket's typed client events.
 */
import type { SocketEvents } from '../../core/constants/socket-events';
import type { BulkSendReplyRow } from './bulk.records';

declare module '../../core/socket/socket-protocol' {
  interface ClientEvents {
    [SocketEvents.userPollingtoServer]: { args: [recipients: readonly BulkSendReplyRow[]] };
  }
}
