/*
 * Types the news of an enrolled user's login and adds it to the socket's client events.
 */
import type { SocketEvents } from '../core/constants/socket-events';

export interface EnrolmentNews {
  data: string;
  tenantId?: number;
}

declare module '../core/socket/socket-protocol' {
  interface ClientEvents {
    [SocketEvents.enrollmentUserLogin]: { args: [news: EnrolmentNews] };
  }
}
