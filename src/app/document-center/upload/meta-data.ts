/*
 * Turns everything known about a new request into the JSON text that the server takes to create
 * it. argsForGql builds the outer arguments and embeds the document record as a string of its own.
 * Both read one description, which extends the prefill, so the people in it have already been
 * rearranged for contacts and caregivers. The patient's id is worked out in one exported function,
 * so that other code can identify a document by the same number.
 */
import { appVersion } from '../../core/config/local-config';
import { AppConstants } from '../../core/constants/app-constants';
import { signatureStatus } from '../../core/constants/signature-status';
import type { UserData } from '../../core/state/user-data';
import { afterLastDot, beforeFirstDot } from '../files/file-rules';
import type { ChosenPerson, SignatureRequestType } from '../records';
import type { SourceDocument } from '../select-document/held-document';
import { caregiverIdOf, isRolePatient, userIdOf } from '../select-document/person-rules';
import type { Prefill } from './prefill';

/** All that the server is told about a new request. */
export interface Description extends Prefill {
  sender: UserData;
  type: SignatureRequestType;
  document: SourceDocument;
  text: string;
  /**
   * Counts only if the type allows an associated patient.
   */
  patient?: ChosenPerson;
  associate?: ChosenPerson;
  admissionId?: string;
  siteIds: readonly number[];
  /** Ids joined by commas. */
  completedDocumentRecipients: string;
  externalDocumentId?: string;
  /**
   * When true, the file name in the record stays empty even for a document from a folder.
   */
  hasDocumentManagement: boolean;
  /** Who acts for patients in this tenant: caregivers or alternate contacts. */
  patientsWorkflow?: string;
}

/** Where links can be sent, the sender's choice of channel holds in place of the type's. */
export function withChannel(type: SignatureRequestType, channel: string): SignatureRequestType {
  // A copy, so the type that was passed in keeps its own setting. The devices are read from that
  // original: a type without links that is sent by magic link gets enableApplessWorkflow true and
  // an empty applessDevices.
  return {
    ...type,
    enableApplessWorkflow: channel === AppConstants.magicLink,
    applessDevices: type.enableApplessWorkflow ? AppConstants.applessDevices : '',
  };
}

/** Of the patient whom the document is about, if its type asks for one. */
export function patientIdOf({ type, patient }: Description): number {
  // Zero means no patient. A type that asks for none gives zero even if a patient was chosen, and
  // an id such as '61' becomes the number 61, so that it can be compared strictly.
  return Number((type.allowAssociatePatient && userIdOf(patient)) || 0);
}

/** The creation arguments as JSON text. */
export function argsForGql(description: Description): string {
  const { type, text, associate, sender, siteIds } = description;
  const patientId = patientIdOf(description);
  // Ids that don't apply are sent as 0, not left out. Sites 7 and 9 become "7,9", and an empty
  // list joins to an empty string, which gives way to the default site.
  return JSON.stringify({
    associateSignatureProcess: type.allowAssociateRoles && type.allowRecipientRoles,
    id: Number(type.id),
    sendDocumentWithoutSignature: type.sendDocumentWithoutSignature,
    text,
    associatePatient: patientId,
    associateUser: Number((type.allowAssociateRoles && associate?.id) || 0),
    sessionId: sender.authenticationToken,
    metaData: setMetaData(description),
    siteId: siteIds.join() || AppConstants.defaultSiteId,
    data: { tag_id: Number(type.id), documentName: text, patient: { id: patientId } },
  });
}

/** The server's document record: names, misspellings and order are its own. */
function setMetaData(description: Description): string {
  const { sender, type, document, recipient, associate } = description;
  const isPicked = document.source === AppConstants.docSourceGallery;
  // With several picked files the first gives the name and format, whereas the MIME type below is
  // that of the last.
  const name = isPicked ? document.files[0].name : document.file.name;
  // The chosen contact signs in the patient's place. The prefill for an associated patient leaves
  // the contact in alternate, and the one for a recipient alone removes it but has already put the
  // contact's id into id, so both ways lead to the contact.
  const signers = recipient ? [recipient.alternate?.id ?? Number(recipient.id)] : [];
  const record = {
    crossTenant: 0,
    allowPendingApproveSignature: type.allowPendingApproveSignature,
    admissionId: description.admissionId,
    owner: sender['userCmisId'],
    userType: AppConstants.messageUserType,
    tallowinOwner: sender.userId,
    userId: sender['userCmisId'],
    institutionTenantId: sender.tenantId,
    institutionCmisTenantId: sender['tenantCmisId'],
    institutionTenantName: sender.tenantName,
    isDeleted: false,
    parentFolderId: AppConstants.parentFolderId,
    fileName: isPicked || description.hasDocumentManagement ? '' : name,
    isFileFromGallery: isPicked,
    documentName: description.text,
    documentOrginalName: beforeFirstDot(name),
    documentFormat: afterLastDot(name),
    documentMimeType: isPicked ? document.files.at(-1)?.type : document.file.type,
    signatureStateMachineState: signatureStatus.signaturePendingStatus,
    signatureStateMachine: AppConstants.signatureStateMachine,
    fileExtension: '',
    signatureDocument: true,
    documentSourceType: AppConstants.docSourceType[document.source],
    documentSource: '',
    documentTag: type.id,
    documentTypeDisplay: type,
    documentVisibleToRoles: '',
    documentVisibleToUsers: '',
    gpsLocation: [],
    createdDate: '',
    updatedDate: '',
    allowFileNameEditing: type.allowFileNameEditing,
    maxSignatoriesAllowed: type.maxSignatoriesAllowed,
    allowPersonalSignature: type.allowPersonalSignature,
    version: appVersion,
    allowMoreOptions: true,
    disableTooltip: true,
    obtainSignature: type.obtainSignature,
    obtainSignatureByRoles: '',
    obtainSignatureByUsers: '',
    isSignable: true,
    signatureByRoles: listOf(type.signatureByRoles),
    signatureByUsers: signers,
    signatureByAssociateCareGiverUsers: listOf(actsFor(description)),
    signatureByCmisUsers: listOf(recipient?.cmisId),
    signatureByAssociateStaff: associate ? [associate.id] : [],
    signatureByCmisAssociateStaff: listOf(associate?.cmisId),
    isEditable: true,
    isEditedInstance: false,
    editedInstanceSource: '',
    editableByRoles: '',
    editableByUsers: '',
    readByUsers: [sender.userId],
    readByUsersHistory: [sender.userId],
    readByUsersSignedHistory: [],
    assignToPatient: type.allowRecipientUsers,
    assignedPatients: signers,
    notifyOnSubmitSignatureUsers: type.notifyOnSubmitSignatureUsers || [],
    notifyOnSubmitSignatureRoles: type.notifyOnSubmitSignatureRoles || [],
    enableApplessWorkflow: type.enableApplessWorkflow,
    applessDevices: type.applessDevices,
    prepopulationInformation: description.prepopulationInformation,
    externalDocumentId: description.externalDocumentId ?? '',
    documentReferanceId: isPicked ? 0 : referenceIdOf(name),
    isRecipientPatient: isRolePatient(recipient) && !description.isRecipientCaregiver,
    completedDocumentRecipients: description.completedDocumentRecipients,
  };
  // Fields that are undefined, such as a missing admission id, vanish from the text here.
  return JSON.stringify({ attributes: { data: [record] } });
}

/**
 * Zero and an empty string count as no value too, and give an empty list.
 */
function listOf<T>(value: T | undefined): T[] {
  return value ? [value] : [];
}

/**
 * The person on the other side of the signer, which depends on the tenant's workflow. With
 * caregivers it is the recipient's caregiver. With alternate contacts it is the patient whose
 * place was taken, and only if the prefill has marked the recipient as an alternate. Any other
 * workflow gives nobody.
 */
function actsFor({ recipient, patientsWorkflow }: Description) {
  if (!recipient) return undefined;
  if (patientsWorkflow === AppConstants.userCaregiver) return caregiverIdOf(recipient);
  const hasContacts = patientsWorkflow === AppConstants.workflowAlternateContact;
  return hasContacts && recipient.isAlternate ? recipient.altPatientid : undefined;
}

/** Other systems put their own id at the end of a file's name: "order_smith-4711.pdf". */
function referenceIdOf(name: string): string | 0 {
  // The underscore marks a name that carries a reference. The last hyphen is the one that counts,
  // so hyphens within the earlier part do no harm.
  return name.includes('_') ? beforeFirstDot(name.slice(name.lastIndexOf('-') + 1)) : 0;
}
