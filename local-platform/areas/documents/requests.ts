import { signatureStatus } from '../../../src/app/core/constants/signature-status';
import type { SavedField, SignatureRequestType } from '../../../src/app/document-center/records';
import { idsIn } from '../../server/incoming';
import { Refusal } from '../../server/route';
import { added } from '../../world/builders';
import { nowInSeconds } from '../../world/clock';
import type { StoredFile } from '../../world/file-store';
import { pdfFile } from '../../world/pdf';
import { demoAccounts, isOutsider, type Person } from '../../world/people';
import type { World } from '../../world/world';

/** "ARCHIVE" is no status of a request: each user archives for themselves. */
export type RequestStatus = Exclude<
  (typeof signatureStatus)[keyof typeof signatureStatus],
  typeof signatureStatus.signatureArchiveStatus
>;

/** A field that was placed on a document, for the user `fieldForUser`. */
export interface PlacedField extends SavedField {
  fieldForUser: number;
  /** What its signer has sent: a PNG in base64, a text, or "true" for a ticked checkbox. */
  value?: string;
  /** Until then the value is only kept, and can be replaced. */
  isStamped?: boolean;
}

/** A document that waits for, or carries, signatures. An id of 0 stands for nobody. */
export interface SignatureRequest {
  id: number;
  typeId: number;
  name: string;
  status: RequestStatus;
  ownerId: number;
  recipientId: number;
  /** The delegated staff member. */
  associateId: number;
  /** The associated patient, who is no signer by that alone. */
  patientId: number;
  /** The patient for whom the recipient acts, as caregiver or alternate contact. */
  actsForPatientId: number;
  siteId: number;
  admissionId: string;
  /** Of `world.files`: the PDF as it was uploaded. Its name is in every URL of the document. */
  originalFile: string;
  /** The PDF with all that was stamped so far. The page images are drawn from it. */
  currentFile: string;
  pageCount: number;
  fields: PlacedField[];
  /** Seconds since the epoch. */
  createdOn: number;
  signedOn?: number;
  readBy: number[];
  archivedBy: number[];
  archivedOn?: number;
  cancellation?: { userId: number; on: number; reason: string };
  /** The recipient gets a link, not a request in the app. */
  isSentAsLink: boolean;
  completedDocumentRecipients: number[];
  /** What the sender's app gave to prefill fields with. */
  prepopulation: unknown;
  /** The id that a partner system has for the document. */
  externalDocumentId: string;
}

declare module '../../world/world' {
  interface World {
    signatureRequests: SignatureRequest[];
  }
}

/** By default one page that the nurse has sent to the demo patient, without fields. */
export function addSignatureRequest(
  world: World,
  fields: Partial<SignatureRequest> = {},
): SignatureRequest {
  const { name = 'Consent', ownerId = demoAccounts.nurse } = fields;
  const { originalFile = world.files.put({ ...pdfFile(name), ownerId }).name } = fields;
  return added(world.signatureRequests, {
    id: world.nextId(),
    typeId: world.requestTypes[0].id,
    name,
    status: signatureStatus.signaturePendingStatus,
    ownerId,
    recipientId: demoAccounts.patient,
    associateId: 0,
    patientId: 0,
    actsForPatientId: 0,
    siteId: world.person(ownerId).siteIds[0],
    admissionId: '',
    originalFile,
    currentFile: originalFile,
    pageCount: 1,
    fields: [],
    createdOn: nowInSeconds(),
    readBy: [ownerId],
    archivedBy: [],
    isSentAsLink: false,
    completedDocumentRecipients: [],
    prepopulation: {},
    externalDocumentId: '',
    ...fields,
  });
}

export function typeOf(world: World, { typeId }: SignatureRequest): SignatureRequestType {
  const type = world.requestTypes.find(({ id }) => id === typeId);
  if (!type) throw new Error(`No request type has the id ${typeId}`);
  return type;
}

/** Whom the document is about, beside its signer. */
export function patientOf({ patientId, actsForPatientId }: SignatureRequest): number {
  return patientId || actsForPatientId;
}

/** The document as it stands now. */
export function pdfOf(world: World, { id, currentFile }: SignatureRequest): StoredFile {
  const file = world.files.get(currentFile);
  if (!file) throw new Error(`The file of request ${id} is gone`);
  return file;
}

/** The name by which the open routes find a document. */
export function storedNameOf({ originalFile }: SignatureRequest): string {
  return originalFile.replace(/\.pdf$/, '');
}

/** The ids of all who may see a request. A draft is its owner's alone. */
export function peopleOf(world: World, request: SignatureRequest): number[] {
  const { status, ownerId, recipientId, associateId } = request;
  if (status === signatureStatus.signatureDraftStatus) return [ownerId];
  const isSigned = status === signatureStatus.signatureSignedStatus;
  const told = isSigned ? toldAtEnd(world, request) : [];
  const signerId = isSigned || isSignersOwn(world, request) ? recipientId : 0;
  return [...new Set([ownerId, signerId, associateId, ...told])].filter(Boolean);
}

function isSignersOwn(world: World, request: SignatureRequest): boolean {
  const { recipientId, actsForPatientId, patientId } = request;
  const id = actsForPatientId || patientId;
  return !recipientId || !id || !isOutsider(world.person(recipientId), { id });
}

/** A type names users or, failing that, roles; of those only the request's site is meant. */
function toldAtEnd(world: World, request: SignatureRequest): number[] {
  const type = typeOf(world, request);
  const users = idsIn(type.notifyOnSubmitSignatureUsers);
  const roles = users.length ? [] : idsIn(type.notifyOnSubmitSignatureRoles);
  const ofRoles = world.people.filter(
    ({ roleId, siteIds }) => roles.includes(roleId) && siteIds.includes(request.siteId),
  );
  return [...users, ...ofRoles.map(({ id }) => id), ...request.completedDocumentRecipients];
}

/** Another's request is refused like one that does not exist. */
export function requireRequest(world: World, id: unknown, user: Person): SignatureRequest {
  const request = world.signatureRequests.find((one) => one.id === Number(id));
  if (!request || !peopleOf(world, request).includes(user.id)) {
    throw new Refusal(404, 'You have no such document.');
  }
  return request;
}

export type Worklist = 'PENDING' | 'SIGNED' | 'ARCHIVE';

/** The list in which a user finds a request, if in any. Lists and counts both go by this. */
export function worklistOf(
  world: World,
  request: SignatureRequest,
  user: Person,
): Worklist | undefined {
  const isListed = request.status !== signatureStatus.signatureDraftStatus && !request.cancellation;
  if (!isListed || !peopleOf(world, request).includes(user.id)) return undefined;
  if (request.archivedBy.includes(user.id)) return signatureStatus.signatureArchiveStatus;
  return request.status === signatureStatus.signatureSignedStatus
    ? request.status
    : signatureStatus.signaturePendingStatus;
}
