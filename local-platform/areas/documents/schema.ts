/** The types that every query and mutation about signature requests shares. */
export const requestSchema = `
  scalar Any
  type SavedField {
    id: Int
    paletteType: String
    fieldForUser: Any
    associate: Boolean
    associateUser: Boolean
    pendingApproveUser: Boolean
    mandatory: Boolean
    group: Boolean
    groupName: String
    groupColor: String
    checkboxLabel: Boolean
    checkBoxPaletteLabel: String
    textFieldActAs: String
    textPlaceholder: String
    fieldorder: Int
    signatureDocumentPageNumber: Int
    horizontalSpaceLeft: Float
    verticalSpaceTop: Float
    signaturePaletteWidth: Float
    signaturePaletteHeight: Float
    fontSize: String
    signature: Any
    signaturePaletteLock: Int
  }
  type DateWithSign { sender: Boolean, recipient: Boolean, patient: Boolean, associate: Int }
  type SignatureRequestType {
    id: Int
    name: String
    fileNameFormatText: String
    fileSavingFormatText: String
    toFilingCenter: String
    fromFilingCenter: String
    tagGuid: String
    tagTypeId: Int
    obtainSignature: Boolean
    allowRecipientRoles: Boolean
    allowAssociateRoles: Boolean
    allowAssociatePatient: Boolean
    allowPersonalSignature: Boolean
    allowPendingApproveSignature: Boolean
    allowRecipientUsers: Boolean
    signatureByRoles: String
    associateUserSignatureByRoles: String
    maxSignatoriesAllowed: Int
    notifyOnSubmitSignatureUsers: String
    notifyOnSubmitSignatureRoles: String
    sendDocumentWithoutSignature: Boolean
    sendCompletedDocument: Boolean
    allowFileNameEditing: Boolean
    allowArchiveSignature: Boolean
    enableApplessWorkflow: Boolean
    applessDevices: String
    signaturepaletteAllowed: Boolean
    textBoxpaletteAllowed: Boolean
    checkBoxpaletteAllowed: Boolean
    signatureAreMandatory: Int
    textBoxAreMandatory: Int
    checkBoxAreMandatory: Int
    checkBoxGroupAllowed: Boolean
    checkBoxGroupAreMandatory: Int
    multipleCheckBoxAllowed: Boolean
    checkboxImageBehavior: Int
    dateWithSign: DateWithSign
    signatureImageInfo: Any
    signaturePalette: [SavedField]
    editablePrePopulatedFields: Boolean
    patientInformationExchange: String
    documentpageSize: String
    allowDesignView: Boolean
    fromCrud: Boolean
  }
  type RequestName { text: String, document: String }
  type RequestTenant { senderTenant: Int }
  type RequestSigner { userId: Int, displayName: String, firstName: String, lastName: String }
  type RequestPatient { id: Int, displayName: String }
  type RequestDocument {
    displayText: String
    pageCount: Int
    signaturePalette: [SavedField]
    associatePatient: String
    associatePatientDetails: RequestPatient
    associatePatientFirstName: String
    associatePatientLastName: String
    associateUser: String
  }
  type SignatureRequest {
    id: Int
    displayText: RequestName
    documentName: String
    signatureStatus: String
    owner: String
    ownerId: Int
    sender: String
    senderTenant: Int
    tenantDetails: RequestTenant
    createdOn: Float
    signedOn: Float
    signatureByUsers: RequestSigner
    associateSignatureByUsers: RequestSigner
    associateSignatureProcess: Boolean
    associatedP: Int
    associatedU: Int
    notifyOnSubmitSignatureUsers: String
    notifyOnSubmitSignatureRoles: String
    archivedUsers: String
    accountLevelArchived: Boolean
    archivedOn: Float
    cancelledUsers: String
    cancelledOn: Float
    isRead: Boolean
    document: RequestDocument
    type: SignatureRequestType
    downloadUrl: String
    exchangeData: String
    prepopulationData: String
    caregiverAssociatePatient: Int
    confirmSaveSignToProfile: Boolean
    sendDocumentWithoutSignature: Boolean
    siteId: Int
    siteName: String
    admissionId: String
    admissionName: String
  }
`;
