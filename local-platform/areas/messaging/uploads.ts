/*
 * Takes in the files of chat messages, hands them out again and draws icons for them.
 * `storeUpload` puts the bytes in `world.files` and answers with a text that joins a readable name
 * to the stored one by `callMark`. `serveUpload` cuts the stored name out of such a text, or takes
 * it bare, then finds the session and asks `maySee`, which searches the messages of the reader's
 * rooms. So others get a file only once its owner has sent its stored name in a message.
 */
import { extname } from 'node:path';

import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import type { ChatFileUploadResult } from '../../../src/app/message-center/attachments/upload.records';
import type { Platform } from '../../platform';
import { fileAnswer } from '../../server/file-answer';
import { fieldsOf, numbersOf, type UploadedFile } from '../../server/incoming';
import { Answer, Refusal, type Call, type Route } from '../../server/route';
import { requireAllowed } from '../../server/sessions';
import { tokenOf } from '../../server/violations';
import type { StoredFile } from '../../world/file-store';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';
import { memberOf } from './rooms';
import { asPdf } from './word-to-pdf';

const { allowedBulkMessageFileTypes, assetRelativePath, extToMimes, maxFileSize } = AppConstants;

const callMark = '@call--';

/** The name under which a confined session may read the files of messages. */
export const messageFile = 'message file';

/** The files that travel in messages. */
export const uploads: Route[] = [
  {
    method: 'POST',
    endpoint: ApiEndpoints.messageFileUpload,
    answer: ({ user, body, files }, { world }) => {
      const fields = fieldsOf(body);
      if (numbersOf(fields['user']).some((id) => id !== user.id)) {
        throw new Refusal(403, 'You can only upload your own files.');
      }
      // A wrong number of files fails the whole call, while a file that `storeUpload` turns down
      // only gets `success: false` at its own place in the list.
      if (!files.length || files.length > AppConstants.maxFileLength) {
        throw new Refusal(422, `A message takes 1 to ${AppConstants.maxFileLength} files.`);
      }
      return files.map((file) => storeUpload(world, file, user));
    },
  },
  ...['image/thumb_180x116', 'image', 'pdf', 'document', 'video', 'audio'].map((folder): Route => ({
    method: 'GET',
    prefix: '/{apiPath}/writable/filetransfer/uploads/',
    endpoint: `{ownerId}/${folder}/{name}`,
    // Pictures and players can't send a header, so the token may stand in the address.
    open: true,
    answer: serveUpload,
  })),
  iconRoute(assetRelativePath.doc, 'DOC', '#1c6272'),
  iconRoute(assetRelativePath.pdf, 'PDF', '#b3261e'),
];

function storeUpload(world: World, file: UploadedFile, owner: Person): ChatFileUploadResult {
  const extension = extname(file.name).slice(1).toLowerCase();
  const allowed = allowedBulkMessageFileTypes.find((one) => one === extension);
  if (!allowed) return { success: false, msg: 'Files of this type are not allowed.' };
  if (!file.bytes.length) return { success: false, msg: 'The file is empty.' };
  if (file.bytes.length > AppConstants.maxFileUploadSize) {
    return { success: false, msg: `The file is larger than ${maxFileSize} MB.` };
  }
  // Not the type that the client names: a page must not come back as a page.
  const contentType = extToMimes[allowed];
  const { name } = world.files.put({
    fileName: file.name,
    contentType,
    content: file.bytes,
    ownerId: owner.id,
  });
  // For example, image/png gives "image" and application/pdf gives "pdf"; a type that matches
  // neither part falls back to "document".
  const [kind] = /^(image|video|audio)|pdf$/.exec(contentType) ?? ['document'];
  // Clients show what stands before the mark as the file's name.
  const shown = file.name.slice(0, -extension.length - 1).replace(/[^\p{L}\p{N} _-]/gu, '_');
  // "Wound #2.PNG" becomes "Wound _2", then the mark, then the stored name. The replacement leaves
  // no @ in the shown part, so the mark can't occur there.
  return { success: true, id: name, msg: `${shown}${callMark}${name}`, view: kind };
}

function serveUpload(
  { params, query, server, headers }: Call,
  { world, sessions }: Platform,
): Answer {
  // No frame of the video is in it.
  if (query['type'] === 'thumbnail') return fileIcon('VIDEO', '#54666c');
  // The token that comes with the call itself goes first; the one in the address counts only if
  // that finds no session.
  const session = sessions.find(tokenOf(server, headers)) ?? sessions.find(query['auth']);
  const file = world.files.get(params['name'].split(callMark).at(-1));
  if (!session) throw new Refusal(403, 'Sign in to see this file.');
  requireAllowed(session, messageFile, { name: file?.name });
  // An unknown name leaves `file` undefined, which equals no number, so it ends in the same 404 as
  // a file the reader may not have, and `maySee` is reached only with a file.
  if (file?.ownerId !== Number(params['ownerId']) || !maySee(world, file, session.user.id)) {
    throw new Refusal(404, 'You have no such file.');
  }
  // A stored PDF goes out as it is even when a PDF view is asked for; only other types pass
  // through `asPdf`.
  const isConverted = query['viewType'] === 'pdf' && file.contentType !== extToMimes.pdf;
  return fileAnswer(isConverted ? asPdf(file) : file);
}

/** Only its owner's message gives a file away: anybody could write its name into one of theirs. */
function maySee(world: World, { name, ownerId }: StoredFile, userId: number): boolean {
  // The owner needs no message. For others, deleting the message closes the file again, unless
  // another undeleted one by the owner, in a room they are in, still holds the name.
  return (
    userId === ownerId ||
    world.rooms.some(
      (room) =>
        memberOf(world, room, userId) &&
        room.messages.some(
          (one) => one.fromId === ownerId && !one.deletedAt && one.text.includes(name),
        ),
    )
  );
}

function iconRoute(name: string, label: string, color: string): Route {
  return {
    method: 'GET',
    prefix: '/webapp/www/img/',
    endpoint: `${name}.png`,
    open: true,
    answer: () => fileIcon(label, color),
  };
}

/** Browsers go by the content type, whatever the address ends in. */
function fileIcon(label: string, color: string): Answer {
  const picture =
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 56 68" width="56" height="68">' +
    `<path d="M7 2h29l18 18v41a5 5 0 0 1-5 5H7a5 5 0 0 1-5-5V7a5 5 0 0 1 5-5z" fill="${color}"/>` +
    '<path d="M36 2v13a5 5 0 0 0 5 5h13z" fill="#fff" opacity=".45"/>' +
    '<text x="28" y="50" fill="#fff" font-family="sans-serif" font-size="13" font-weight="700" ' +
    `text-anchor="middle">${label}</text></svg>`;
  return new Answer(200, picture, { 'Content-Type': 'image/svg+xml' });
}
