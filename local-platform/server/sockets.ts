import type { Server as HttpServer } from 'node:http';

import { Server, type Socket } from 'socket.io';

import type {
  AckOf,
  ArgsOf,
  ClientEvent,
  ServerEvent,
  ServerEvents,
} from '../../src/app/core/socket/socket-protocol';
import type { Platform } from '../platform';
import type { Person } from '../world/people';
import { assertDistinct } from './distinct';
import { fieldsOf } from './incoming';
import { openWay } from './late-network';
import { Refusal } from './route';
import { serverOfHost } from './servers';
import { requireAllowed, type Session } from './sessions';
import { SocketRooms } from './socket-rooms';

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
  /** The way of all that the server sends. */
  deliver(packet: () => void): void;
  send<Name extends ServerEvent>(event: Name, ...args: ServerEvents[Name]): void;
}

/**
 * What the server does with an event. Returned values go back to the client when it asked for an
 * acknowledgement; so does a `Refusal`, as one `SocketRefusal`.
 */
export type SocketAnswer<Name extends ClientEvent> = (
  client: SocketClient,
  args: ArgsOf<Name>,
  platform: Platform,
) => AckOf<Name> | void | Promise<AckOf<Name> | void>;
export type SocketAnswers = { [Name in ClientEvent]?: SocketAnswer<Name> };

type AnyAnswer = (
  client: SocketClient,
  args: unknown[],
  platform: Platform,
) => Promise<unknown[] | void>;

export interface SocketRefusal {
  success: false;
  status: number;
  message: string;
}

/** As long as browser tests wait for anything. */
const timeoutMs = 30_000;

export class Sockets {
  readonly received: SocketEvent[] = [];
  /** Events that nothing here handles: misspelt, or their area is missing. */
  readonly unknown: string[] = [];
  readonly rooms = new SocketRooms<SocketClient>();
  /** How many connections were turned away: a client that comes back too early is seen here. */
  refused = 0;
  private readonly clients = new Set<SocketClient>();
  private readonly joined = new Set<SocketClient>();
  private waiting: (() => void)[] = [];
  private refusing = false;
  private io?: Server;
  private readonly answers: Map<string, unknown>;

  constructor(
    private readonly platform: Platform,
    answersOfAreas: SocketAnswers[],
  ) {
    const answers = answersOfAreas.flatMap((ofArea) => Object.entries(ofArea));
    assertDistinct(
      'socket event',
      answers.map(([name]) => name),
    );
    this.answers = new Map(answers);
  }

  /** What clients may emit. */
  get events(): string[] {
    return [...this.answers.keys()];
  }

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
    // Over a slow network it may have left before its announcement is here.
    if (!client.socket.connected) return;
    this.joined.add(client);
    this.waiting.splice(0).forEach((resume) => resume());
  }

  /** Sends an event to every device on which the user has joined the app. */
  send<Name extends ServerEvent>(user: Person, event: Name, ...args: ServerEvents[Name]): void {
    this.devicesOf(user).forEach((client) => client.send(event, ...args));
  }

  clientsOf(session: Session): SocketClient[] {
    return [...this.clients].filter((client) => client.session === session);
  }

  devicesOf(user: Person): SocketClient[] {
    return [...this.joined].filter((client) => client.user === user && !client.session.allows);
  }

  /** Resolves once the user has joined the app on some device. */
  async untilJoined(user: Person): Promise<void> {
    const deadline = Date.now() + timeoutMs;
    while (![...this.joined].some((client) => client.user === user)) {
      const left = deadline - Date.now();
      if (left <= 0) {
        throw new Error(`${user.username} did not join the app within ${timeoutMs} ms`);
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
    const [deliver, receive] = [openWay(), openWay()];
    const client: SocketClient = {
      id: socket.id,
      session,
      user: session.user,
      socket,
      deliver,
      send: (event, ...args) => {
        if (this.platform.faults.swallows('event', event, args[0])) return;
        deliver(() => socket.emit(event, ...args));
      },
    };
    this.clients.add(client);
    socket.on('disconnect', () => this.forget(client));
    socket.onAny((name: string, ...values: unknown[]) =>
      receive(() => void this.handle(client, name, values)),
    );
  }

  private forget(client: SocketClient): void {
    this.clients.delete(client);
    this.joined.delete(client);
    this.rooms.leaveAll(client);
  }

  private async handle(client: SocketClient, name: string, values: unknown[]): Promise<void> {
    if (this.platform.faults.swallows('event', name, values[0])) return;
    const last = values.at(-1);
    const acknowledge =
      typeof last === 'function' ? (last as (...answer: unknown[]) => void) : null;
    const args = acknowledge ? values.slice(0, -1) : values;
    this.received.push({ name, args, userId: client.user.id });
    if (client.session.ended) {
      client.socket.disconnect(true);
      return;
    }
    const answer = await this.answer(client, name, args);
    // What it sent last may have come after its good-bye, and joined a room for it.
    if (!client.socket.connected) this.forget(client);
    if (answer && !this.platform.faults.swallows('acknowledgement', name)) {
      client.deliver(() => acknowledge?.(...answer));
    }
  }

  private async answer(
    client: SocketClient,
    name: string,
    args: unknown[],
  ): Promise<unknown[] | void> {
    const handler = this.answers.get(name) as AnyAnswer | undefined;
    if (!handler) {
      this.unknown.push(name);
      return;
    }
    try {
      requireAllowed(client.session, name, fieldsOf(args[0]));
      return await handler(client, args, this.platform);
    } catch (error) {
      const refusal = Refusal.of(error, `the socket event ${name}`);
      return [
        {
          success: false,
          status: refusal.status,
          message: refusal.message,
        } satisfies SocketRefusal,
      ];
    }
  }
}
