/*
 * Turns the saved fields of a request type's template into fields of the current design, and fills
 * text fields with what is known of the patient. signerOf() maps the role stored with a field to a
 * user id; a field whose role nobody holds in this design is dropped. prepopulateData() does the
 * filling for a single existing field from a partner's launch.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { SignatureConstants } from '../../core/constants/signature-constants';
import { generateUniqueId } from '../../core/helpers/ids';
import type { SavedField } from '../../document-center';
import { fromSavedField, type SignaturePaletteField } from '../fields/palette-field';
import { exchangesGuid, getPrepopulatedValue, type PrefillData } from '../fields/prefill';
import type { Design } from './signers';

/** The fields of the type's template that have a signer and a page in this document. */
export function bindPaletteDetailsFromTag(
  design: Design,
  pageCount: number,
  prefill: PrefillData,
): SignaturePaletteField[] {
  const template = design.type.signaturePalette ?? [];
  // The first entry stands for the whole template: if it has no paletteType, no field is taken.
  if (!template[0]?.paletteType) return [];
  const rules = { usesGuid: exchangesGuid(design.type), isTemplate: true };
  return template.flatMap((saved, index) => {
    const userId = signerOf(saved, design);
    const field = fromSavedField(saved);
    // The comparison must be with undefined, since 0 is the valid id of the patient.
    if (userId === undefined || field.page > pageCount) return [];
    // The sender's own text fields start empty.
    const isPrefilled = field.paletteType === 'Text' && userId !== design.senderId;
    const value = isPrefilled ? getPrepopulatedValue(field.textFieldActAs, prefill, rules) : '';
    return {
      ...field,
      id: `${index}_${generateUniqueId()}`,
      origin: 'template',
      userId,
      associate: Boolean(saved.associate),
      signature: value,
      typed: value || field.checkboxLabelValue,
      view: value !== '',
    };
  });
}

function signerOf({ fieldForUser, associate }: SavedField, design: Design): number | undefined {
  const { type, senderId } = design;
  switch (fieldForUser) {
    case SignatureConstants.selfValue:
      // The type must permit the sender's signature and he must have chosen to sign.
      return type.allowPersonalSignature && design.allowPersonalSignature ? senderId : undefined;
    case SignatureConstants.approverValue:
      return type.allowPendingApproveSignature ? senderId : undefined;
    case AppConstants.patientValue:
      return 0;
    case AppConstants.otherValue:
      // An unchosen person gives NaN, which turns into undefined and so drops the field.
      return Number((associate ? design.associate : design.recipient)?.id) || undefined;
    default:
      return undefined;
  }
}

/** What a partner's launch tells of the patient goes into a text field that stands for it. */
export function prepopulateData(
  field: SignaturePaletteField,
  { type }: Design,
  launch: PrefillData,
): SignaturePaletteField {
  if (field.paletteType !== 'Text' || !launch.patientMrn?.trim()) return field;
  const rules = { usesGuid: exchangesGuid(type) };
  const value = getPrepopulatedValue(field.textFieldActAs, launch, rules);
  // Without a value the same object comes back, otherwise a changed copy.
  return value ? { ...field, signature: value, typed: value } : field;
}
