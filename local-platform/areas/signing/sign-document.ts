import { signatureStatus } from '../../../src/app/core/constants/signature-status';
import { Refusal } from '../../server/route';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';
import { typeOf, type PlacedField, type SignatureRequest } from '../documents/requests';
import { alreadySubmitted, inTurn, refuseIfClosed, takeValues } from './progress';

/** Of all that apps send with a value, only the field's id counts. */
export interface SignedItem {
  documentId: number;
  signature?: unknown;
}

/** @param isFinal otherwise the values are only kept, and a later call may replace them */
export function signDocument(
  world: World,
  request: SignatureRequest,
  signer: Person,
  items: SignedItem[],
  isFinal: boolean,
): Promise<void> {
  return inTurn(request, async () => {
    refuseIfClosed(request);
    const { status, ownerId, recipientId, associateId, fields } = request;
    if (status === signatureStatus.signatureDraftStatus || !fields.length) {
      throw new Refusal(409, 'This document has not been sent for signing.');
    }
    if (![ownerId, recipientId, associateId].includes(signer.id)) {
      throw new Refusal(403, 'You are no signer of this document.');
    }

    const sent = new Map(
      items.flatMap(({ documentId, signature }) =>
        typeof signature === 'string' ? [[documentId, signature]] : [],
      ),
    );
    const valueOf = (field: PlacedField) => sent.get(field.id) ?? field.value;
    const due = dueFields(world, request, signer, valueOf);
    if (!due.length) refuseWithoutField(request, signer);
    const values = new Map(
      due
        .filter((field) => isFinal || sent.has(field.id))
        .map((field) => [field.id, valueOf(field) ?? '']),
    );
    await takeValues(world, request, fields, values, isFinal);
  });
}

/** In a second tab, perhaps: whoever has signed must not be told of as signing once more. */
function refuseWithoutField({ fields }: SignatureRequest, { id }: Person): never {
  const hasSigned = fields.some(({ fieldForUser, isStamped }) => isStamped && fieldForUser === id);
  throw new Refusal(409, hasSigned ? alreadySubmitted : "You can't sign this document yet.");
}

function dueFields(
  world: World,
  request: SignatureRequest,
  signer: Person,
  valueOf: (field: PlacedField) => string | undefined,
): PlacedField[] {
  const { obtainSignature } = typeOf(world, request);
  const isOwner = signer.id === request.ownerId;
  const isCallers = ({ fieldForUser, associateUser }: PlacedField) =>
    fieldForUser === signer.id ||
    (isOwner && (fieldForUser === 0 || (associateUser && obtainSignature)));

  const open = request.fields.filter((field) => !field.isStamped);
  const ofSigners = open.filter((field) => !field.pendingApproveUser);
  const ofApprover = open.filter((field) => field.pendingApproveUser && isCallers(field));
  // The approver comes last: by himself, or in one go with those who signed on his device.
  const approves =
    !ofSigners.length ||
    (ofSigners.every(isCallers) && ofApprover.some((field) => valueOf(field) !== undefined));
  return [...ofSigners.filter(isCallers), ...(approves ? ofApprover : [])];
}
