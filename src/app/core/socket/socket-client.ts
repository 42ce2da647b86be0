import { InjectionToken } from '@angular/core';
import type { ManagerOptions, Socket, SocketOptions } from 'socket.io-client';

export type OpenSocket = (url: string, options: Partial<ManagerOptions & SocketOptions>) => Socket;

/** The client's code loads with the first connection: the login page has no use for it. */
export const SOCKET_CLIENT = new InjectionToken<() => Promise<OpenSocket>>('socket client', {
  factory: () => async () => (await import('socket.io-client')).io,
});
