import { request, type IncomingMessage } from 'node:http';
import { Readable } from 'node:stream';

import { io, type Socket } from 'socket.io-client';

import { ServerHosts, type ServerName } from './servers';

/**
 * `fetch` for unit tests of the platform. Node does not know the names below "localhost" and its
 * own `fetch` drops a "Host" header, so the call is sent by hand.
 */
export async function callServer(
  { port }: { port: number },
  server: ServerName,
  path: string,
  init: RequestInit = {},
): Promise<Response> {
  const call = new Request(`http://${ServerHosts[server]}:${port}${path}`, init);
  const body = Buffer.from(await call.arrayBuffer());
  const headers = {
    ...Object.fromEntries(call.headers),
    host: new URL(call.url).host,
    // Node leaves it out of a DELETE.
    'content-length': String(body.length),
  };
  const answer = await new Promise<IncomingMessage>((resolve, reject) => {
    request({ port, path, method: call.method, headers }, resolve).on('error', reject).end(body);
  });
  return new Response(Readable.toWeb(answer) as ReadableStream, {
    status: answer.statusCode,
    headers: answer.headers as Record<string, string>,
  });
}

/** A connection of the test's own, which it has to end. */
export function connectSocket({ port }: { port: number }, token: string): Socket {
  return io(`http://127.0.0.1:${port}`, {
    auth: { token },
    transports: ['websocket'],
    extraHeaders: { host: ServerHosts.socket },
    reconnection: false,
    forceNew: true,
  });
}
