import { SignatureConstants } from '../../core/constants/signature-constants';
import type { SavedField, SignatureRequest } from '../../document-center';
import { isLocked, type Fields } from '../fields/palette-field';
import { isSigned } from './received-fields';

const { signatureStatus } = SignatureConstants;

/** What the viewer has to do with a request. */
export interface ViewerRole {
  /** There is something left to fill or to submit. */
  signs: boolean;
  /** The values were confirmed before the request was opened, and have yet to be submitted. */
  submitsOnly: boolean;
}

export const onlooker: ViewerRole = { signs: false, submitsOnly: false };

export function viewerRole(
  { signatureStatus: status, cancelledOn }: SignatureRequest,
  fields: Fields,
): ViewerRole {
  if (status === signatureStatus.signatureSignedStatus || cancelledOn) return onlooker;
  const own = fields.filter((field) => field.mySignNeed);
  return {
    signs: own.length > 0,
    submitsOnly: status === signatureStatus.snapSignApproval && own.some(isLocked),
  };
}

/** A text's key, and the people whom it names. */
export interface Standing {
  key: string;
  names: string;
}

/** How things stand, for somebody who has nothing to do here. */
export function standingOf(request: SignatureRequest): Standing | undefined {
  if (request.cancelledOn) return { key: 'ERROR_MESSAGES.APPLESS_CANCELED_DOCUMENT', names: '' };
  const palette = request.document.signaturePalette ?? [];
  if (request.signatureStatus === signatureStatus.signatureSignedStatus || !palette.length) {
    return undefined;
  }
  const open = palette.filter((saved) => !isSigned(saved));
  const signers = open.filter((saved) => !saved.pendingApproveUser);
  const names = (fields: SavedField[]) => namesOf(fields, request);
  if (signers.length) return { key: 'MESSAGES.WAITING_TO_SIGN', names: names(signers) };
  if (open.length) return { key: 'MESSAGES.WAITING_TO_APPROVE', names: names(open) };
  return { key: 'MESSAGES.WAITING_TO_SUBMIT', names: request.owner };
}

function namesOf(fields: SavedField[], request: SignatureRequest): string {
  const signers = [request.signatureByUsers, request.associateSignatureByUsers];
  const names = fields.map(({ fieldForUser }) => {
    const signer = signers.find((one) => Number(one?.userId) === Number(fieldForUser));
    // A patient without a field of their own signs on the owner's device.
    return (Number(fieldForUser) && signer?.displayName) || request.owner;
  });
  return new Intl.ListFormat('en').format(new Set(names));
}
