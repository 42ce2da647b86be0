import { Service } from '@angular/core';
import { Observable, Subject } from 'rxjs';
import { SocketEvents } from '../constants/socket-events';

/** The app's one live connection to the socket server. */
@Service()
export class SocketService {
  readonly socketTransportMethod = SocketEvents.websocket;
  /** The server has confirmed the connection; false again from the next disconnect. */
  status = false;
  /** When the server last confirmed, ISO 8601 in UTC. */
  timeStamp = '';
  authToken = '';
  /** A sign-in is about to join by itself: the next confirmation need not send failed messages again. */
  socketInit = false;
  /** Fires at every disconnect and every confirmation. */
  readonly socketStatusUpdated = new Subject<void>();

  connectSocket(): void {}

  emitEvent(_name: SocketEvents | string, ..._args: unknown[]): void {}

  subscribeEvent(_name: SocketEvents | string): Observable<unknown[]> {
    return new Observable();
  }

  isConnected(): void {}
}
