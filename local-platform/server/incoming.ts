import type { IncomingHttpHeaders, IncomingMessage } from 'node:http';

import { serverOfCall, type ServerKind } from './servers';

/** One call as a server received it; tests read these. */
export interface Incoming {
  server: ServerKind;
  method: string;
  /** Path as it was sent, without the query. */
  path: string;
  query: Record<string, string>;
  headers: IncomingHttpHeaders;
  /** JSON and form text as an object, an upload as its form, anything else as text. */
  body: unknown;
  /** The endpoint that the path belongs to, as the app's own table has it. */
  endpoint?: string;
  /** The named operation of a GraphQL call. */
  operation?: string;
  /** Whose session the call carried. */
  userId?: number;
  /** The status that the server answered with; 0 when it hung up. */
  status?: number;
}

/** Reads a call whole, before anything about it is decided. */
export async function readIncoming(message: IncomingMessage): Promise<Incoming> {
  const url = new URL(message.url ?? '/', `http://${message.headers.host ?? 'localhost'}`);
  const body = await readBody(message);
  const incoming: Incoming = {
    server: serverOfCall(message.headers.host, url.pathname),
    method: message.method ?? 'GET',
    path: url.pathname,
    query: Object.fromEntries(url.searchParams),
    headers: message.headers,
    body,
  };
  if (incoming.server === 'graphql' && isRecord(body)) {
    incoming.operation = String(body['operationName'] ?? '');
  }
  return incoming;
}

export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** The body's fields; a body without any counts as empty. */
export function fieldsOf(body: unknown): Record<string, unknown> {
  return isRecord(body) ? body : {};
}

async function readBody(message: IncomingMessage): Promise<unknown> {
  const chunks: Buffer[] = [];
  for await (const chunk of message) {
    chunks.push(chunk as Buffer);
  }
  const bytes = Buffer.concat(chunks);
  const contentType = message.headers['content-type'] ?? '';
  if (contentType.startsWith('multipart/form-data')) {
    return new Response(bytes, { headers: { 'Content-Type': contentType } }).formData();
  }
  return parseText(bytes.toString('utf8'));
}

/** Goes by the text, not by its declared type: clients send JSON as a form and forms as JSON. */
function parseText(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return /^[^=&\s]+=/.test(text) ? Object.fromEntries(new URLSearchParams(text)) : text;
  }
}
