/*
 * Pairs a border colour with a shadow for each state of a field's frame. The Record type makes the
 * compiler demand an entry for every FieldFrame, so a new state cannot go without a style. A
 * ticked field has the border of a signed one but the shadow of an optional one.
 */
import { SignatureConstants } from '../../core/constants/signature-constants';
import type { FieldFrame } from './palette-field';

export interface FrameStyle {
  border: string;
  boxShadow?: string;
}

const colours = SignatureConstants.backgroundColor;

/** What a field's frame tells the signer; "marked" is where he has been led. */
export const frames: Record<FieldFrame | 'marked', FrameStyle> = {
  toBeSigned: { border: colours.toBeSignedBorder, boxShadow: colours.boxShadow },
  optional: { border: colours.optionalToBeSignedBorder, boxShadow: colours.optionalBoxShadow },
  signed: { border: colours.signedBorder, boxShadow: colours.signedBoxShadow },
  ticked: { border: colours.signedBorder, boxShadow: colours.optionalBoxShadow },
  marked: { border: colours.navigateBorder, boxShadow: colours.navigateBoxShadow },
};
