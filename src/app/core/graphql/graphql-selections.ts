/** Fields that several documents ask for alike. */

/** A saved field of a document. Its value is a text, a switch or a stored picture. */
const signatureField = `
  id
  paletteType
  fieldForUser
  associate
  associateUser
  pendingApproveUser
  mandatory
  group
  groupName
  groupColor
  checkboxLabel
  checkBoxPaletteLabel
  textFieldActAs
  textPlaceholder
  fieldorder
  signatureDocumentPageNumber
  horizontalSpaceLeft
  verticalSpaceTop
  signaturePaletteWidth
  signaturePaletteHeight
  fontSize
  signature
  signaturePaletteLock
`;

const typeOfRequest = `
  id
  name
  obtainSignature
  allowRecipientRoles
  allowAssociateRoles
  allowPersonalSignature
  allowPendingApproveSignature
  fromFilingCenter
  fileNameFormatText
  fileSavingFormatText
  enableApplessWorkflow
  applessDevices
  dateWithSign { sender recipient patient associate }
  checkboxImageBehavior
  checkBoxGroupAllowed
  checkBoxAreMandatory
  checkBoxGroupAreMandatory
  editablePrePopulatedFields
  patientInformationExchange
  documentpageSize
  allowDesignView
`;

/** A type as the sender picks it, with the rules of every later step. */
export const documentType = `
  ${typeOfRequest}
  toFilingCenter
  tagGuid
  tagTypeId
  allowAssociatePatient
  allowRecipientUsers
  signatureByRoles
  associateUserSignatureByRoles
  maxSignatoriesAllowed
  notifyOnSubmitSignatureUsers
  notifyOnSubmitSignatureRoles
  sendDocumentWithoutSignature
  allowFileNameEditing
  allowArchiveSignature
  sendCompletedDocument
  signaturepaletteAllowed
  textBoxpaletteAllowed
  checkBoxpaletteAllowed
  signatureAreMandatory
  textBoxAreMandatory
  multipleCheckBoxAllowed
  signatureImageInfo
  signaturePalette { ${signatureField} }
  fromCrud
`;

/** A row of a worklist. */
export const documentRow = `
  id
  displayText { text document }
  documentName
  signatureStatus
  owner
  ownerId
  sender
  senderTenant
  tenantDetails { senderTenant }
  createdOn
  signedOn
  signatureByUsers { userId displayName firstName lastName }
  associateSignatureByUsers { userId displayName }
  associateSignatureProcess
  associatedP
  associatedU
  notifyOnSubmitSignatureUsers
  notifyOnSubmitSignatureRoles
  archivedUsers
  accountLevelArchived
  archivedOn
  isRead
  document {
    displayText
    pageCount
    associatePatient
    associatePatientDetails { id displayName }
    associatePatientFirstName
    associatePatientLastName
    associateUser
  }
  type { ${typeOfRequest} }
  downloadUrl
  caregiverAssociatePatient
  sendDocumentWithoutSignature
  siteId
  siteName
`;

/** What only the opened document needs: its fields and what fills them. */
export const documentContent = `
  document { signaturePalette { ${signatureField} } }
  exchangeData
  prepopulationData
  confirmSaveSignToProfile
`;

/** Tenants with several admissions a patient say which one a document belongs to. */
export function admissionOf(multiAdmissions: boolean): string {
  return multiAdmissions ? 'admissionId admissionName' : '';
}
