/*
 * Keeps a PNG signature on a user's own message, serves the picture, and tells the others in the
 * room when it changes. An upload puts the picture into `world.files` and leaves just the file's
 * name on the message, which the picture route and both socket handlers then read. The handlers
 * store nothing, so the upload or removal must be done before its event arrives; otherwise the
 * event is dropped without an answer.
 */
import { Privileges } from '../../../src/app/core/constants/privileges';
import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import type { Platform } from '../../platform';
import { fileAnswer } from '../../server/file-answer';
import { fieldsOf } from '../../server/incoming';
import { Refusal, type Route, type SignedInCall } from '../../server/route';
import type { SocketAnswers } from '../../server/sockets';
import { witnessesOf } from '../messaging/announcements';
import { requirePrivilege } from '../rights';
import { requireOwnMessage } from './find-message';

/**
 * Used for the check and for the cut: what follows these characters is decoded as base64.
 */
const pngPrefix = 'data:image/png;base64,';

export function uploadSignature({ user, body }: SignedInCall, { world }: Platform) {
  const { id, sign } = fieldsOf(body);
  const [, message] = requireOwnMessage(world, id, user);
  requirePrivilege(user, Privileges.signMessage, 'You may not sign messages.');
  if (typeof sign !== 'string' || !sign.startsWith(pngPrefix)) {
    throw new Refusal(422, 'A signature must be a PNG picture.');
  }
  if (message.deletedAt) return { success: false, message: 'This message was deleted.' };
  // The message holds one name, so the old file must go before that name is overwritten, or
  // nothing would point to it any more.
  if (message.signature) world.files.delete(message.signature);
  message.signature = world.files.put({
    fileName: 'signature.png',
    contentType: 'image/png',
    content: Buffer.from(sign.slice(pngPrefix.length), 'base64'),
    ownerId: user.id,
  }).name;
  return { success: true, content: message.signature };
}

export function removeSignature({ user, body }: SignedInCall, { world }: Platform) {
  const [, message] = requireOwnMessage(world, fieldsOf(body)['id'], user);
  if (message.signature) world.files.delete(message.signature);
  // Without a signature nothing changes and the answer is the same, so the call can be repeated.
  message.signature = undefined;
  return { success: true };
}

/** Pictures are fetched without a token; only members ever learn a signature's name. */
export const signaturePictureRoute: Route = {
  method: 'GET',
  prefix: '/{apiPath}/writable/filetransfer/uploads/',
  endpoint: '{name}',
  open: true,
  answer: ({ params: { name } }, { world }) => {
    // The name has to be the signature of a message that is not deleted; any other name gets the
    // 404, even if `world.files` has it.
    const isShown = world.rooms.some(({ messages }) =>
      messages.some(({ signature, deletedAt }) => signature === name && !deletedAt),
    );
    const file = isShown && world.files.get(name);
    if (!file) throw new Refusal(404, 'There is no such signature.');
    return fileAnswer(file);
  },
};

/** The others are told what the server holds, whatever the sender's app claims. */
export const signatureEvents: SocketAnswers = {
  [SocketEvents.signatureToUser]: ({ user }, [change], platform) => {
    const [room, { id, signature: sign }] = requireOwnMessage(platform.world, change?.id, user);
    if (!sign) return;
    for (const other of witnessesOf(platform, room, user.id)) {
      other.send(SocketEvents.signatureFromUser, { id, sign });
    }
  },
  [SocketEvents.removeSignature]: ({ user }, [change], platform) => {
    const [room, { id, signature }] = requireOwnMessage(platform.world, change?.id, user);
    // A signature that is still stored means that nothing was removed, so nobody is told.
    if (signature) return;
    for (const other of witnessesOf(platform, room, user.id)) {
      other.send(SocketEvents.removesignatureFromUser, { id });
    }
  },
};
