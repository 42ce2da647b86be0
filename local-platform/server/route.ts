import type { Platform } from '../platform';
import type { Person } from '../world/people';
import type { Incoming } from './incoming';
import type { ServerName } from './servers';
import type { Session } from './sessions';

/** One call together with what the server knows about it. */
export interface Call extends Incoming {
  /** Values of the placeholders in the endpoint's path. */
  params: Record<string, string>;
}

/** A call whose token was checked. */
export interface SignedInCall extends Call {
  session: Session;
  user: Person;
}

interface RouteAddress {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE';
  /** The path as the app's own table has it, placeholders included. */
  endpoint: string;
  /** By default the core service for its own paths, the main API for all others. */
  server?: ServerName | 'hooks';
  /** Version of the main API; "v4" unless the endpoint moved on. */
  version?: 'v4' | 'v5';
  /** What stands before an endpoint outside its server's usual path: "/" or "/{clinic}/forms/". */
  prefix?: string;
}

/**
 * What a server does with one kind of call. It returns the answer's body (text goes out as text,
 * an async iterable chunk by chunk, anything else as JSON), an `Answer` to choose more than that, or throws a `Refusal`.
 */
export type Route = RouteAddress &
  (
    | { open: true; answer: (call: Call, platform: Platform) => unknown }
    | { open?: false; answer: (call: SignedInCall, platform: Platform) => unknown }
  );

export class Answer {
  constructor(
    readonly status: number,
    readonly body: unknown = '',
    readonly headers: Record<string, string> = {},
  ) {}
}

/** Goes to the client as an error in the form of the server that answers. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    message: string,
  ) {
    super(message);
  }

  /** Any other error is a fault of the platform itself: it is logged, and the client gets a 500. */
  static of(error: unknown, what: string): Refusal {
    if (error instanceof Refusal) return error;
    console.error(`The local platform failed to answer ${what}:`, error);
    return new Refusal(500, error instanceof Error ? error.message : String(error));
  }
}

const placeholder = /\{+(\w+)\}+/g;

export function serverOfRoute(route: RouteAddress): ServerName | 'hooks' {
  return route.server ?? (route.endpoint.startsWith('coreservice/') ? 'core' : 'api');
}

/** The values of the route's placeholders when the call is for this route, else nothing. */
export function matchRoute(route: RouteAddress, call: Incoming): Record<string, string> | null {
  if (route.method !== call.method || serverOfRoute(route) !== call.server) {
    return null;
  }
  const names: string[] = [];
  const pattern = pathOf(route)
    .replace(/\./g, '\\.')
    .replace(placeholder, (_placeholder, name: string) => {
      names.push(name);
      return '([^/]+)';
    });
  const match = new RegExp(`^${pattern}$`).exec(call.path);
  return (
    match &&
    Object.fromEntries(names.map((name, index) => [name, decodeURIComponent(match[index + 1])]))
  );
}

/** The same for two routes that would answer the same calls. */
export function routeKey(route: RouteAddress): string {
  return `${route.method} ${serverOfRoute(route)} ${pathOf(route).replace(placeholder, '*')}`;
}

export function pathOf(route: RouteAddress): string {
  return (route.prefix ?? pathBefore(route)) + route.endpoint.replace(/^\/|\?.*$/g, '');
}

function pathBefore(route: RouteAddress): string {
  switch (serverOfRoute(route)) {
    case 'api':
      return `/{apiPath}/vorabel/${route.version ?? 'v4'}/`;
    case 'visits':
      return '/api/v1/';
    default:
      return '/';
  }
}
