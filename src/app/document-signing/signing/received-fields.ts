import { SignatureConstants } from '../../core/constants/signature-constants';
import type { SavedField, SignatureRequest, StoredSignature } from '../../document-center';
import {
  fromSavedField,
  isGroupBox,
  type Fields,
  type SignaturePaletteField,
} from '../fields/palette-field';
import { exchangesGuid, getPrepopulatedValue, prefillDataOf } from '../fields/prefill';

const { signatureStatus, checkboxGroupValidationBehavior, paletteLock } = SignatureConstants;

export interface Viewer {
  userId: number;
  isPatient: boolean;
  /** A partner's launch has brought a document of its own. */
  hasPartnerDocument: boolean;
}

/** The fields to show to this viewer, in the order in which they are filled. */
export function receivedFields(
  request: SignatureRequest,
  viewer: Viewer,
  uploadsUrl: string,
): SignaturePaletteField[] {
  if (request.sendDocumentWithoutSignature) return [];
  const isOwnAndSigned = (saved: SavedField) =>
    Number(saved.fieldForUser) === viewer.userId && isSigned(saved.signature);
  return (request.document.signaturePalette ?? [])
    .filter((saved) => !isOwnAndSigned(saved))
    .map((saved) => receivedField(saved, request, viewer, uploadsUrl))
    .sort((a, b) => a.page - b.page || a.fieldorder - b.fieldorder || a.box.top - b.box.top);
}

function isSigned(value: SavedField['signature']): boolean {
  return value && typeof value === 'object' ? Number(value.signatureId) !== 0 : Boolean(value);
}

function storedOf({ signature }: SavedField, uploadsUrl: string): StoredSignature | undefined {
  if (!signature || typeof signature !== 'object' || !signature.signatureImage) return undefined;
  return { ...signature, signatureImage: uploadsUrl + signature.signatureImage };
}

function receivedField(
  saved: SavedField,
  request: SignatureRequest,
  viewer: Viewer,
  uploadsUrl: string,
): SignaturePaletteField {
  const { type, signatureStatus: status } = request;
  const field = fromSavedField(saved);
  const userId = Number(saved.fieldForUser);
  const stored = storedOf(saved, uploadsUrl);
  const mandatory =
    field.mandatory ||
    (isGroupBox(field) &&
      Number(type.checkBoxGroupAreMandatory) !== checkboxGroupValidationBehavior.optional);

  const rules = { usesGuid: exchangesGuid(type) && viewer.hasPartnerDocument };
  const prefilled =
    field.paletteType === 'Text' && !stored
      ? getPrepopulatedValue(field.textFieldActAs, prefillDataOf(request), rules)
      : '';

  const isApprovalAhead =
    field.pendingApproveUser && status === signatureStatus.signaturePendingStatus;
  const isLocked =
    Number(saved.signaturePaletteLock) === paletteLock ||
    (isApprovalAhead && (userId !== viewer.userId || type.obtainSignature));
  // Nobody could visit a finished field, so it would keep the approver from ever finishing.
  const isFinished = isLocked && status !== signatureStatus.snapSignApproval;
  return {
    ...field,
    origin: 'received',
    userId,
    associate: Boolean(saved.associateUser),
    mandatory,
    frame: prefilled ? 'signed' : mandatory ? 'toBeSigned' : 'optional',
    textPlaceholder: field.textPlaceholder.includes('undefined') ? 'Text' : field.textPlaceholder,
    signature: stored ?? (prefilled || false),
    typed: prefilled,
    isDisableForPatient: prefilled !== '' && viewer.isPatient && !type.editablePrePopulatedFields,
    mySignNeed: !isApprovalAhead && !isFinished && isForViewer(saved, request, viewer.userId),
    signaturePaletteLock: isLocked ? paletteLock : SignatureConstants.paletteLockZero,
  };
}

function isForViewer(saved: SavedField, { type, ownerId }: SignatureRequest, userId: number) {
  const isUsers = Number(saved.fieldForUser) === userId;
  const isOnOwnersDevice = type.obtainSignature && Number(ownerId) === userId;
  if (type.allowAssociateRoles) return isUsers || (isOnOwnersDevice && saved.associateUser);
  if (type.allowRecipientRoles) return isUsers || (isOnOwnersDevice && !Number(saved.fieldForUser));
  return Boolean(type.obtainSignature);
}

/** What the viewer has to do with a request. */
export interface ViewerRole {
  /** Somebody else has yet to approve it. */
  approvePending: boolean;
  /** The walk through the fields begins without a press of Start. */
  startsAtOnce: boolean;
  signs: boolean;
}

export function viewerRole(request: SignatureRequest, fields: Fields, userId: number): ViewerRole {
  const { type, signatureStatus: status, associateSignatureProcess } = request;
  if (status === signatureStatus.signatureSignedStatus) {
    return { approvePending: false, startsAtOnce: false, signs: false };
  }
  const isApproval = status === signatureStatus.signatureApprovalStatus;
  const approvers = isApproval ? fields.filter((field) => field.pendingApproveUser) : [];
  const approvePending = approvers.some((field) => field.userId !== userId);
  const isRecipient =
    Number(request.signatureByUsers?.userId) === userId &&
    Boolean(request.document.signaturePalette?.length);
  const mySignatureNeeded =
    approvers.some((field) => field.userId === userId) || (isRecipient && !approvePending);

  const isStaff = Number(request.associateSignatureByUsers?.userId) === userId;
  const mayStart =
    fields.length > 0 &&
    (!type.allowRecipientRoles || type.allowAssociateRoles || isStaff || mySignatureNeeded) &&
    (type.obtainSignature || !type.allowAssociateRoles || isStaff || !associateSignatureProcess);
  const waitsForApproval =
    (Number(request.ownerId) === userId && !type.obtainSignature) ||
    (associateSignatureProcess &&
      type.allowAssociateRoles &&
      isStaff &&
      status !== signatureStatus.signaturePendingStatus);
  const associatePhysicaianSignature = mayStart && !waitsForApproval;
  return {
    approvePending,
    startsAtOnce: mayStart && (!waitsForApproval || isApproval),
    signs:
      type.obtainSignature ||
      (type.allowAssociateRoles && associatePhysicaianSignature) ||
      mySignatureNeeded,
  };
}
