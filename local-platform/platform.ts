import type { IncomingHttpHeaders } from 'node:http';

import type { ServerEvent, ServerEvents } from '../src/app/core/socket/socket-protocol';
import type { Area } from './area';
import * as allAreas from './areas';
import { assertDistinct } from './server/distinct';
import { Faults, isCall } from './server/faults';
import { GraphqlServer } from './server/graphql';
import type { Incoming } from './server/incoming';
import { routeKey, type Route } from './server/route';
import { takesBookingToken, type ServerKind } from './server/servers';
import { Sessions, type Session } from './server/sessions';
import { Sockets, type SocketEvent } from './server/sockets';
import { findViolations } from './server/violations';
import { demoAccounts, type Person } from './world/people';
import { World } from './world/world';

export type AccountName = keyof typeof demoAccounts;

/**
 * The servers that the app talks to, with one small clinic behind them. Tests hold this object:
 * they shape its `world`, put `faults` in the way of calls, break its `sockets` and read what
 * arrived.
 */
export class Platform {
  readonly world = new World();
  readonly sessions = new Sessions();
  readonly faults = new Faults();
  readonly routes: Route[];
  readonly graphql: GraphqlServer;
  readonly sockets: Sockets;

  /** Every call that arrived, the app's own files among them. */
  readonly requests: Incoming[] = [];
  /** What no client may ever do; a browser test fails when this list is not empty. */
  readonly violations: string[] = [];
  /** While true, every server but the one of the app's files hangs up on whoever calls. */
  isDown = false;

  constructor(areas: Area[] = Object.values(allAreas)) {
    areas.forEach((area) => area.seed?.(this.world));
    this.routes = areas.flatMap((area) => area.routes ?? []);
    assertDistinct('route', this.routes.map(routeKey));
    this.graphql = new GraphqlServer(areas.flatMap((area) => area.graphql ?? []));
    this.sockets = new Sockets(
      this,
      areas.map((area) => area.events ?? {}),
    );
  }

  /** The calls with this endpoint, GraphQL operation or path. */
  received(what: string): Incoming[] {
    return this.requests.filter((call) => isCall(what, call));
  }

  /** Calls and events that nothing here answers: the app is wrong about its servers, or an area is missing. */
  get unanswered(): string[] {
    const calls = this.requests
      .filter(
        ({ server, endpoint }) => endpoint === undefined && !['app', 'graphql'].includes(server),
      )
      .map(({ method, server, path }) => `${method} ${server} ${path}`);
    return [...calls, ...this.sockets.unknown.map((name) => `socket event ${name}`)];
  }

  /** The events of this name that clients emitted. */
  receivedEvents(name: string): SocketEvent[] {
    return this.sockets.received.filter((event) => event.name === name);
  }

  /** The entries of this name in the activity log. */
  reported(activityName: string): Record<string, string>[] {
    return this.world.activities.filter((activity) => activity['activityName'] === activityName);
  }

  account(name: AccountName): Person {
    return this.world.person(demoAccounts[name]);
  }

  /** Signs somebody in behind the app's back, for tests that are not about signing in. */
  openSession(name: AccountName): Session {
    return this.sessions.open(this.account(name));
  }

  /** Sends an event to a user's devices, once the user has joined the app on one. */
  async push<Name extends ServerEvent>(
    user: Person,
    event: Name,
    ...args: ServerEvents[Name]
  ): Promise<void> {
    await this.sockets.untilJoined(user);
    this.sockets.send(user, event, ...args);
  }

  /** All servers are lost at once, live connections included. */
  goDown(): void {
    this.isDown = true;
    this.sockets.drop();
  }

  comeBack(): void {
    this.isDown = false;
  }

  checkHeaders(server: ServerKind, what: string, headers: IncomingHttpHeaders, path = ''): void {
    const isBookingToken = (token: string) => this.world.booking.tokens.has(token);
    const found = takesBookingToken(server, path)
      ? findViolations(server, headers, isBookingToken, { authorization: '' })
      : findViolations(
          server,
          headers,
          (token) => !!this.sessions.issued(token) || !!this.world.identity.find('access', token),
        );
    this.violations.push(...found.map((violation) => `${what} ${violation}`));
  }
}
