import { displayName } from '../../world/user-record';
import type { World } from '../../world/world';
import { mailLink } from '../links/mail-link';
import type { SignatureRequest } from './requests';

export function mailRequestLink(world: World, request: SignatureRequest): void {
  if (!request.isSentAsLink || !request.recipientId) return;
  mailLink(world, world.person(request.recipientId), {
    flow: 'document',
    itemId: request.id,
    subject: request.name,
    text: `${displayName(world.person(request.ownerId))} has sent you a document`,
  });
}

export function mailSignedCopies(world: World, request: SignatureRequest): void {
  for (const id of request.completedDocumentRecipients) {
    mailLink(world, world.person(id), {
      flow: 'download',
      source: 'document',
      itemId: request.id,
      subject: `Signed: ${request.name}`,
      text: 'Your copy of the signed document is ready',
    });
  }
}
