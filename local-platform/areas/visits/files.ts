import { AppConstants } from '../../../src/app/core/constants/app-constants';
import type { VisitAttachment } from '../../../src/app/schedule-center/visit.records';
import { fileAnswer } from '../../server/file-answer';
import { Refusal, type Route } from '../../server/route';
import type { World } from '../../world/world';
import type { Visit } from './visits';

const prefixLength = AppConstants.uploadedVisitFileNameDefaultSubstringLength;
const folder = 'attachments/';

/** Clients cut a prefix of fixed length off the name; ours is the file's name in the store. */
export function attachmentsOf(world: World, visit: Visit): VisitAttachment[] {
  return visit.files
    .flatMap((name) => world.files.get(name) ?? [])
    .map(({ name, fileName, content }) => ({
      name: name.padEnd(prefixLength, '_') + fileName.replace(/[/\\%]/g, '_'),
      size: content.length,
      file_path: folder,
    }));
}

/** The store's name for an attachment. */
export function storedName(attachmentName: string): string {
  return attachmentName.slice(0, prefixLength).replace(/_+$/, '');
}

/** Open, because pictures and download links carry no token: the name is the secret. */
export const attachmentRoute: Route = {
  method: 'GET',
  server: 'visits',
  prefix: '/',
  endpoint: `${folder}{name}`,
  open: true,
  answer: ({ params }, { world }) => {
    const name = storedName(params['name']);
    const file = world.visits.some(({ files }) => files.includes(name)) && world.files.get(name);
    if (!file) throw new Refusal(404, 'This file was not found.');
    const isShown = /^(image\/(png|jpeg)|application\/pdf)$/.test(file.contentType);
    return fileAnswer(file, isShown ? 'inline' : 'attachment');
  },
};
