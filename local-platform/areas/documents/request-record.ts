/*
 * Turns a stored request into the record that goes over the wire, joined with its type, people,
 * site and admission from the world. The result is made for one reader: `isRead`, the display
 * names of the signers and the field palette depend on who asks. For an owner whose type has
 * `obtainSignature` set, the associate's fields go out as those of signer 0, on copies, so the
 * stored fields keep their user. The download address stays empty until the request is signed.
 */
import { signatureStatus } from '../../../src/app/core/constants/signature-status';
import type * as Wire from '../../../src/app/document-center/records';
import { nameFor } from '../../world/names';
import type { Person } from '../../world/people';
import { displayName } from '../../world/user-record';
import type { World } from '../../world/world';
import { pdfUrlOf } from './document-files';
import { patientOf, pdfOf, storedNameOf, typeOf, type SignatureRequest } from './requests';

/** A request as it goes to this user. */
export function requestRecord(world: World, request: SignatureRequest, user: Person) {
  // An unknown type id throws here, so no record goes out without its type.
  const type = typeOf(world, request);
  const owner = displayName(world.person(request.ownerId));
  const associate = signer(world, request.associateId, user);
  // This falls back to the patient for whom the recipient acts, but `associatedP` and
  // `associatePatientDetails` go by `patientId` alone. With `patientId` 0 and `actsForPatientId`
  // 12, the record carries the name of person 12, yet `associatedP` is 0 and the details are null.
  const patient = signer(world, patientOf(request), user);
  const record: Wire.SignatureRequest = {
    id: request.id,
    displayText: { text: request.name, document: pdfOf(world, request).fileName },
    signatureStatus: request.status,
    owner,
    ownerId: request.ownerId,
    senderTenant: world.tenant.id,
    createdOn: request.createdOn,
    signedOn: request.signedOn ?? null,
    signatureByUsers: signer(world, request.recipientId, user),
    associateSignatureByUsers: associate,
    associateSignatureProcess:
      type.allowAssociateRoles &&
      type.allowRecipientRoles &&
      !request.fields.some((field) => field.associateUser && field.isStamped),
    associatedP: request.patientId,
    associatedU: request.associateId,
    notifyOnSubmitSignatureUsers: type.notifyOnSubmitSignatureUsers,
    notifyOnSubmitSignatureRoles: type.notifyOnSubmitSignatureRoles,
    archivedUsers: request.archivedBy.join(),
    accountLevelArchived: false,
    archivedOn: request.archivedOn ?? null,
    cancelledUsers: String(request.cancellation?.userId ?? ''),
    cancelledOn: request.cancellation?.on ?? null,
    isRead: request.readBy.includes(user.id),
    document: {
      displayText: storedNameOf(request),
      pageCount: request.pageCount,
      // Apps send what is signed on the owner's device only from the fields of signer 0.
      signaturePalette: request.fields.map((field) =>
        field.associateUser && type.obtainSignature && user.id === request.ownerId
          ? { ...field, fieldForUser: 0 }
          : field,
      ),
      associatePatient: patient.displayName,
      associatePatientDetails: request.patientId
        ? { id: request.patientId, displayName: patient.displayName }
        : null,
      associatePatientFirstName: patient.firstName,
      associatePatientLastName: patient.lastName,
      associateUser: associate.displayName,
    },
    type: { ...type, enableApplessWorkflow: request.isSentAsLink },
    downloadUrl:
      request.status === signatureStatus.signatureSignedStatus ? pdfUrlOf(world, request) : '',
    exchangeData: JSON.stringify({
      documentId: request.id,
      externalDocumentId: request.externalDocumentId,
    }),
    prepopulationData: JSON.stringify(request.prepopulation),
    caregiverAssociatePatient: request.actsForPatientId,
    confirmSaveSignToProfile: true,
    sendDocumentWithoutSignature: type.sendDocumentWithoutSignature,
    siteId: request.siteId,
    siteName: world.sites.find(({ id }) => id === request.siteId)?.name ?? '',
    admissionId: request.admissionId,
    admissionName: world.admissions.find(({ id }) => id === request.admissionId)?.name ?? '',
  };
  // The schema offers these values under a second set of names, so they must agree with the
  // record: `documentName` with `displayText.text`, `sender` with `owner`, and the nested tenant
  // with `senderTenant`.
  return {
    ...record,
    documentName: request.name,
    sender: owner,
    tenantDetails: { senderTenant: world.tenant.id },
  };
}

function signer(world: World, userId: number, reader: Person): Required<Wire.Signer> {
  // An id of 0 stands for nobody and must not reach `world.person`. The empty names let the record
  // read `patient.displayName` and the like without a null check.
  if (!userId) return { userId, displayName: '', firstName: '', lastName: '' };
  const person = world.person(userId);
  const { firstName, lastName } = person;
  // Only the display name is fitted to the reader; the first and last name go out as the person
  // has them.
  return { userId, displayName: nameFor(world, person, reader), firstName, lastName };
}
