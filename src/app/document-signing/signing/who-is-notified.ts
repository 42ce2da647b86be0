import { signatureStatus } from '../../core/constants/signature-status';
import type { SignNews, SignatureRequest } from '../../document-center';
import type { Design } from '../design/signers';

const { signaturePendingStatus, signatureApprovalStatus, signatureSignedStatus } = signatureStatus;

/** Whom the sender's app names when a request goes out. */
export function notifiedOfSend({
  type,
  recipient,
  associate,
}: Design): Pick<SignNews, 'user' | 'signed'> {
  if (recipient) return { user: associate?.id ? [associate.id] : recipient.id };
  if (!associate) return {};
  return { user: associate.id, ...(type.sendDocumentWithoutSignature && { signed: true }) };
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
    return previous === signatureApprovalStatus && Number(signer) ? signer : reply.ownerId;
  }
  if (status !== signatureSignedStatus) return signer;
  if (!type.allowRecipientRoles) return undefined;
  return type.allowAssociateRoles ? [ownerId, associate] : reply.ownerId;
}
