/*
 * Works out which user ids a notification about a signature request names, at sending and after a
 * submission. Both functions depend only on their arguments, and the first matching condition
 * decides, so the order of the checks matters.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { signatureStatus } from '../../core/constants/signature-status';
import type { SignNews, SignatureRequest } from '../../document-center';
import type { Design } from '../design/signers';

const { signaturePendingStatus, signatureApprovalStatus, signatureSignedStatus } = signatureStatus;

/** Whom the sender's app names when a request goes out. Whoever gets a link hears of it by that. */
export function notifiedOfSend(
  { type, recipient, associate }: Design,
  isLink: boolean,
): Pick<SignNews, 'user' | 'signed' | 'workflow'> {
  if (!recipient) {
    const signed = type.sendDocumentWithoutSignature && { signed: true };
    return associate ? { user: associate.id, ...signed } : {};
  }
  // An associate goes before the link check: with associate 7 and a link, `user` is `[7]`, and the
  // workflow is still added.
  const user = associate?.id ? [associate.id] : isLink ? undefined : recipient.id;
  return { user, ...(isLink && { workflow: AppConstants.appless }) };
}

/** Whom a signer's app names after a submission. */
export function notifiedOfSubmission(
  { type, ownerId, signatureStatus: previous }: SignatureRequest,
  reply: SignatureRequest,
): SignNews['user'] {
  const status = reply.signatureStatus;
  const signer = reply.signatureByUsers?.userId;
  const associate = reply.associateSignatureByUsers?.userId;
  if (type.allowAssociateRoles && status === signaturePendingStatus) return associate;
  if (!type.obtainSignature) {
    // `Number(signer)` rules out a missing or zero id, in which case the owner is named instead.
    return previous === signatureApprovalStatus && Number(signer) ? signer : reply.ownerId;
  }
  if (status !== signatureSignedStatus) return signer;
  if (!type.allowRecipientRoles) return undefined;
  return type.allowAssociateRoles ? [ownerId, associate] : reply.ownerId;
}
