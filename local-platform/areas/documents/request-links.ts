/*
 * Mails links to a request: one to the recipient who should open it, and one to each person named
 * for the completed copy. Both texts mention the patient that `patientOf` picks, worded for the
 * person who reads the mail.
 */
import { forWhom } from '../../world/names';
import { displayName } from '../../world/user-record';
import type { World } from '../../world/world';
import { mailLink } from '../links/mail-link';
import { patientOf, type SignatureRequest } from './requests';

export function mailRequestLink(world: World, request: SignatureRequest): void {
  // Callers need not check first: a request that stays in the app, or has recipient 0, mails
  // nothing.
  if (!request.isSentAsLink || !request.recipientId) return;
  const recipient = world.person(request.recipientId);
  const whom = forWhom(world, recipient, patientOf(request));
  mailLink(world, recipient, {
    flow: 'document',
    itemId: request.id,
    subject: request.name,
    text: `${displayName(world.person(request.ownerId))} has sent you a document${whom}`,
  });
}

export function mailCopies(world: World, request: SignatureRequest): void {
  // Without fields there was nothing to sign, so the copy isn't called signed.
  const isSigned = request.fields.length > 0;
  for (const id of request.completedDocumentRecipients) {
    const reader = world.person(id);
    mailLink(world, reader, {
      flow: 'download',
      source: 'document',
      itemId: request.id,
      subject: isSigned ? `Signed: ${request.name}` : request.name,
      text: `Your copy of the ${isSigned ? 'signed ' : ''}document${forWhom(world, reader, patientOf(request))} is ready`,
    });
  }
}
