import { Service, inject, signal } from '@angular/core';
import { Observable, Subject } from 'rxjs';
import type { Socket } from 'socket.io-client';
import { environment } from '../../../environments/environment';
import { StartConstants } from '../constants/start-constants';
import { SocketEvents } from '../constants/socket-events';
import { storageKeys } from '../constants/storage-keys';
import { PlatformInfo } from '../device/platform-info';
import { getStorageItem } from '../storage/web-storage';
import { TextService } from '../ui/text-service';
import { SOCKET_CLIENT } from './socket-client';
import type { ClientEvent, Emission, ServerEvent, ServerEvents } from './socket-protocol';

interface Listener {
  hear(args: unknown[]): void;
  owner?: object;
}

const reconnectionDelay = 1000;
const reconnectionDelayMax = 5000;

/** The app's one live connection to the socket server. Without a session token there is none. */
@Service()
export class SocketService {
  private readonly loadClient = inject(SOCKET_CLIENT);
  private readonly platform = inject(PlatformInfo);
  private readonly texts = inject(TextService);

  /** Missing while signed out and until the client's code has arrived. */
  socket?: Socket;
  readonly socketTransportMethod = SocketEvents.websocket;
  /** The token of the current connection. */
  authToken = '';
  /** Fires at every disconnect and every confirmation. */
  readonly socketStatusUpdated = new Subject<void>();
  /** The server turned this connection's token away. Connecting goes on by itself. */
  readonly tokenRefused = new Subject<void>();
  /** Set by a sign-in, which fetches the inbox at once, so that the next confirmation need not. */
  socketInit = false;

  private readonly confirmed = signal(false);
  private readonly confirmedAt = signal('');
  /** The listeners of each event, oldest first. */
  private readonly listeners = new Map<string, Listener[]>();
  /** What was emitted before the client's code arrived; the client itself keeps the rest. */
  private outbox: [name: string, args: unknown[]][] = [];
  private connecting = false;
  private connection = 0;
  private refusals = 0;
  private retry?: ReturnType<typeof setTimeout>;

  /** True from the server's confirmation until the next disconnect. */
  get status(): boolean {
    return this.confirmed();
  }

  /** When the server last confirmed, ISO 8601 in UTC. */
  get timeStamp(): string {
    return this.confirmedAt();
  }

  /** Starts afresh: whoever listened on the old connection has to subscribe again. */
  connectSocket(): void {
    this.closeSocket();
    this.authToken = getStorageItem(storageKeys.authToken);
    if (this.authToken) void this.open(this.connection);
  }

  /** A function as the last argument gets the server's answer. */
  emitEvent<Name extends ClientEvent>(name: Name, ...args: Emission<Name>): void {
    if (this.socket) this.socket.emit(name, ...args);
    else if (this.connecting) this.outbox.push([name, args]);
  }

  /**
   * Each value is the event's whole argument list; the stream never completes. Only the newest
   * listener of an event gets it, and when that one leaves, the one before has it again.
   *
   * @param owner for those who subscribe anew at every join: it replaces its own earlier listener
   */
  subscribeEvent<Name extends ServerEvent>(
    name: Name,
    owner?: object,
  ): Observable<ServerEvents[Name]> {
    return new Observable((subscriber) => {
      const listener: Listener = {
        owner,
        hear: (args) => subscriber.next(args as ServerEvents[Name]),
      };
      if (!this.listeners.has(name)) this.relay(name);
      const others = this.listeners.get(name)?.filter((one) => !owner || one.owner !== owner);
      this.listeners.set(name, [...(others ?? []), listener]);
      return () => {
        const remaining = this.listeners.get(name)?.filter((one) => one !== listener);
        if (remaining) this.listeners.set(name, remaining);
      };
    });
  }

  /** Asks the server to confirm the connection, making one first where there is none. */
  isConnected(): void {
    const { socket } = this;
    if (!socket) {
      if (!this.connecting) this.connectSocket();
      return;
    }
    if (this.status) return;
    socket.emit(SocketEvents.isConnected, () => {
      // Every disconnect asks again, so more than one answer may come.
      if (socket === this.socket && !this.status) this.confirm();
    });
  }

  private async open(connection: number): Promise<void> {
    this.connecting = true;
    try {
      const openSocket = await this.loadClient();
      if (connection !== this.connection) return;
      const socket = openSocket(environment.socketUrl, {
        auth: { token: this.authToken },
        // Or the client would keep its first connection for good, with the token and what was unsent.
        forceNew: true,
        reconnection: true,
        reconnectionDelay,
        reconnectionDelayMax,
        reconnectionAttempts: Infinity,
        transports: [this.socketTransportMethod],
      });
      this.socket = socket;
      this.connecting = false;
      this.listeners.forEach((_listeners, name) => this.relay(name));
      this.followState(socket);
      this.isConnected();
      this.outbox.splice(0).forEach(([name, args]) => socket.emit(name, ...args));
    } catch {
      // Offline before the client's code was ever loaded.
      if (connection === this.connection) this.connectLater(() => void this.open(connection));
    }
  }

  private followState(socket: Socket): void {
    socket.on(SocketEvents.disconnect, () => {
      this.confirmed.set(false);
      this.socketStatusUpdated.next();
      this.isConnected();
      this.reconnectIfGivenUp(socket);
    });
    socket.on('connect_error', () => {
      this.reconnectIfGivenUp(socket);
      if (!socket.active) this.tokenRefused.next();
    });
  }

  /** The client gives up when the server refuses the token or ends the connection itself. */
  private reconnectIfGivenUp(socket: Socket): void {
    if (socket.active) return;
    this.connectLater(() => {
      this.authToken = getStorageItem(storageKeys.authToken);
      if (!this.authToken) return;
      socket.auth = { token: this.authToken };
      socket.connect();
    });
  }

  private connectLater(connect: () => void): void {
    clearTimeout(this.retry);
    const delay = Math.min(reconnectionDelay * 2 ** this.refusals++, reconnectionDelayMax);
    this.retry = setTimeout(connect, delay);
  }

  private confirm(): void {
    this.refusals = 0;
    this.confirmed.set(true);
    this.confirmedAt.set(new Date().toISOString());
    this.socketStatusUpdated.next();
    this.callHello();
  }

  private callHello(): void {
    const greeting = this.texts.translate(StartConstants.clientConnected);
    const platforms = this.platform.platforms.replaceAll('-', ',');
    this.emitEvent(SocketEvents.hello, { connectionFrom: `${greeting} ${platforms}` });
  }

  closeSocket(): void {
    this.connection++;
    clearTimeout(this.retry);
    this.authToken = '';
    this.refusals = 0;
    this.connecting = false;
    this.outbox = [];
    this.listeners.clear();
    const { socket } = this;
    this.socket = undefined;
    // Its handlers go first: a connection that the app itself ends is no lost connection.
    socket?.off();
    socket?.disconnect();
    if (!this.status) return;
    this.confirmed.set(false);
    this.socketStatusUpdated.next();
  }

  private relay(name: string): void {
    this.socket?.on(name, (...args: unknown[]) => this.listeners.get(name)?.at(-1)?.hear(args));
  }
}
