import type { Server as HttpServer } from 'node:http';

import { Server, type Socket } from 'socket.io';

import type { Platform } from '../platform';
import type { Person } from '../world/people';
import { serverOfHost } from './servers';
import type { Session } from './sessions';

/** One event as the socket server received it; tests read these. */
export interface SocketEvent {
  name: string;
  args: unknown[];
  userId: number;
}

/** The other end of one connection. */
export interface SocketClient {
  id: string;
  session: Session;
  user: Person;
  socket: Socket;
}

/**
 * What the server does with an event. Returned values go back to the client when it asked for an
 * acknowledgement.
 */
export type SocketAnswer = (
  client: SocketClient,
  args: unknown[],
  platform: Platform,
) => unknown[] | void;
export type SocketAnswers = Record<string, SocketAnswer>;

/** As long as browser tests wait for anything. */
const patience = 30_000;

export class Sockets {
  readonly received: SocketEvent[] = [];
  /** How many connections were turned away: a client that comes back too early is seen here. */
  refused = 0;
  private readonly clients = new Set<SocketClient>();
  private readonly joined = new Set<SocketClient>();
  private waiting: (() => void)[] = [];
  private refusing = false;
  private io?: Server;

  constructor(
    private readonly platform: Platform,
    private readonly answers: SocketAnswers,
  ) {}

  attach(http: HttpServer): void {
    const io = new Server(http, {
      cors: { origin: '*' },
      transports: ['websocket'],
      serveClient: false,
      allowRequest: (request, decide) => {
        this.platform.checkHeaders('socket', `socket ${request.url ?? ''}`, request.headers);
        const isOurs = serverOfHost(request.headers.host) === 'socket';
        const isWelcome = isOurs && !this.platform.isDown;
        if (!isWelcome) this.refused++;
        decide(null, isWelcome);
      },
    });
    io.use((socket, next) => {
      const session = this.platform.sessions.find(String(socket.handshake.auth['token'] ?? ''));
      const isWelcome = session && !this.refusing;
      if (!isWelcome) this.refused++;
      next(isWelcome ? undefined : new Error('Unauthorized'));
    });
    io.on('connection', (socket) => this.welcome(socket));
    this.io = io;
  }

  /** The client may emit again, and is told of what happens, once it has joined. */
  join(client: SocketClient): void {
    this.joined.add(client);
    this.waiting.splice(0).forEach((resume) => resume());
  }

  /** Sends an event to every device on which the user has joined the app. */
  send(user: Person, event: string, ...args: unknown[]): void {
    for (const client of this.joined) {
      if (client.user === user) {
        client.socket.emit(event, ...args);
      }
    }
  }

  /** Resolves once the user has joined the app on some device. */
  async untilJoined(user: Person): Promise<void> {
    const deadline = Date.now() + patience;
    while (![...this.joined].some((client) => client.user === user)) {
      const left = deadline - Date.now();
      if (left <= 0) {
        throw new Error(`${user.username} did not join the app within ${patience} ms`);
      }
      await new Promise<void>((resolve) => {
        const timer = setTimeout(resolve, left);
        this.waiting.push(() => (clearTimeout(timer), resolve()));
      });
    }
  }

  /** Breaks the connections as a lost network does; clients come back by themselves. */
  drop(): void {
    this.clients.forEach(({ socket }) => socket.conn.close());
  }

  /** The server says good-bye: a client that wants to come back has to connect anew. */
  disconnect(which: (client: SocketClient) => boolean = () => true): void {
    [...this.clients].filter(which).forEach(({ socket }) => socket.disconnect(true));
  }

  refuse(refusing: boolean): void {
    this.refusing = refusing;
  }

  async close(): Promise<void> {
    await this.io?.close();
  }

  private welcome(socket: Socket): void {
    const session = this.platform.sessions.find(String(socket.handshake.auth['token']));
    if (!session) {
      socket.disconnect(true);
      return;
    }
    const client: SocketClient = { id: socket.id, session, user: session.user, socket };
    this.clients.add(client);
    socket.on('disconnect', () => {
      this.clients.delete(client);
      this.joined.delete(client);
    });
    socket.onAny((name: string, ...values: unknown[]) => this.handle(client, name, values));
  }

  private handle(client: SocketClient, name: string, values: unknown[]): void {
    const last = values.at(-1);
    const acknowledge =
      typeof last === 'function' ? (last as (...answer: unknown[]) => void) : null;
    const args = acknowledge ? values.slice(0, -1) : values;
    this.received.push({ name, args, userId: client.user.id });
    if (client.session.ended) {
      client.socket.disconnect(true);
      return;
    }
    const answer = this.answers[name]?.(client, args, this.platform);
    if (answer) {
      acknowledge?.(...answer);
    }
  }
}
