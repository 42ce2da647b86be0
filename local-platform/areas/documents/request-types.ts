/*
 * Builds the request types that documents are made from, and the saved fields that a type can hold
 * in its `signaturePalette`. Both builders lay the caller's values over a full set of defaults, so
 * a caller names only what differs. A type is added to the world's list, while a saved field is
 * just returned for the caller to place.
 */
import type { SavedField, SignatureRequestType } from '../../../src/app/document-center/records';
import { added } from '../../world/builders';
import type { World } from '../../world/world';

/**
 * This extends the type only; it creates no array at run time.
 */
declare module '../../world/world' {
  interface World {
    /**
     * The first entry matters: `addSignatureRequest` and `addFolderFile` read it for their
     * defaults even when the caller names a type, so one type must exist before either is called.
     */
    requestTypes: SignatureRequestType[];
  }
}

/** By default a type that a patient signs as its recipient, with every kind of field. */
export function addRequestType(
  world: World,
  fields: Partial<SignatureRequestType> = {},
): SignatureRequestType {
  // Settled first, since the default name and tag are built from it: id 7 gives `Document 7` and
  // `tag-7`. A new id is drawn only if the caller gives none.
  const { id = world.nextId() } = fields;
  return added(world.requestTypes, {
    id,
    name: `Document ${id}`,
    fileNameFormatText: '{documentName}',
    fileSavingFormatText: '{tagName}-{lastName}-{ESI}-{date}',
    toFilingCenter: 'to-sign',
    fromFilingCenter: 'signed',
    tagGuid: `tag-${id}`,
    tagTypeId: 0,
    obtainSignature: false,
    allowRecipientRoles: true,
    allowAssociateRoles: false,
    allowAssociatePatient: false,
    allowPersonalSignature: false,
    allowPendingApproveSignature: false,
    allowRecipientUsers: false,
    signatureByRoles: '3',
    associateUserSignatureByRoles: '',
    maxSignatoriesAllowed: 1,
    notifyOnSubmitSignatureUsers: '',
    notifyOnSubmitSignatureRoles: '',
    sendDocumentWithoutSignature: false,
    sendCompletedDocument: false,
    allowFileNameEditing: true,
    allowArchiveSignature: false,
    enableApplessWorkflow: false,
    applessDevices: '',
    signaturepaletteAllowed: true,
    textBoxpaletteAllowed: true,
    checkBoxpaletteAllowed: true,
    signatureAreMandatory: 1,
    textBoxAreMandatory: 1,
    checkBoxAreMandatory: 3,
    checkBoxGroupAllowed: false,
    checkBoxGroupAreMandatory: 4,
    multipleCheckBoxAllowed: true,
    checkboxImageBehavior: 1,
    dateWithSign: { sender: false, recipient: false, patient: false, associate: 0 },
    signatureImageInfo: null,
    signaturePalette: [],
    editablePrePopulatedFields: false,
    patientInformationExchange: 'mrn',
    documentpageSize: 'Letter',
    allowDesignView: true,
    fromCrud: false,
    ...fields,
  });
}

/** By default a mandatory signature on the line at the foot of a demo document's first page. */
export function savedField(fields: Partial<SavedField> & Pick<SavedField, 'id'>): SavedField {
  // Positions are pixels of the page image, not points of the PDF. A Letter page of 612 by 792
  // points is drawn 1700 by 2200 pixels, so this field spans 200 to 620 across and 1690 to 1790
  // down. `fieldForUser` holds a word here, whereas a field placed on a request needs a user's id.
  return {
    paletteType: 'Sign',
    fieldForUser: 'other',
    associate: false,
    associateUser: false,
    pendingApproveUser: false,
    mandatory: true,
    group: false,
    groupName: '',
    groupColor: '',
    checkboxLabel: true,
    checkBoxPaletteLabel: '',
    textFieldActAs: 'Text',
    textPlaceholder: 'Text',
    fieldorder: 0,
    signatureDocumentPageNumber: 1,
    horizontalSpaceLeft: 200,
    verticalSpaceTop: 1690,
    signaturePaletteWidth: 420,
    signaturePaletteHeight: 100,
    fontSize: '14px',
    signature: '',
    signaturePaletteLock: 0,
    ...fields,
  };
}
