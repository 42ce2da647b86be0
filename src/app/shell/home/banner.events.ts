/*
 * Merges the banner event into the socket's `ServerEvents`, with a payload that may be absent.
 */
import type { SocketEvents } from '../../core/constants/socket-events';
import type { BannerAlertEvent } from './banner-alerts';

declare module '../../core/socket/socket-protocol' {
  interface ServerEvents {
    [SocketEvents.bannerAlertWithPolling]: [change?: BannerAlertEvent];
  }
}
