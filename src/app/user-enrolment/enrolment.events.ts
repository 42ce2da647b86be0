import type { SocketEvents } from '../core/constants/socket-events';

declare module '../core/socket/socket-protocol' {
  interface ClientEvents {
    [SocketEvents.enrollmentUserLogin]: { args: [news: { data: string; tenantId?: number }] };
  }
}
