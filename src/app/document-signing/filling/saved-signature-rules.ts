/*
 * Two rules read a type's flags and a status to tell whether the signed-in user is the one
 * signing, first for a design and then for a request.
 */
import { signatureStatus } from '../../core/constants/signature-status';
import type { SignatureRequestType, TypeOfRequest } from '../../document-center';

// The profile's signature is offered and saved only while the signed-in user holds the pen.

const { signatureDraftStatus, signaturePendingStatus, signatureApprovalStatus, snapSignApproval } =
  signatureStatus;

export function isUserSigningDesign(type: SignatureRequestType, status: string): boolean {
  if (!type.obtainSignature || !type.allowAssociatePatient) return true;
  return (
    (type.allowPersonalSignature && status === signatureDraftStatus) || type.allowAssociateRoles
  );
}

export function isUserSigningRequest(type: TypeOfRequest, status: string): boolean {
  // Where no signature is to be obtained, the answer is no only for a type with associate roles
  // whose request is pending.
  if (!type.obtainSignature) return !type.allowAssociateRoles || status !== signaturePendingStatus;
  return (
    type.allowAssociateRoles ||
    (type.allowPendingApproveSignature && status === snapSignApproval) ||
    (type.allowPersonalSignature && status === signatureApprovalStatus)
  );
}
