import { signatureStatus } from '../../core/constants/signature-status';
import type { SignatureRequest } from '../../document-center';

/** What is written under a signature. */
export interface Stamp {
  date?: boolean;
  name?: string;
}

export function signerStamp(request: SignatureRequest, userId: number): Stamp {
  const { ownerId, signatureByUsers, associateSignatureByUsers: staff } = request;
  const rule = request.type?.dateWithSign;
  if (!rule) return {};
  if (rule.recipient && Number(signatureByUsers?.userId) === userId) return { date: true };

  const isOwner = Number(ownerId) === userId;
  const ofStaff: Record<number, Stamp | undefined> = {
    2: { date: true },
    3: { name: staff?.displayName },
    4: { date: true, name: staff?.displayName },
  };
  const stamp = (isOwner || Number(staff?.userId) === userId) && ofStaff[rule.associate];
  if (stamp) return stamp;
  const isPending = request.signatureStatus === signatureStatus.signaturePendingStatus;
  return rule.patient && isOwner && isPending ? { date: true } : {};
}
