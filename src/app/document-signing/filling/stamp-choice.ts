/*
 * Chooses whether a date, a name or both go with a signature, from the type's dateWithSign rules,
 * the person holding the pen and the field's own signer. The recipient's rule is tried first, then
 * the one for owner and staff, then the patient's; the first that applies wins.
 */
import { signatureStatus } from '../../core/constants/signature-status';
import type { SignatureRequest } from '../../document-center';
import type { SignaturePaletteField } from '../fields/palette-field';

/** What is written under a signature. */
export interface Stamp {
  date?: boolean;
  name?: string;
}

type Signed = Pick<SignaturePaletteField, 'userId' | 'associate'>;

/** On the sender's device the delegated staff and the patient sign too. */
function signerName(request: SignatureRequest, { userId, associate }: Signed): string | undefined {
  const { ownerId, owner, associateSignatureByUsers: staff } = request;
  // Without staff the id becomes NaN, which equals nothing, so the owner is tried next.
  if (associate || userId === Number(staff?.userId)) return staff?.displayName;
  return userId === Number(ownerId) ? owner : undefined;
}

/** @param userId who holds the pen */
export function signerStamp(request: SignatureRequest, userId: number, field: Signed): Stamp {
  const { ownerId, signatureByUsers, associateSignatureByUsers: staff } = request;
  const rule = request.type?.dateWithSign;
  if (!rule) return {};
  if (rule.recipient && Number(signatureByUsers?.userId) === userId) return { date: true };

  const isOwner = Number(ownerId) === userId;
  // Other values find no entry and fall through to the patient's rule. The name belongs to the
  // field's signer: when the owner holds the pen for a staff field, the staff member is named.
  const ofStaff: Record<number, Stamp | undefined> = {
    2: { date: true },
    3: { name: signerName(request, field) },
    4: { date: true, name: signerName(request, field) },
  };
  const stamp = (isOwner || Number(staff?.userId) === userId) && ofStaff[rule.associate];
  if (stamp) return stamp;
  const isPending = request.signatureStatus === signatureStatus.signaturePendingStatus;
  return rule.patient && isOwner && isPending ? { date: true } : {};
}
