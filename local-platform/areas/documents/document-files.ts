import { ServerPaths } from '../../../src/app/core/constants/server-paths';
import type { Platform } from '../../platform';
import { fileAnswer } from '../../server/file-answer';
import { Answer, Refusal, type Call, type Route } from '../../server/route';
import type { StoredFile } from '../../world/file-store';
import type { World } from '../../world/world';
import { drawPage } from './pdf-pages';
import { pdfOf, storedNameOf, type SignatureRequest } from './requests';

const { documentSignaturePath: imagesPath, documentSignedpdfPath: pdfPath } = ServerPaths;

/** A stamped document is another file, so its pages are drawn again. */
const drawnPages = new WeakMap<StoredFile, Map<number, Promise<Buffer>>>();

/**
 * Pictures and links carry no token: the stored name, which can't be guessed, is the secret. Apps
 * write one slash before the owner, or two.
 */
export const documentFiles: Route[] = ['', '/'].flatMap((slash): Route[] => {
  const prefix = `/{apiPath}/writable/filetransfer/uploads/${slash}`;
  const route = { method: 'GET', open: true, prefix } as const;
  return [
    {
      ...route,
      endpoint: `{ownerId}${imagesPath}{page}_{name}.png`,
      answer: (call: Call, { world }: Platform) => pageImage(world, call),
    },
    {
      ...route,
      endpoint: `{ownerId}${pdfPath}{name}.pdf`,
      answer: (call: Call, { world }: Platform) =>
        uncached(fileAnswer(pdfOf(world, requestAt(world, call)))),
    },
  ];
});

export function pdfUrlOf(world: World, request: SignatureRequest): string {
  const file = `${storedNameOf(request)}-${request.id}.pdf`;
  return world.links.to('api', ServerPaths.writableFilePath + request.ownerId + pdfPath + file);
}

/** The request whose PDF a URL leads to. */
export function requestOfUrl(world: World, url: string): SignatureRequest | undefined {
  const [, ownerId, name] = new RegExp(`/(\\d+)${pdfPath}([^/]+)\\.pdf$`).exec(url) ?? [];
  return findByName(world, ownerId, name);
}

/** The name of a signed PDF ends in the request's id; that of one sent without signature does not. */
function findByName(world: World, ownerId: string, name: string): SignatureRequest | undefined {
  return world.signatureRequests.find((request) => {
    const names = [storedNameOf(request), `${storedNameOf(request)}-${request.id}`];
    return request.ownerId === Number(ownerId) && names.includes(name);
  });
}

function requestAt(world: World, { params }: Call): SignatureRequest {
  const request = findByName(world, params['ownerId'], params['name']);
  if (!request) throw new Refusal(404, 'There is no such document.');
  return request;
}

async function pageImage(world: World, call: Call): Promise<Answer> {
  const request = requestAt(world, call);
  const page = Number(call.params['page']);
  if (!Number.isInteger(page) || page < 1 || page > request.pageCount) {
    throw new Refusal(404, 'The document has no such page.');
  }
  const file = pdfOf(world, request);
  const pages = drawnPages.get(file) ?? new Map<number, Promise<Buffer>>();
  const image = pages.get(page) ?? drawPage(file.content, page);
  drawnPages.set(file, pages.set(page, image));
  return uncached(new Answer(200, await image, { 'Content-Type': 'image/png' }));
}

function uncached({ status, body, headers }: Answer): Answer {
  return new Answer(status, body, { ...headers, 'Cache-Control': 'no-store' });
}
