/*
 * Turns the saved fields of a request into the fields that one viewer sees. Those the viewer has
 * already signed are dropped first; each remaining one then gets its stored or prefilled value,
 * its lock and the flag that this viewer has to fill it. It is all worked out from the arguments,
 * and the saved fields are left unchanged.
 */
import { SignatureConstants } from '../../core/constants/signature-constants';
import type { SavedField, SignatureRequest, StoredSignature } from '../../document-center';
import { fromSavedField, isGroupBox, type SignaturePaletteField } from '../fields/palette-field';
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
  const palette = request.document.signaturePalette ?? [];
  // A field signed by somebody else stays in the list and shows its signature.
  const isDone = (saved: SavedField) =>
    Number(saved.fieldForUser) === viewer.userId &&
    isSigned(saved) &&
    !isKeptForRecipient(request, palette);
  // Page counts before field order, so order 9 on page 1 comes before order 1 on page 2.
  return palette
    .filter((saved) => !isDone(saved))
    .map((saved) => receivedField(saved, request, viewer, uploadsUrl))
    .sort((a, b) => a.page - b.page || a.fieldorder - b.fieldorder || a.box.top - b.box.top);
}

export function isSigned({ signature }: SavedField): boolean {
  // An object counts as signed unless its id converts to 0. One without any id gives NaN and so
  // counts as signed.
  return signature && typeof signature === 'object'
    ? Number(signature.signatureId) !== 0
    : Boolean(signature);
}

/** Older apps only keep what a recipient confirms on her own device, and she submits it later. */
function isKeptForRecipient({ signatureStatus: status }: SignatureRequest, palette: SavedField[]) {
  const isOnOwnersDevice = (saved: SavedField) =>
    saved.associateUser || !Number(saved.fieldForUser);
  // A single signed field from the owner's device makes this false, and the viewer's own signed
  // fields are then dropped as done.
  return (
    status === signatureStatus.snapSignApproval &&
    !palette.some((saved) => isOnOwnersDevice(saved) && isSigned(saved))
  );
}

/** The approver comes last. */
function hasOpenSigner({ document }: SignatureRequest): boolean {
  return (document.signaturePalette ?? []).some(
    (saved) => !saved.pendingApproveUser && !isSigned(saved),
  );
}

function storedOf({ signature }: SavedField, uploadsUrl: string): StoredSignature | undefined {
  // Without an image nothing counts as stored, so a text field may still be prefilled.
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
  // A setting that is undefined becomes NaN, which differs from the optional value, so the group
  // is mandatory.
  const mandatory =
    field.mandatory ||
    (isGroupBox(field) &&
      Number(type.checkBoxGroupAreMandatory) !== checkboxGroupValidationBehavior.optional);

  const rules = { usesGuid: exchangesGuid(type) && viewer.hasPartnerDocument };
  // A stored signature wins: only a text field without one is prefilled.
  const prefilled =
    field.paletteType === 'Text' && !stored
      ? getPrepopulatedValue(field.textFieldActAs, prefillDataOf(request), rules)
      : '';

  // The approver's field waits for as long as the request is pending or, in the approval status,
  // while a field that is not the approver's is unsigned.
  const isApprovalAhead =
    field.pendingApproveUser &&
    (status === signatureStatus.signaturePendingStatus ||
      (status === signatureStatus.snapSignApproval && hasOpenSigner(request)));
  // A waiting approval field is locked for everyone but its approver, and for the approver too
  // where the type has `obtainSignature`.
  const isLocked =
    Number(saved.signaturePaletteLock) === paletteLock ||
    (isApprovalAhead && (userId !== viewer.userId || type.obtainSignature));
  // Nobody could visit a finished field, so it would keep the approver from ever finishing.
  const isFinished = isLocked && status !== signatureStatus.snapSignApproval;
  // `signature` takes the stored one, then the prefilled text, then false. `mySignNeed` may be
  // true for a locked field in the approval status, since `isFinished` is false there.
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
    mySignNeed:
      !request.cancelledOn &&
      !isApprovalAhead &&
      !isFinished &&
      isForViewer(saved, request, viewer.userId),
    signaturePaletteLock: isLocked ? paletteLock : SignatureConstants.paletteLockZero,
  };
}

/**
 * Associate roles are looked at before recipient roles. With recipient roles and
 * `obtainSignature`, owner 7 gets the fields for user 7 and those for user 0 or nobody. With
 * neither kind of role, the viewer's id plays no part and `obtainSignature` alone decides.
 */
function isForViewer(saved: SavedField, { type, ownerId }: SignatureRequest, userId: number) {
  const isUsers = Number(saved.fieldForUser) === userId;
  const isOnOwnersDevice = type.obtainSignature && Number(ownerId) === userId;
  if (type.allowAssociateRoles) return isUsers || (isOnOwnersDevice && saved.associateUser);
  if (type.allowRecipientRoles) return isUsers || (isOnOwnersDevice && !Number(saved.fieldForUser));
  return Boolean(type.obtainSignature);
}
