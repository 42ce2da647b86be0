/*
 * Adds the reminder event to the socket's client events by declaration merging, so its arguments
 * are type-checked.
 */
import type { SocketEvents } from '../../core/constants/socket-events';
import type { ReminderSettings } from '../wire.records';

declare module '../../core/socket/socket-protocol' {
  interface ClientEvents {
    [SocketEvents.reminderForDocument]: {
      args: [recipient: { userId: number | string }, settings: ReminderSettings];
    };
  }
}
