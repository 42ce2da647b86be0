/*
 * Finds the file for a request in the release folders, compresses it where that pays and writes
 * the response. The decoded path is looked up folder by folder; if nothing is there and isPage
 * accepts the path, index.html answers in its place, otherwise a 404. Compressed contents are kept
 * in one map for the whole process, while HTML is also read afresh as text, because headersOf
 * derives the security policy from it.
 */
import { readFile, stat } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname, join, normalize, sep } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';

import { headersOf, isPage } from './web-server';

const types: Readonly<Record<string, string>> = {
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.map': 'application/json; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.mp3': 'audio/mpeg',
  '.pdf': 'application/pdf',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
  '.wav': 'audio/wav',
  '.webmanifest': 'application/manifest+json',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
};
/**
 * Images other than SVG, audio and fonts go out as they are; the octet-stream fallback for unknown
 * extensions does match and gets compressed.
 */
const packable = /^(text|application)\/|svg/;

type Encoding = 'br' | 'gzip' | 'identity';

const packers: Readonly<Record<Encoding, (content: Buffer) => Promise<Buffer>>> = {
  // Node's default quality for Brotli is its maximum, 11, which is far slower.
  br: (content) =>
    promisify(brotliCompress)(content, { params: { [constants.BROTLI_PARAM_QUALITY]: 6 } }),
  gzip: promisify(gzip),
  identity: (content) => Promise.resolve(content),
};

/** Packed once for every platform of this process: browser tests start many of them. */
const packed = new Map<string, Promise<Buffer>>();

/**
 * Serves the built app; an address that is no file is one of the app's pages.
 *
 * @param folders of the newest release, and of the one before it, which open tabs still use
 */
export async function serveFile(
  folders: readonly string[],
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  const path = pathOf(request);
  // Both lookups try the folders in order, so index.html comes from the newest release that has
  // one, while an older tab's own scripts are still found in the folder behind it.
  const found =
    (await fileAt(folders, path)) ?? (isPage(path) ? await fileAt(folders, '/index.html') : null);
  if (!found) {
    response.writeHead(404, { 'Content-Type': 'text/plain' }).end('Not found');
    return;
  }

  const type = types[extname(found.file)] ?? 'application/octet-stream';
  const encoding = packable.test(type) ? encodingFor(request) : 'identity';
  const content = await contentOf(found, encoding);
  const page = type.startsWith('text/html') ? await readFile(found.file, 'utf8') : undefined;
  // A page is judged as /index.html, whatever route was asked for, so its caching doesn't depend
  // on the route. The length is that of the packed bytes, and a HEAD request gets the same headers
  // without the body.
  response.writeHead(200, {
    'Content-Type': type,
    'Content-Length': content.length,
    ...headersOf(page ? '/index.html' : path, request.socket.localPort!, page),
    ...(encoding === 'identity' ? {} : { 'Content-Encoding': encoding }),
    Vary: 'Accept-Encoding',
  });
  response.end(request.method === 'HEAD' ? undefined : content);
}

function pathOf(request: IncomingMessage): string {
  const path = (request.url ?? '/').replace(/[?#].*$/, '');
  try {
    // Throws on a malformed escape such as "%E0%"; the raw path is then looked up instead of
    // failing the request.
    return decodeURIComponent(path);
  } catch {
    return path;
  }
}

async function fileAt(
  folders: readonly string[],
  path: string,
): Promise<{ file: string; changed: number } | null> {
  for (const folder of folders) {
    // The trailing separator matters for the prefix test below: without it, a path leading to a
    // sibling such as "browser-old" would pass as being inside "browser".
    const root = normalize(folder + sep);
    const file = join(root, path);
    if (!file.startsWith(root) || file.includes('\0')) continue;
    const entry = await stat(file).catch(() => null);
    // A directory doesn't count, so "/" finds nothing here and is left to the caller's fallback.
    if (entry?.isFile()) return { file, changed: entry.mtimeMs };
  }
  return null;
}

function encodingFor(request: IncomingMessage): Encoding {
  const accepted = String(request.headers['accept-encoding'] ?? '');
  // Our order decides, not the client's: "gzip, deflate, br" gives Brotli.
  return (['br', 'gzip'] as const).find((name) => accepted.includes(name)) ?? 'identity';
}

function contentOf(
  { file, changed }: { file: string; changed: number },
  encoding: Encoding,
): Promise<Buffer> {
  // The modification time is part of the key, so a rebuilt file is packed again under the same
  // name.
  const key = `${file} ${changed} ${encoding}`;
  let content = packed.get(key);
  if (!content) {
    content = readFile(file).then(packers[encoding]);
    // The promise is stored before it settles, so requests arriving meanwhile share one read and
    // one compression.
    packed.set(key, content);
  }
  return content;
}
