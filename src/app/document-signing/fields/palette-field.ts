import { SignatureConstants } from '../../core/constants/signature-constants';
import type { SavedField, StoredSignature } from '../../document-center';
import type { Box } from './geometry';

/** What a field's frame tells of it. */
export type FieldFrame = 'toBeSigned' | 'optional' | 'signed' | 'ticked';

/** One signature box, text box or checkbox on one page, while it is placed or filled. */
export interface SignaturePaletteField {
  id: string;
  paletteType: SavedField['paletteType'];
  page: number;
  /** In pixels of the page image. Where it is drawn follows from this and the image as shown. */
  box: Box;
  /** Which limits its size on the screen has. */
  origin: 'hand' | 'template' | 'received';
  /** The signer: 0 for the patient who signs on the sender's device, null for nobody. */
  userId: number | null;
  associate: boolean;
  pendingApproveUser: boolean;
  mandatory: boolean;
  fieldorder: number;
  group: boolean;
  groupName: string;
  groupColor: string;
  checkboxLabel: boolean;
  /** With line feeds. */
  checkboxLabelValue: string;
  textFieldActAs: string;
  textPlaceholder: string;
  /** The value: a PNG data URL, a text broken into lines, a tick, or what the server holds. */
  signature: string | boolean | StoredSignature;
  /** The text or label as it was typed, without the breaks that its box adds. */
  typed: string;
  /** Filled or visited. */
  view: boolean;
  /** The person at this device has to fill it. */
  mySignNeed: boolean;
  signaturePaletteLock: number;
  /** Prefilled, and not the patient's to change. */
  isDisableForPatient: boolean;
  frame: FieldFrame;
  setCursor?: string;
}

export type Fields = readonly SignaturePaletteField[];

export function paletteField(values: Partial<SignaturePaletteField>): SignaturePaletteField {
  return {
    id: '',
    paletteType: 'Sign',
    page: 1,
    box: { left: 0, top: 0, width: 0, height: 0 },
    origin: 'hand',
    userId: null,
    associate: false,
    pendingApproveUser: false,
    mandatory: true,
    fieldorder: 0,
    group: false,
    groupName: '',
    groupColor: '',
    checkboxLabel: false,
    checkboxLabelValue: '',
    textFieldActAs: '',
    textPlaceholder: '',
    signature: false,
    typed: '',
    view: false,
    mySignNeed: false,
    signaturePaletteLock: SignatureConstants.paletteLockZero,
    isDisableForPatient: false,
    frame: 'toBeSigned',
    ...values,
  };
}

/** What the fields of a template and of a sent document have in common. */
export function fromSavedField(saved: SavedField): SignaturePaletteField {
  const checkboxLabel = saved.paletteType === 'Checkbox' && Boolean(saved.checkboxLabel);
  const label = checkboxLabel ? (saved.checkBoxPaletteLabel ?? '') : '';
  return paletteField({
    id: String(saved.id),
    paletteType: saved.paletteType,
    page: Number(saved.signatureDocumentPageNumber),
    box: {
      left: Number(saved.horizontalSpaceLeft),
      top: Number(saved.verticalSpaceTop),
      width: Number(saved.signaturePaletteWidth),
      height: Number(saved.signaturePaletteHeight),
    },
    pendingApproveUser: Boolean(saved.pendingApproveUser),
    mandatory: Boolean(saved.mandatory),
    fieldorder: Number(saved.fieldorder) || 0,
    group: Boolean(saved.group),
    groupName: saved.groupName ?? '',
    groupColor: saved.groupColor ?? '',
    checkboxLabel,
    checkboxLabelValue: label.replace(SignatureConstants.checkboxPaletteRegex, '\n'),
    textFieldActAs: saved.textFieldActAs ?? '',
    textPlaceholder: saved.textPlaceholder ?? '',
  });
}

export function isLocked({ signaturePaletteLock }: SignaturePaletteField): boolean {
  return signaturePaletteLock === SignatureConstants.paletteLock;
}

export function isFillable(field: SignaturePaletteField): boolean {
  return field.mySignNeed && !isLocked(field) && !field.isDisableForPatient;
}

export function isGroupBox({ paletteType, group }: SignaturePaletteField): boolean {
  return paletteType === 'Checkbox' && group;
}

export function isBareCheckbox({ paletteType, checkboxLabel }: SignaturePaletteField): boolean {
  return paletteType === 'Checkbox' && !checkboxLabel;
}

export function storedValue({ signature }: SignaturePaletteField): StoredSignature | undefined {
  return typeof signature === 'object' ? signature : undefined;
}

/** The same object when nothing differs, so that its box is not drawn again. */
export function changed(
  field: SignaturePaletteField,
  change: Partial<SignaturePaletteField>,
): SignaturePaletteField {
  const keys = Object.keys(change) as (keyof SignaturePaletteField)[];
  return keys.every((key) => field[key] === change[key]) ? field : { ...field, ...change };
}

export function withChange(
  fields: Fields,
  id: string,
  change: Partial<SignaturePaletteField>,
): Fields {
  return fields.map((field) => (field.id === id ? changed(field, change) : field));
}
