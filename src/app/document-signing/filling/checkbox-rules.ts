/*
 * Works out what a click on a checkbox does to the list of fields and gives the outcome as a new
 * list. A box outside a group that needs a choice changes alone; inside one, the click also
 * settles the ticks, frames and mandatory marks of its siblings. Settings go through Number before
 * they are compared, so numeric strings work too.
 */
import { SignatureConstants } from '../../core/constants/signature-constants';
import type { TypeOfRequest } from '../../document-center';
import {
  changed,
  isFillable,
  isGroupBox,
  type Fields,
  type SignaturePaletteField,
} from '../fields/palette-field';

export type CheckboxRules = Pick<
  TypeOfRequest,
  'checkBoxGroupAllowed' | 'checkBoxGroupAreMandatory' | 'checkBoxAreMandatory'
>;

const { exactlyOneRequiredValue, atleastOneRequiredValue } =
  SignatureConstants.checkboxGroupValidationBehavior;

/** Whether each group needs a ticked box. */
export function needsChoice(type: Pick<CheckboxRules, 'checkBoxGroupAreMandatory'>): boolean {
  const rule = Number(type.checkBoxGroupAreMandatory);
  return rule === exactlyOneRequiredValue || rule === atleastOneRequiredValue;
}

/**
 * A group counts as checked once one of its boxes holds a value, fillable here or not; with no
 * group boxes the answer is true.
 */
export function isEveryGroupChecked(fields: Fields): boolean {
  const boxes = fields.filter(isGroupBox);
  const checked = new Set(boxes.filter((box) => box.signature).map((box) => box.groupName));
  return boxes.every((box) => checked.has(box.groupName));
}

/** The fields after a click. A group is kept open by a mandatory box that is not ticked. */
export function afterCheckboxClick(
  fields: Fields,
  id: string,
  isChecked: boolean,
  type: CheckboxRules,
): Fields {
  const clicked = fields.find((field) => field.id === id);
  if (!clicked) return fields;
  const own: Partial<SignaturePaletteField> = {
    signature: isChecked,
    view: true,
    frame: !isChecked && clicked.mandatory ? 'toBeSigned' : 'ticked',
  };

  if (!clicked.group || !needsChoice(type)) {
    const isSingle = !clicked.group || !type.checkBoxGroupAllowed;
    if (isSingle && Number(type.checkBoxAreMandatory) === SignatureConstants.mandatoryValue) {
      own.mandatory = isChecked;
    }
    return fields.map((field) => (field === clicked ? changed(field, own) : field));
  }

  const isExclusive = Number(type.checkBoxGroupAreMandatory) === exactlyOneRequiredValue;
  // Locked boxes and those this person need not fill are left out, so they are neither cleared nor
  // counted as the group's choice.
  const isSibling = (field: SignaturePaletteField) =>
    field !== clicked &&
    isGroupBox(field) &&
    isFillable(field) &&
    field.groupName === clicked.groupName;
  const isMet =
    isChecked || (!isExclusive && fields.some((field) => isSibling(field) && field.signature));
  const frame = isMet ? 'signed' : 'toBeSigned';
  return fields.map((field) => {
    if (field === clicked) {
      // With "at least one" and boxes A and B ticked, unticking A leaves the rule met and A
      // optional; unticking B as well makes B mandatory while A stays optional.
      const mandatory = isChecked || !isMet;
      return changed(field, { ...own, mandatory, frame: isChecked ? 'ticked' : frame });
    }
    if (!isSibling(field)) return field;
    // In an exclusive group the siblings lose their ticks whichever way the box was clicked.
    const signature = !isExclusive && field.signature;
    return changed(field, { signature, view: true, mandatory: isExclusive && !isMet, frame });
  });
}
