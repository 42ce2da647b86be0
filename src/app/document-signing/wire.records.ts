// What the app sends about fields. The local platform reads these types too.

/** In pixels of the page image. */
interface FieldPlace {
  paletteType: 'Sign' | 'Text' | 'Checkbox';
  checkboxLabel: boolean;
  checkBoxPaletteLabel: string;
  signatureDocumentPageNumber: number;
  horizontalSpaceLeft: number;
  verticalSpaceTop: number;
  signaturePaletteWidth: number;
  signaturePaletteHeight: number;
}

/** A field that the sender has placed. */
export interface SignaturePaletteInput extends FieldPlace {
  /** Empty for the patient who signs on the sender's device. */
  fieldForUser: number | '';
  associate: boolean;
  pendingApproveUser: boolean;
  mandatory: boolean;
  group: boolean;
  groupName: string;
  groupColor: string;
  textFieldActAs: string;
  textPlaceholder: string;
  fieldorder: number;
  /** These two as drawn on the sender's screen. */
  fontSize: string;
  width: string;
  /** Only the sender's own fields have a value yet. */
  signature: string;
}

/** A field that a signer has filled. */
export interface SignatureDataInput extends FieldPlace {
  snapAndSignApprove: boolean;
  /** The field's id, not the document's. */
  documentId: number;
  signature: string;
}

export interface ReminderSettings {
  documentId: number | string;
  docId: number | string;
  message: string;
  [setting: string]: unknown;
}
