/*
 * Flattens a field into the record to be sent, using two scales. Positions and the
 * signaturePalette sizes come from the field's own box, while the font size and the rounded width
 * are measured on the box as drawn on the screen.
 */
import { AppConstants } from '../../core/constants/app-constants';
import {
  SignatureConstants,
  signatureDocumentPalette,
} from '../../core/constants/signature-constants';
import { getFontSize, screenBox, type ShownImage } from '../fields/geometry';
import { isBareCheckbox, type SignaturePaletteField } from '../fields/palette-field';
import { wireValue, withBreakTags } from '../fields/wire-value';
import type { SignaturePaletteInput } from '../wire.records';

const { setFitHeightWidthForCheckbox: side, leftAlignmentAfterFillData } = signatureDocumentPalette;
const { textValue } = SignatureConstants.paletteType;

export function paletteInput(
  field: SignaturePaletteField,
  senderId: number,
  image: ShownImage,
): SignaturePaletteInput {
  const drawn = screenBox(field, image);
  const isBare = isBareCheckbox(field);
  // A bare checkbox goes out as a fixed square, whatever size its box has; its position still
  // comes from the box.
  const { width, height } = isBare ? { width: side, height: side } : field.box;
  // A value goes out only for the sender's own fields; for anyone else signature is empty. A
  // userId of null or 0 becomes an empty fieldForUser.
  return {
    fontSize: getFontSize(drawn.height, image) + AppConstants.pixel,
    fieldorder: field.fieldorder,
    textFieldActAs: field.textFieldActAs || textValue,
    textPlaceholder: field.textPlaceholder || textValue,
    mandatory: field.mandatory,
    pendingApproveUser: field.pendingApproveUser,
    checkboxLabel: !isBare,
    checkBoxPaletteLabel: withBreakTags(field.checkboxLabelValue),
    associate: field.associate,
    fieldForUser: field.userId || '',
    signature: field.userId === senderId ? wireValue(field) : '',
    signatureDocumentPageNumber: field.page,
    signaturePaletteWidth: width,
    width: Math.round(drawn.width) + AppConstants.pixel,
    signaturePaletteHeight: height,
    horizontalSpaceLeft: field.box.left + leftAlignmentAfterFillData,
    verticalSpaceTop: field.box.top,
    paletteType: field.paletteType,
    group: field.group,
    groupColor: field.groupColor,
    groupName: field.groupName,
  };
}
