/*
 * Takes one HTTP call to any of the servers from its arrival to its end. `answerCall` reads it,
 * checks its headers, notes it in `platform.requests`, lets a test's faults meet it, and then
 * writes an answer, breaks the connection or hands over to the file server. The work behind an
 * answer sits in the function that `findReply` returns, so a fault can delay it, run it and
 * discard the result, or leave it undone. What that work throws becomes an error body in the form
 * of the server concerned.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { pipeline } from 'node:stream';

import type { Platform } from '../platform';
import { cutOff, hangUp } from './faults';
import { fieldsOf, readIncoming, type Incoming } from './incoming';
import { passNetwork } from './late-network';
import { withoutPrivateFacts } from './private-facts';
import { Answer, matchRoute, Refusal, type Route, type SignedInCall } from './route';
import { errorBody, type ServerKind } from './servers';
import { requireAllowed, type Session } from './sessions';
import { tokenOf } from './violations';

export type FileServer = (request: IncomingMessage, response: ServerResponse) => unknown;

const crossOrigin = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Allow-Methods': 'GET, POST, PUT, DELETE, OPTIONS',
  'Access-Control-Allow-Headers':
    'Authentication-Token, Authorization, authorizationtoken, idmToken, token, notificationId, ID, Content-Type, Accept',
  'Access-Control-Expose-Headers': 'Content-Disposition',
};

/** The identity service keeps a session of its own in the browser, so it has to know the page. */
function crossOriginFor({ server, headers }: Incoming): Record<string, string> {
  if (server !== 'identity' || !headers.origin) return crossOrigin;
  // Browsers refuse credentials when the allowed origin is `*`, so the caller's own origin is sent
  // back.
  return {
    ...crossOrigin,
    'Access-Control-Allow-Origin': headers.origin,
    'Access-Control-Allow-Credentials': 'true',
    'Access-Control-Allow-Headers':
      'Authorization, Content-Type, Accept, X-Okta-User-Agent-Extended',
  };
}

/** The way of every call: looked at, written down, disturbed if a test says so, then answered. */
export async function answerCall(
  platform: Platform,
  request: IncomingMessage,
  response: ServerResponse,
  serveFile: FileServer,
): Promise<void> {
  const call = await readIncoming(request);
  await passNetwork();
  // Comes before both early exits, so forbidden headers are noted even on preflights and on calls
  // made while the platform is down.
  platform.checkHeaders(call.server, `${call.method} ${call.path}`, call.headers, call.path);
  if (platform.isDown && call.server !== 'app') {
    request.socket.destroy();
    return;
  }
  if (call.method === 'OPTIONS') {
    write(response, call, new Answer(204));
    return;
  }
  // The list holds the same object that is filled in below, so tests see `endpoint`, `userId` and
  // `status` appear on it. A held call has no status yet.
  platform.requests.push(call);
  // Has to come before the faults, which may recognise a call by the endpoint set in here.
  const reply = findReply(platform, call);
  const disturbance = await platform.faults.meet(call, reply);
  if (call.server === 'app' && !disturbance) {
    await serveFile(request, response);
    return;
  }
  // The work runs here only if no fault gave an answer. `loseReply` has already run it by then,
  // and it must not happen twice.
  const answer = disturbance ?? (await reply());
  await passNetwork();
  call.status = answer.status;
  if (answer.status === hangUp) {
    request.socket.destroy();
  } else if (answer.status === cutOff) {
    // Promises one byte and ends the connection without sending it, so the client sees a
    // successful status and then a broken body.
    response.writeHead(200, { ...crossOriginFor(call), 'Content-Length': 1 }).flushHeaders();
    request.socket.end();
  } else {
    write(response, call, answer);
  }
}

/** Names the endpoint of the call at once; the answer itself may have to wait. */
function findReply(platform: Platform, call: Incoming): () => Promise<Answer> {
  const session = platform.sessions.find(tokenOf(call.server, call.headers));
  call.userId = session?.user.id;
  const route = platform.routes.find((one) => matchRoute(one, call));
  call.endpoint = route?.endpoint;

  return async () => {
    try {
      const answer = toAnswer(await reply(platform, call, route, session));
      const { status, body, headers } = answer;
      const isJson = typeof body === 'object' && !Buffer.isBuffer(body) && !isStream(body);
      // Only JSON bodies are filtered, and only for sessions that carry an `allows` check; text,
      // buffers and streams pass unchanged.
      return session?.allows && isJson
        ? new Answer(status, withoutPrivateFacts(body), headers)
        : answer;
    } catch (error) {
      const { status, message } = Refusal.of(error, `${call.method} ${call.path}`);
      return new Answer(status, errorBody(call.server, status, message));
    }
  };
}

function reply(
  platform: Platform,
  call: Incoming,
  route: Route | undefined,
  session: Session | undefined,
): unknown {
  // GraphQL calls need no route: without one they get past this check and end at
  // `platform.graphql` below.
  if (!route && call.server !== 'graphql') {
    throw new Refusal(404, `Nothing here answers ${call.method} ${call.path}`);
  }
  const params = (route && matchRoute(route, call)) ?? {};
  // Open routes are answered before the session is looked at, so they work without one.
  if (route?.open) {
    return route.answer({ ...call, params }, platform);
  }
  // It may have ended while a test held the call.
  if (!session || session.ended) {
    return sessionGone(call.server);
  }
  if (route) requireAllowed(session, route.endpoint, namedValues(call, params));
  const signedIn: SignedInCall = { ...call, params, session, user: session.user };
  return route ? route.answer(signedIn, platform) : platform.graphql.answer(signedIn, platform);
}

/** Two values under one name count as none, so that no check reads the one and the answer the other. */
function namedValues({ queryLists, body }: Incoming, params: Record<string, string>) {
  const inQuery = Object.entries(queryLists).flatMap(([name, list = []]) =>
    list.map((value): [string, unknown] => [name, value]),
  );
  const pairs = [...Object.entries(params), ...inQuery, ...Object.entries(fieldsOf(body))];
  const values: Record<string, unknown> = {};
  for (const [name, value] of pairs) {
    // With `id` 5 in the path and 7 in the query, the value becomes undefined, and a third `id`
    // cannot bring it back. The number 5 and the text "5" agree, because both are compared as
    // text.
    values[name] = name in values && String(values[name]) !== String(value) ? undefined : value;
  }
  return values;
}

/** The main API reports an ended session inside a successful answer; the others by HTTP status. */
function sessionGone(server: ServerKind): Answer {
  const message = 'Your session has ended. Please sign in again.';
  return server === 'api'
    ? new Answer(200, { status: 401, message })
    : new Answer(401, errorBody(server, 401, message));
}

function toAnswer(result: unknown): Answer {
  // A handler may return plain data, which goes out with status 200, or an `Answer` when it needs
  // another status or headers.
  return result instanceof Answer ? result : new Answer(200, result);
}

function write(response: ServerResponse, call: Incoming, { status, body, headers }: Answer): void {
  const isText = typeof body === 'string';
  // The answer's own headers come last, so that a page given as text can replace `text/plain` with
  // `text/html`.
  response.writeHead(status, {
    ...crossOriginFor(call),
    'Content-Type': isText ? 'text/plain; charset=utf-8' : 'application/json',
    'Cache-Control': 'no-store',
    ...headers,
  });
  if (isStream(body)) {
    // Sends the status and headers at once; otherwise the client would hear nothing until the
    // stream gives its first piece.
    response.flushHeaders();
    // Either side may break it off, and the other then sees the connection end.
    pipeline(body, response, () => undefined);
    return;
  }
  response.end(isText || Buffer.isBuffer(body) ? body : JSON.stringify(body));
}

/**
 * Node's readable streams and async generators both pass; buffers and plain data do not.
 */
function isStream(body: unknown): body is AsyncIterable<string | Buffer> {
  return typeof body === 'object' && body !== null && Symbol.asyncIterator in body;
}
