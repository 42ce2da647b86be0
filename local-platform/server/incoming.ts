import type { IncomingHttpHeaders, IncomingMessage } from 'node:http';

import { serverOfCall, type ServerKind } from './servers';

export interface UploadedFile {
  /** The form's field that carried it. */
  field: string;
  name: string;
  type: string;
  bytes: Buffer;
}

/** One call as a server received it; tests read these. */
export interface Incoming {
  server: ServerKind;
  method: string;
  /** Path as it was sent, without the query. */
  path: string;
  /** The last value of each name. */
  query: Record<string, string>;
  /** All values of each name: "id=1&id=2" and "id[]=1&id[]=2" alike are under "id". */
  queryLists: Record<string, string[] | undefined>;
  headers: IncomingHttpHeaders;
  /** JSON and forms as an object (a repeated field as a list), anything else as text. */
  body: unknown;
  /** The files of a multipart form, in their order. */
  files: UploadedFile[];
  /** The endpoint that the path belongs to, as the app's own table has it. */
  endpoint?: string;
  /** The named operation of a GraphQL call. */
  operation?: string;
  /** Whose session the call carried. */
  userId?: number;
  /** Nobody waits for the answer any more. */
  hasHungUp: () => boolean;
  /** The status that the server answered with; 0 when it hung up. */
  status?: number;
}

/** Reads a call whole, before anything about it is decided. */
export async function readIncoming(message: IncomingMessage): Promise<Incoming> {
  const url = new URL(message.url ?? '/', `http://${message.headers.host ?? 'localhost'}`);
  const { body, files } = await readBody(message);
  const incoming: Incoming = {
    server: serverOfCall(message.headers.host, url.pathname),
    method: message.method ?? 'GET',
    path: url.pathname,
    query: Object.fromEntries(url.searchParams),
    queryLists: listsOf(url.searchParams),
    headers: message.headers,
    body,
    files,
    hasHungUp: () => message.socket.destroyed,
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

/** A field that holds one id or a list of them, as numbers or as text. */
export function numbersOf(values: unknown): number[] {
  return [values ?? []].flat().map(Number).filter(Number.isFinite);
}

/** The ids in a text such as "7, 9", or in a list of such. "0" stands for all, and so names none. */
export function idsIn(value: unknown): number[] {
  return String(value ?? '')
    .split(',')
    .map(Number)
    .filter(Boolean);
}

/** A field as text without blanks around it; a missing one is empty. */
export function textOf(value: unknown): string {
  return String(value ?? '').trim();
}

async function readBody(message: IncomingMessage): Promise<Pick<Incoming, 'body' | 'files'>> {
  const chunks: Buffer[] = [];
  for await (const chunk of message) {
    chunks.push(chunk as Buffer);
  }
  const bytes = Buffer.concat(chunks);
  const contentType = message.headers['content-type'] ?? '';
  if (contentType.startsWith('multipart/form-data')) {
    return parseMultipart(
      await new Response(bytes, { headers: { 'Content-Type': contentType } }).formData(),
    );
  }
  return { body: parseText(bytes.toString('utf8')), files: [] };
}

async function parseMultipart(form: FormData): Promise<Pick<Incoming, 'body' | 'files'>> {
  const fields: [string, string][] = [];
  const files: UploadedFile[] = [];
  for (const [field, value] of form) {
    if (typeof value === 'string') {
      fields.push([field, value]);
    } else {
      const bytes = Buffer.from(await value.arrayBuffer());
      files.push({ field, name: value.name, type: value.type, bytes });
    }
  }
  return { body: formFields(fields), files };
}

/** Goes by the text, not by its declared type: clients send JSON as a form and forms as JSON. */
function parseText(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return /^[^=&\s]+=/.test(text) ? formFields([...new URLSearchParams(text)]) : text;
  }
}

/** A field that is repeated, or whose name ends in "[]", is a list. */
function formFields(pairs: [string, string][]): Record<string, string | string[]> {
  const isList = (name: string) => pairs.some(([sentAs]) => sentAs === `${name}[]`);
  return Object.fromEntries(
    Object.entries(listsOf(pairs)).map(([name, values]) => [
      name,
      values.length > 1 || isList(name) ? values : values[0],
    ]),
  );
}

function listsOf(pairs: Iterable<[string, string]>): Record<string, string[]> {
  const lists = new Map<string, string[]>();
  for (const [sentAs, value] of pairs) {
    const name = sentAs.replace(/\[\]$/, '');
    lists.set(name, [...(lists.get(name) ?? []), value]);
  }
  return Object.fromEntries(lists);
}
