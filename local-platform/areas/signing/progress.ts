/*
 * Takes signers' values into a request, draws the submitted ones into its PDF and works out the
 * request's status from its fields. Callers put their checks and takeValues into one change for
 * inTurn, so that changes to the same request run one after another. takeValues checks the values
 * first, then stores pictures and the new file, and writes to the request only after its last
 * await. Once no field is open the request counts as signed, copies are mailed, and refuseIfClosed
 * turns later changes away.
 */
import { SignatureConstants } from '../../../src/app/core/constants/signature-constants';
import { signaturePng } from '../../server/png';
import { Refusal } from '../../server/route';
import { nowInSeconds } from '../../world/clock';
import type { World } from '../../world/world';
import { mailCopies } from '../documents/request-links';
import {
  typeOf,
  type PlacedField,
  type RequestStatus,
  type SignatureRequest,
} from '../documents/requests';
import { storePicture } from './field-pictures';
import { stampPdf } from './stamp-pdf';

const { signatureStatus, paletteLock, crossedCheckbox, checkboxPaletteRegex } = SignatureConstants;

/**
 * The last change queued for each request. Weak keys let an entry go together with its request
 * object.
 */
const changes = new WeakMap<SignatureRequest, Promise<unknown>>();

/** Stamping takes a while, and two signers who submit at once must not undo each other. */
export function inTurn(request: SignatureRequest, change: () => Promise<void>): Promise<void> {
  // allSettled never rejects, so a refused change doesn't stop the ones behind it, while its own
  // caller still gets the refusal through the returned promise.
  const turn = Promise.allSettled([changes.get(request)]).then(change);
  changes.set(request, turn);
  return turn;
}

/** Apps know this refusal and that of a canceled document by their words. */
export const alreadySubmitted = 'This document has already been submitted.';

export function refuseIfClosed({ cancellation, status }: SignatureRequest): void {
  if (cancellation) throw new Refusal(409, 'This document has been canceled.');
  if (status === signatureStatus.signatureSignedStatus) {
    throw new Refusal(409, alreadySubmitted);
  }
}

/**
 * The order of the tests matters. A value kept but not stamped wins over the rest; then an open
 * field of a signer means pending, and open fields of the approver alone mean approval.
 */
function statusOf(fields: PlacedField[]): RequestStatus {
  const open = fields.filter((field) => !field.isStamped);
  if (open.some((field) => field.value !== undefined)) return signatureStatus.snapSignApproval;
  if (open.some((field) => !field.pendingApproveUser)) {
    return signatureStatus.signaturePendingStatus;
  }
  return open.length
    ? signatureStatus.signatureApprovalStatus
    : signatureStatus.signatureSignedStatus;
}

/**
 * Gives the request these fields, with the values put in. Nothing changes when one is refused.
 * @param values by the id of their field
 */
export async function takeValues(
  world: World,
  request: SignatureRequest,
  fields: PlacedField[],
  values: Map<number, string>,
  isStamped: boolean,
): Promise<void> {
  const isCrossed = typeOf(world, request).checkboxImageBehavior === crossedCheckbox;
  for (const { id, paletteType, mandatory } of fields) {
    const value = values.get(id);
    if (value && paletteType === 'Sign') await signaturePng(value);
    // A field without an entry gives undefined here, not empty, and so passes. A text of blanks
    // and line breaks alone counts as empty.
    const isEmpty = value?.replace(checkboxPaletteRegex, '').trim() === '';
    if (isStamped && mandatory && paletteType !== 'Checkbox' && isEmpty) {
      throw new Refusal(400, 'A mandatory field of yours is still empty.');
    }
  }

  const filled = await Promise.all(
    fields.map(async (field) => {
      // An empty string is an entry too, and stamps its field on a final call.
      if (!values.has(field.id)) return field;
      const withValue = { ...field, value: values.get(field.id), isStamped };
      const signature = await storePicture(world, request, withValue, isCrossed);
      return { ...withValue, signature, signaturePaletteLock: paletteLock };
    }),
  );
  const file =
    isStamped && values.size
      ? await stampedFile(world, request, filled, isCrossed)
      : request.currentFile;

  // It may have been cancelled meanwhile.
  refuseIfClosed(request);
  // Nothing is awaited between the check above and these three assignments, so no cancellation can
  // slip in between.
  request.fields = filled;
  request.currentFile = file;
  request.status = statusOf(filled);
  if (request.status !== signatureStatus.signatureSignedStatus) return;
  request.signedOn = nowInSeconds();
  mailCopies(world, request);
}

export function originalOf(world: World, { id, originalFile }: SignatureRequest) {
  const original = world.files.get(originalFile);
  if (!original) throw new Error(`The original of request ${id} is gone`);
  return original;
}

async function stampedFile(
  world: World,
  request: SignatureRequest,
  fields: PlacedField[],
  isCrossed: boolean,
): Promise<string> {
  const original = originalOf(world, request);
  const stamped = fields.filter((field) => field.isStamped);
  // Drawn from the original with the fields of earlier signers included, so nothing is stamped
  // twice.
  const content = await stampPdf(original.content, stamped, isCrossed);
  return world.files.put({ ...original, content }).name;
}
