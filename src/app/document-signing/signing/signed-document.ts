/*
 * Builds the payload that goes out when a document is submitted, from a request, its fields and
 * the way of submitting. signedDocument first splits the fields into given and missing, then reads
 * the completion and approval flags off that split. The given fields that belong to the user, or
 * to user 0, pass through signatureData one by one. The functions keep no state and leave the
 * fields they get as they are.
 */
import type { SignedDocument } from '../../core/graphql/graphql-requests';
import type { SignatureRequest } from '../../document-center';
import {
  isBareCheckbox,
  isGroupBox,
  isLocked,
  storedValue,
  type Fields,
  type SignaturePaletteField,
} from '../fields/palette-field';
import { wireValue } from '../fields/wire-value';
import type { SignatureDataInput } from '../wire.records';

export interface Submitting {
  userId: number;
  /** False only keeps the values, until the representative submits them. */
  isFinal: boolean;
  /** Unticked mandatory boxes are sent too, and hold nothing up. */
  allGroupBoxes: boolean;
  /** The values were confirmed earlier, and only have to be submitted. */
  submitsOnly: boolean;
  uploadsUrl: string;
}

export function checkEveryFieldAsGroupBox(fields: Fields): boolean {
  return fields.every(isGroupBox);
}

export function signedDocument(
  request: SignatureRequest,
  fields: Fields,
  submitting: Submitting,
): SignedDocument {
  const { userId, isFinal, allGroupBoxes, submitsOnly } = submitting;
  // Locked fields stay out, and so do empty mandatory ones unless allGroupBoxes is set. An empty
  // optional field still counts as given.
  const isLeftOut = (field: SignaturePaletteField) =>
    isLocked(field) || (!field.signature && field.mandatory && !allGroupBoxes);
  const given = fields.filter((field) => !isLeftOut(field));
  // A left-out field that holds a signature isn't missing, so what was signed earlier doesn't stop
  // completion. One empty locked field does, unless submitsOnly is set and something was given.
  const missing = fields.filter((field) => isLeftOut(field) && !field.signature);
  // Number gives 0 or NaN for an absent tenant. Both are falsy, so the spread below then adds no
  // signatureCrossTenant.
  const tenant = Number(request.senderTenant);
  return {
    snapAndSaveApprove: isFinal,
    contentID: Number(request.id),
    pageCount: Number(request.document.pageCount),
    associateSignatureProcess:
      request.associateSignatureProcess && !given.some((field) => field.associate),
    checkboxImageBehavior: request.type.checkboxImageBehavior,
    completeSignatureProcess: isFinal && (!missing.length || (submitsOnly && given.length > 0)),
    approveSignatureProcess: !missing.some((field) => field.pendingApproveUser),
    documentOwner: Number(request.ownerId),
    documentName: request.document.displayText,
    signatureData: given
      .filter((field) => field.userId === userId || field.userId === 0)
      .map((field) => signatureData(field, submitting)),
    documentpageSize: request.type.documentpageSize,
    ...(tenant && { signatureCrossTenant: tenant }),
  };
}

function signatureData(
  field: SignaturePaletteField,
  { submitsOnly, uploadsUrl }: Submitting,
): SignatureDataInput {
  const storedPath = submitsOnly && storedValue(field)?.signatureImage;
  // Where wireValue gives nothing, a checkbox goes out as the text 'false' and other palettes as
  // an empty string.
  const value = wireValue(field) || (field.paletteType === 'Checkbox' ? 'false' : '');
  return {
    snapAndSignApprove: Boolean(storedPath),
    documentId: Number(field.id),
    checkboxLabel: !isBareCheckbox(field),
    checkBoxPaletteLabel: field.checkboxLabelValue,
    paletteType: field.paletteType,
    signatureDocumentPageNumber: field.page,
    horizontalSpaceLeft: field.box.left,
    signaturePaletteHeight: field.box.height,
    signaturePaletteWidth: field.box.width,
    verticalSpaceTop: field.box.top,
    signature: storedPath ? storedPath.replace(uploadsUrl, '') : value,
  };
}
