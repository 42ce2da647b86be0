import type { Id } from '../core/helpers/ids';

// The records that carry a signature request through the app, as the servers send them. The local
// platform reads these types too, so this file imports nothing of Angular.

/** The value of a field that the server has stored, with the path of its picture. */
export interface StoredSignature {
  signatureId: Id;
  signatureImage: string;
}

/** A field of a type's template or of a sent document. Its box is in pixels of the page image. */
export interface SavedField {
  id: number;
  paletteType: 'Sign' | 'Text' | 'Checkbox';
  /** In a template "self", "approver" or "other"; in a document a user id, 0 for the patient. */
  fieldForUser: Id;
  /** In a template: the other signer is the delegated staff, not the recipient. */
  associate: boolean;
  associateUser: boolean;
  pendingApproveUser: boolean;
  mandatory: boolean;
  group: boolean;
  groupName: string;
  groupColor: string;
  checkboxLabel: boolean;
  checkBoxPaletteLabel: string;
  textFieldActAs: string;
  textPlaceholder: string;
  fieldorder: number;
  signatureDocumentPageNumber: number;
  horizontalSpaceLeft: number;
  verticalSpaceTop: number;
  signaturePaletteWidth: number;
  signaturePaletteHeight: number;
  fontSize: string;
  signature: StoredSignature | string | boolean | null;
  signaturePaletteLock: number;
}

/** Which signatures get a stamp. For `associate` 2 is the date, 3 the name and 4 both. */
export interface DateWithSign {
  sender: boolean;
  recipient: boolean;
  patient: boolean;
  associate: number;
}

/** What a request tells of its type. */
export interface TypeOfRequest {
  id: number;
  name: string;
  obtainSignature: boolean;
  allowRecipientRoles: boolean;
  /** Delegated staff have to be chosen, and sign. */
  allowAssociateRoles: boolean;
  allowPersonalSignature: boolean;
  /** The sender approves after everybody has signed. */
  allowPendingApproveSignature: boolean;
  /** The folder that finished documents are copied into, without multi-site. */
  fromFilingCenter: string;
  fileNameFormatText: string;
  fileSavingFormatText: string;
  enableApplessWorkflow: boolean;
  applessDevices: string;
  dateWithSign: DateWithSign;
  checkboxImageBehavior: number;
  checkBoxGroupAllowed: boolean;
  checkBoxAreMandatory: number;
  checkBoxGroupAreMandatory: number;
  editablePrePopulatedFields: boolean;
  patientInformationExchange: string;
  documentpageSize: string;
  allowDesignView: boolean;
}

/** A kind of document, as the sender picks it. Its flags steer every later step. */
export interface SignatureRequestType extends TypeOfRequest {
  /** The folder that existing files are offered from. */
  toFilingCenter: string;
  tagGuid: string;
  tagTypeId: number;
  allowAssociatePatient: boolean;
  allowRecipientUsers: boolean;
  /** This and the next three are ids joined by commas. */
  signatureByRoles: string;
  associateUserSignatureByRoles: string;
  notifyOnSubmitSignatureUsers: string;
  notifyOnSubmitSignatureRoles: string;
  maxSignatoriesAllowed: number;
  sendDocumentWithoutSignature: boolean;
  allowFileNameEditing: boolean;
  allowArchiveSignature: boolean;
  /** The sender may name further people who get the finished document. */
  sendCompletedDocument: boolean;
  signaturepaletteAllowed: boolean;
  textBoxpaletteAllowed: boolean;
  checkBoxpaletteAllowed: boolean;
  signatureAreMandatory: number;
  textBoxAreMandatory: number;
  multipleCheckBoxAllowed: boolean;
  signatureImageInfo: unknown;
  signaturePalette: SavedField[];
  fromCrud: boolean;
}

/** A `userId` of 0 means that the request has no such signer. */
export interface Signer {
  userId: Id;
  displayName: string;
  firstName?: string;
  lastName?: string;
}

export interface RequestDocument {
  /** The stored name, which is part of the URLs of the page images and of the PDF. */
  displayText: string;
  pageCount: number;
  /** Only of a request that was loaded by itself. */
  signaturePalette?: SavedField[];
  associatePatient: string;
  associatePatientDetails: { id: Id; displayName: string } | null;
  associatePatientFirstName: string;
  associatePatientLastName: string;
  associateUser: string;
}

export interface SignatureRequest {
  id: number;
  displayText: { text: string; document?: string | null };
  signatureStatus: string;
  owner: string;
  ownerId: Id;
  senderTenant: Id;
  /** Seconds since the epoch. */
  createdOn: number;
  signedOn: number | null;
  signatureByUsers: Signer;
  associateSignatureByUsers: Signer;
  associateSignatureProcess: boolean;
  associatedP: number;
  associatedU: number;
  notifyOnSubmitSignatureUsers: string;
  notifyOnSubmitSignatureRoles: string;
  archivedUsers: string;
  accountLevelArchived: boolean;
  archivedOn: number | null;
  cancelledUsers?: string;
  cancelledOn?: number | null;
  isRead: boolean;
  document: RequestDocument;
  type: TypeOfRequest;
  downloadUrl: string;
  /** A record, or JSON text that may be encoded more than once. */
  exchangeData?: unknown;
  /** `PrepopulationInformation` as JSON text. */
  prepopulationData?: string;
  caregiverAssociatePatient: number;
  confirmSaveSignToProfile?: boolean;
  sendDocumentWithoutSignature: boolean;
  siteId: number;
  siteName: string;
  admissionId?: string;
  admissionName?: string;
}

/** The sizes of fields in the design view. */
export interface FieldSizes {
  width: number;
  height: number;
  signwidth: number;
  signheight: number;
  minWidth: number;
  minHeight: number;
  maxWidthForText: number;
  maxHeightForText: number;
}

/** The answer to an upload. */
export interface DocDeliveryDetails {
  gqlResp?: SignatureRequest;
  gqlError?: string;
  msg?: string;
  location?: FieldSizes;
}

/** What a person can be reached by: 1 once it has been verified. */
export interface Verification {
  mobileVerified?: Id;
  emailVerified?: Id;
}

export interface ChosenContact {
  id: Id;
  cmisid?: Id;
  username?: string;
  displayName?: string;
  relation?: string;
  roleId?: Id;
  tenantId?: Id;
  countryCode?: string;
  /** Whether the contact has one. */
  password?: unknown;
  patientDisplayName?: string;
  patientDob?: string;
  patientMrn?: string;
}

export interface ChosenCaregiver {
  id?: Id;
  userId?: Id;
  tenantId?: Id;
  displayName?: string;
  firstName?: string;
  lastName?: string;
  userName?: string;
  dateOfBirth?: string;
  dob?: string;
  gender?: string;
  mobile?: string;
}

/** What the add-patient screen tells of a patient whom it has just created. */
export interface CreatedPatientDetails {
  userid?: Id;
  userType?: Id;
  mrn?: string;
  dob?: string;
  passwordStatus?: string | boolean;
  siteIds?: Id;
}

/**
 * A recipient, patient or delegated staff member. The recipient search writes its names in camel
 * case, the patient list in lower case.
 */
export interface ChosenPerson {
  id?: Id;
  userId?: Id;
  userid?: Id;
  cmisId?: Id;
  displayName?: string;
  displayname?: string;
  firstName?: string;
  firstname?: string;
  lastName?: string;
  lastname?: string;
  /** The chooser's ready text. */
  displayText?: string;
  userName?: string;
  email?: string;
  mobile?: string;
  gender?: string;
  dateOfBirth?: string;
  dob?: string;
  IdentityValue?: string;
  patientIdentity?: { IdentityValue?: string } | null;
  /** The user group. */
  role?: Id;
  siteId?: Id;
  /** In its place, joined by commas, of a patient whom the add-patient screen has found. */
  siteIds?: Id;
  sitename?: string;
  site_name?: string;
  siteRegistrationId?: string;
  isVirtual?: boolean;
  passwordStatus?: string | boolean;
  userEMverification?: Verification | null;
  patientAdmissionId?: string;
  careGiver?: ChosenCaregiver | null;
  alternateContacts?: ChosenContact[] | null;
  /** The contact who was chosen to act for this patient. */
  alternate?: ChosenContact;
  createdPatientDetails?: CreatedPatientDetails;
  // Once a contact has taken the patient's place as the recipient:
  isAlternate?: boolean;
  altPatientid?: Id;
  altPatientFirstName?: string;
  altPatientLastName?: string;
  altPatientName?: string;
  altPatientDob?: string;
  altPatientMobile?: string;
  altPatientEmail?: string;
  countryCode?: string;
  relation?: string;
}

/** What the sender has chosen for a new request. */
export interface RequestChoices {
  allowPersonalSignature: boolean;
  documentName: string;
  recipient?: ChosenPerson;
  patient?: ChosenPerson;
  associate?: ChosenPerson;
  patientAdmissionId?: string;
}

/** What fills the fields that stand for the patient's name, number or birth date. */
export interface PrepopulationInformation {
  patientMrn: string;
  patientGuid: string;
  patient: ChosenPerson;
}

/** The router state of the select-document page. */
export interface SelectDocumentState {
  folder: { id: number; name: string; doctype: SignatureRequestType };
}

/** The router state of the design view. */
export interface DesignViewState {
  folder: {
    document: SignatureRequest;
    senderTenant: Id;
    selectedFileDetails: {
      documentDisplayText: string;
      originalFileName?: string;
      isFileFromGallery: boolean;
    };
    recipientDetails?: ChosenPerson;
    data: RequestChoices;
    docDeliveryDetails: DocDeliveryDetails;
    vorabelInteractionChannnel: string;
    /** The associated patient in the words of the form: others may have the same name. */
    patientText?: string;
  };
  /** In a partner's flow the type itself. */
  selectDocument: SelectDocumentState | SignatureRequestType;
}
