import { SignatureConstants } from '../../core/constants/signature-constants';
import type { SignaturePaletteField } from './palette-field';

export function withBreakTags(text: string): string {
  return text.replace(SignatureConstants.signaturePattern, '<br/>');
}

/** A drawn signature, a text or a tick, as the server takes it; empty for anything else. */
export function wireValue({ paletteType, signature }: SignaturePaletteField): string {
  if (signature === true) return 'true';
  if (typeof signature !== 'string') return '';
  return paletteType === 'Sign'
    ? signature.replace(SignatureConstants.signReplaceValue, '')
    : withBreakTags(signature);
}
