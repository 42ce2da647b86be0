/*
 * Turns a wanted field and its box on the screen into a complete field in document measures, and
 * tells whether the sender decides if it is mandatory. A checkbox over the limit is refused first;
 * after that a single number from mandatoryRule settles both answers. Nothing is added to the
 * placed fields, so storing the result is up to the caller.
 */
import {
  SignatureConstants,
  signatureDocumentPalette,
} from '../../core/constants/signature-constants';
import { generateUniqueId } from '../../core/helpers/ids';
import type { SignatureRequestType } from '../../document-center';
import { getDocumentWidthAndHeight, onPage, type Box, type ShownImage } from '../fields/geometry';
import { paletteField, type Fields, type SignaturePaletteField } from '../fields/palette-field';
import type { DocumentSigner } from './signers';

const { senderChoice, optionalValue, checkboxGroupValidationBehavior } = SignatureConstants;

export interface WantedField {
  paletteType: SignaturePaletteField['paletteType'];
  checkboxLabel?: boolean;
  groupName?: string;
}

export interface Placement {
  type: SignatureRequestType;
  signer?: DocumentSigner;
  page: number;
  /** On the screen. */
  box: Box;
  image: ShownImage;
}

/** A new field, and whether the sender decides if it is mandatory; nothing for one too many. */
export function createPaletteButton(
  { paletteType, checkboxLabel = false, groupName = '' }: WantedField,
  { type, signer, page, box, image }: Placement,
  placed: Fields,
): { field: SignaturePaletteField; isSenderChoice: boolean } | undefined {
  const isCheckbox = paletteType === 'Checkbox';
  const hasCheckbox = placed.some((field) => field.paletteType === 'Checkbox');
  // The caller must pass the fields of all pages, since the limit is not per page.
  if (isCheckbox && hasCheckbox && !type.multipleCheckBoxAllowed) return undefined;

  // A name of blanks only makes no group, and the field then gets an empty groupName.
  const group = groupName.trim() !== '';
  const rule = mandatoryRule(paletteType, group, type);
  // Set before onPage, so the box is fitted to the page with the height it will really have.
  const height = isCheckbox ? signatureDocumentPalette.checkboxHeight : box.height;
  const field = paletteField({
    id: generateUniqueId(),
    paletteType,
    page,
    box: getDocumentWidthAndHeight(onPage({ ...box, height }, image), false, image),
    userId: signer?.id ?? null,
    pendingApproveUser: Boolean(type.allowPendingApproveSignature && signer?.pendingApproveUser),
    mandatory: rule !== optionalValue,
    group,
    groupName: group ? groupName : '',
    checkboxLabel: isCheckbox && checkboxLabel,
  });
  // A field left to the sender's choice starts out mandatory, because its rule differs from
  // optionalValue.
  return { field, isSenderChoice: rule === senderChoice };
}

function mandatoryRule(
  paletteType: WantedField['paletteType'],
  isGrouped: boolean,
  type: SignatureRequestType,
): number {
  // A missing setting becomes NaN, which equals no constant, so the field is mandatory and the
  // sender isn't asked.
  if (paletteType === 'Sign') return Number(type.signatureAreMandatory);
  if (paletteType === 'Text') return Number(type.textBoxAreMandatory);
  const { mandatoryValue } = SignatureConstants;
  const single = Number(type.checkBoxAreMandatory);
  if (!isGrouped) return single;
  // Without group rules, a grouped checkbox keeps the sender's choice but is otherwise mandatory,
  // even where a single one would be optional.
  if (!type.checkBoxGroupAllowed) return single === senderChoice ? single : mandatoryValue;
  return Number(type.checkBoxGroupAreMandatory) === checkboxGroupValidationBehavior.allRequiredValue
    ? mandatoryValue
    : optionalValue;
}
