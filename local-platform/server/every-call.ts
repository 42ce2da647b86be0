// For tests of what a session may do: tries every route, GraphQL field and event that there is.
import { globSync, readFileSync } from 'node:fs';

import {
  getNamedType,
  isEnumType,
  isInputObjectType,
  isListType,
  isNonNullType,
  isObjectType,
  type GraphQLField,
  type GraphQLInputType,
  type GraphQLOutputType,
} from 'graphql';
import type { Socket } from 'socket.io-client';

import { SocketEvents } from '../../src/app/core/constants/socket-events';
import type { RunningPlatform } from '../start';
import { graphqlEndpoints, type GraphqlEndpoint } from './graphql';
import { pathOf, serverOfRoute, type Route } from './route';
import { tokenHeaders, type ServerName } from './servers';
import type { Session } from './sessions';
import { callServer, connectSocket } from './testing';

export interface Attempt {
  /** The endpoint, field or event. */
  name: string;
  /**
   * The response text of a call or, for an event, a JSON list of everything the socket heard.
   */
  reply: string;
}

/** Two sets of records: within a set, a room, a form, a patient and so on have the same id. */
export interface Ids {
  /** Goes wherever the session's own check looks. */
  own: number;
  /** Goes into every other field, in case the server looks there. */
  other: number;
}

type Values = Record<string, unknown>;

/** Whatever the servers' code calls an id, a key or a room, so that a new name is tried too. */
const idNames = new Set(
  globSync('local-platform/**/*.ts', { exclude: ['**/*.spec.ts'] })
    .flatMap((file) => readFileSync(file, 'utf8').match(/\b\w*(?:ids?|Ids?|ID|[kK]ey|[rR]oom)\b/g))
    .filter((name) => name !== null),
);
// With it, a notice to a chat becomes somebody's message. Both are tried.
idNames.delete('uniqueId');
const notice = { data: 'Written by a stranger', insert: true };

const graphqlAddresses: Record<GraphqlEndpoint, [ServerName, string]> = {
  default: ['api', '/graphql'],
  multisite: ['api', '/multisite/graphql'],
  middleware: ['middleware', '/graphql'],
  middlewareSync: ['middleware', '/sync/graphql'],
};

/** @param openSession is asked again whenever a call has ended the session */
export async function* everyCall(
  platform: RunningPlatform,
  openSession: () => Promise<Session>,
  ids: Ids,
): AsyncGenerator<Attempt> {
  let current = await openSession();
  // Asked before each try: once a try has ended the session, the later ones would only hear that
  // it is gone.
  const session = async () => (current.ended ? (current = await openSession()) : current);

  // Open routes are left out, since they are answered without a session.
  for (const route of platform.routes.filter(({ open }) => !open)) {
    yield { name: route.endpoint, reply: await callRoute(platform, await session(), route, ids) };
  }
  for (const endpoint of graphqlEndpoints) {
    for (const name of platform.graphql.fieldsOf(endpoint)) {
      const call = graphqlCall(platform, endpoint, name, await session(), ids);
      const [server, path] = graphqlAddresses[endpoint];
      const headers = { authorizationtoken: (await session()).token };
      const init = { method: 'POST', headers, body: JSON.stringify(call) };
      yield { name, reply: await (await callServer(platform, server, path, init)).text() };
    }
  }
  for (const name of platform.sockets.events) {
    for (const sent of [notice, { ...notice, uniqueId: 'a' }]) {
      yield { name, reply: await emit(platform, await session(), name, ids, sent) };
    }
  }
}

/** The fields that the session's check of a call reads, such as "id" or "params.documentId". */
function checkedFields(session: Session, name: string, { own }: Ids, sent: Values = {}): string[] {
  const read = new Set<string>();
  // Stands in for the values that a check reads. Each property read gives another spy with a
  // longer path, and turning a spy into text or a number notes its path and yields `own`. Only
  // reads are trapped, so `in` still sees the real keys of `sent`.
  const spy = (path: string[]): Values =>
    new Proxy(sent, {
      get: (_sent, field) => {
        if (field === Symbol.toPrimitive) return () => (read.add(path.join('.')), own);
        return typeof field === 'string' ? spy([...path, field]) : undefined;
      },
    });
  // The verdict is ignored; only the reads matter. A session without `allows` leaves the set
  // empty, and no field gets `own` on account of a check.
  session.allows?.(name, spy([]));
  return [...read];
}

function valuesFor(session: Session, name: string, ids: Ids, sent: Values = {}): Values {
  const others = Object.fromEntries([...idNames].map((one) => [one, ids.other]));
  const { id } = session.user;
  // Later entries win: first the other set, then the user's id under three names, then what the
  // caller sends. The loop below finally puts `own` wherever the check looks.
  const values: Values = { ...others, user: id, userId: id, user_id: id, ...sent };
  for (const path of checkedFields(session, name, ids, sent)) {
    const [field, inner] = path.split('.');
    // With `own` 1 and `other` 2, the path "params.documentId" gives a `params` object in which
    // `documentId` is 1 and every other id name is 2. The plain path "id" simply sets `id` to 1.
    values[field] = inner ? { ...others, [inner]: ids.own } : ids.own;
  }
  return values;
}

async function callRoute(
  platform: RunningPlatform,
  session: Session,
  route: Route,
  ids: Ids,
): Promise<string> {
  const values = valuesFor(session, route.endpoint, ids);
  const server = serverOfRoute(route);
  // Placeholders in single or double braces are filled by name; a name without a value gets
  // `other`.
  const path = pathOf(route).replace(/\{+(\w+)\}+/g, (_all, name: string) =>
    String(values[name] ?? ids.other),
  );
  // Takes the first header listed for the server, with the word that precedes the token in it.
  const [[header, word]] = Object.entries(tokenHeaders[server] ?? { 'authentication-token': '' });
  const { method } = route;
  const isGet = method === 'GET';
  const query = new URLSearchParams(
    Object.entries(values).map(([name, value]) => [name, String(value)]),
  );
  // Routes of `hooks` are called at the `api` server. A GET carries the values in its query, the
  // other methods carry them as a JSON body.
  const answer = await callServer(
    platform,
    server === 'hooks' ? 'api' : server,
    isGet ? `${path}?${query}` : path,
    {
      method,
      headers: { [header]: word + session.token },
      ...(!isGet && { body: JSON.stringify(values) }),
    },
  );
  return answer.text();
}

function graphqlCall(
  platform: RunningPlatform,
  endpoint: GraphqlEndpoint,
  name: string,
  session: Session,
  ids: Ids,
) {
  const schema = platform.graphql.schemaOf(endpoint);
  const queries = schema.getQueryType()!.getFields();
  const tenant = getNamedType(queries['getSessionTenant'].type);
  // A dot marks a field of the tenant: "a.rooms" gives the field `rooms` with `ofTenant` set,
  // while a bare "rooms" leaves `ofTenant` undefined and is looked up among the queries.
  const [field, ofTenant] = name.split('.').reverse();
  const owner = ofTenant && isObjectType(tenant) ? tenant.getFields() : queries;
  // Whatever the owner does not have is looked up among the mutations.
  const isMutation = !owner[field];
  const { args, type } = (owner[field] ?? schema.getMutationType()!.getFields()[field]) as Field;

  const checked = checkedFields(session, name, ids);
  // Builds a value that the schema accepts: one element per list, the first value of an enum,
  // every field of an input object. Paths grow with dots as in `checkedFields`, so the two can be
  // compared; a list adds nothing to the path. Nothing limits the depth, so an input type must not
  // contain itself.
  const valueOf = (input: GraphQLInputType, path: string): unknown => {
    if (isNonNullType(input)) return valueOf(input.ofType, path);
    if (isListType(input)) return [valueOf(input.ofType, path)];
    if (isEnumType(input)) return input.getValues()[0].name;
    if (isInputObjectType(input)) {
      const fields = Object.values(input.getFields());
      return Object.fromEntries(
        fields.map((one) => [one.name, valueOf(one.type, `${path}.${one.name}`)]),
      );
    }
    // Compares the whole path, so only top-level arguments of these names get the token.
    if (['sessionId', 'sessionToken', 'token'].includes(path)) return session.token;
    if (input.name === 'Boolean') return true;
    const id = checked.includes(path) ? ids.own : ids.other;
    return ['Int', 'Float'].includes(input.name) ? id : String(id);
  };

  // GraphQL does not allow empty parentheses, so a field without arguments gets none.
  const list = (texts: string[]) => (texts.length ? `(${texts.join()})` : '');
  const passed = list(args.map((one) => `${one.name}: $${one.name}`));
  const call = `${field}${passed}${selection(type)}`;
  const declared = list(args.map((one) => `$${one.name}: ${String(one.type)}`));
  const inTenant = `getSessionTenant(sessionToken: "${session.token}") { ${call} }`;
  // For a query `room(id: ID!)` that returns an object, the text reads `query Try($id: ID!) {
  // room(id: $id) { ... } }`, and the variables hold the id as text.
  return {
    query: `${isMutation ? 'mutation' : 'query'} Try${declared} { ${ofTenant ? inTenant : call} }`,
    variables: Object.fromEntries(args.map((one) => [one.name, valueOf(one.type, one.name)])),
  };
}

type Field = GraphQLField<unknown, unknown>;

function selection(type: GraphQLOutputType, depth = 0): string {
  const named = getNamedType(type);
  if (!isObjectType(named)) return '';
  // GraphQL wants subfields for every object, and types may refer to each other in a circle.
  // Objects are therefore followed from depths 0 to 2, and at depth 3 only the other fields are
  // kept.
  const fields = Object.values(named.getFields()).filter(
    (field) => depth < 3 || !isObjectType(getNamedType(field.type)),
  );
  return ` { ${fields.map((field) => field.name + selection(field.type, depth + 1)).join(' ')} }`;
}

async function emit(
  platform: RunningPlatform,
  session: Session,
  name: string,
  ids: Ids,
  sent: Values,
): Promise<string> {
  // Each try has its own connection, so an event that ends it cannot spoil the next try.
  const socket = connectSocket(platform, session.token);
  const heard: unknown[] = [];
  socket.onAny((...event) => heard.push(event));
  await ask(socket, SocketEvents.joinToChatroom, { user: session.user.id, room: ids.own });
  // `onAny` does not hear acknowledgements, so this callback adds them to the same list.
  socket.emit(name, valuesFor(session, name, ids, sent), (...answer: unknown[]) =>
    heard.push(answer),
  );
  // Answered after it.
  await ask(socket, SocketEvents.isConnected);
  socket.disconnect();
  return JSON.stringify(heard);
}

/** Some events end the connection. */
function ask(socket: Socket, event: string, ...args: unknown[]): Promise<unknown> {
  // A rejection only ends the waiting, so `emit` still returns what was heard until then.
  return socket.emitWithAck(event, ...args).catch(() => undefined);
}
