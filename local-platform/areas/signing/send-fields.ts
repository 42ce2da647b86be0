/*
 * Checks the fields an owner places on a draft, moves them onto their pages and hands them to
 * takeValues, which gives the request its new status. The sender's own fields are filled and
 * stamped in the same step, and the link is mailed only when all of that has succeeded. It runs
 * inside inTurn, so a second send sees the status that the first one left.
 */
import {
  SignatureConstants,
  signatureDocumentPalette,
} from '../../../src/app/core/constants/signature-constants';
import type { SignaturePaletteInput } from '../../../src/app/document-signing/wire.records';
import { Refusal } from '../../server/route';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';
import { pageViewports } from '../documents/pdf-pages';
import { mailRequestLink } from '../documents/request-links';
import { savedField } from '../documents/request-types';
import type { PlacedField, SignatureRequest } from '../documents/requests';
import { checkboxSide } from './marks';
import { inTurn, originalOf, refuseIfClosed, takeValues } from './progress';

/** No page image is larger. */
const largestSide = 4400;

/** Turns a draft into a request that waits for its signers. */
export function sendFields(
  world: World,
  request: SignatureRequest,
  sender: Person,
  inputs: SignaturePaletteInput[],
): Promise<void> {
  return inTurn(request, async () => {
    if (sender.id !== request.ownerId) throw new Refusal(403, 'Only its owner sends a document.');
    refuseIfClosed(request);
    if (request.status !== SignatureConstants.signatureStatus.signatureDraftStatus) {
      throw new Refusal(409, 'This document has been sent already.');
    }
    const pages = await pageViewports(originalOf(world, request).content);
    // Both maps keep the order of the inputs, on which the lookup by index further down relies.
    const fields = inputs
      .map((input) => placedField(world, request, input))
      .map((field) => onItsPage(field, pages[field.signatureDocumentPageNumber - 1]));
    const isOwn = (field: PlacedField) =>
      field.fieldForUser === sender.id && !field.pendingApproveUser;
    // At least one field must be left for another signer; the sender's own and the approver's
    // don't count. An empty list is refused as well, since every() is true for it.
    if (fields.every((field) => isOwn(field) || field.pendingApproveUser)) {
      throw new Refusal(400, 'The document has no field for a signer.');
    }
    // A missing signature becomes an empty string, so that takeValues sees an entry and can refuse
    // an empty mandatory field.
    const values = new Map(
      fields.flatMap((field, index) =>
        isOwn(field) ? [[field.id, inputs[index].signature ?? '']] : [],
      ),
    );
    await takeValues(world, request, fields, values, true);
    mailRequestLink(world, request);
  });
}

/** A template may be made for a larger page, and nobody could fill a field beside the page. */
function onItsPage(field: PlacedField, page: { width: number; height: number }): PlacedField {
  // A checkbox without a label takes up only its square of 32 pixels, whatever size was sent for
  // it.
  const [width, height] =
    field.paletteType === 'Checkbox' && !field.checkboxLabel
      ? [checkboxSide, checkboxSide]
      : [field.signaturePaletteWidth, field.signaturePaletteHeight];
  // The outer max wins, so a field larger than its page starts at 0. On a page 1700 wide, a field
  // of width 400 goes no further right than 1300.
  return {
    ...field,
    horizontalSpaceLeft: Math.max(Math.min(field.horizontalSpaceLeft, page.width - width), 0),
    verticalSpaceTop: Math.max(Math.min(field.verticalSpaceTop, page.height - height), 0),
  };
}

function placedField(
  world: World,
  { ownerId, recipientId, associateId, pageCount }: SignatureRequest,
  input: SignaturePaletteInput,
): PlacedField {
  const fieldForUser = Number(input.fieldForUser);
  // The approver's fields can only be the owner's; any other may also be for signer 0.
  const signers = input.pendingApproveUser ? [ownerId] : [0, ownerId, recipientId, associateId];
  if (!signers.includes(fieldForUser)) {
    throw new Refusal(400, 'A field is for somebody who does not sign this document.');
  }
  // NaN fails both comparisons and is refused.
  const isWithin = (value: number, most: number) => value >= 1 && value <= most;
  if (
    !['Sign', 'Text', 'Checkbox'].includes(input.paletteType) ||
    !isWithin(input.signatureDocumentPageNumber, pageCount) ||
    !isWithin(input.signaturePaletteWidth, largestSide) ||
    !isWithin(input.signaturePaletteHeight, largestSide)
  ) {
    throw new Refusal(400, 'A field does not fit this document.');
  }
  // The new id replaces the app's, and the signature is blanked because values enter a field only
  // through takeValues.
  return {
    ...savedField({ ...input, id: world.nextId(), signature: '' }),
    fieldForUser,
    associateUser: associateId !== 0 && fieldForUser === associateId,
    horizontalSpaceLeft:
      input.horizontalSpaceLeft - signatureDocumentPalette.leftAlignmentAfterFillData,
  };
}
