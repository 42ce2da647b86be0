import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { SignatureConstants } from '../../../src/app/core/constants/signature-constants';
import type { PlacedField } from '../documents/requests';

/** A place in pixels of the page image, from the top left of a field's box. */
export type Spot = [x: number, y: number];

/** What a filled field shows, for the PDF and for the field's own picture alike. */
export interface Marks {
  picture?: Buffer;
  strokes: [from: Spot, to: Spot][];
  /** Each stands on its baseline. */
  lines: { text: string; at: Spot; size: number }[];
}

/** The built-in fonts of PDF would turn "Łukasz" into "?ukasz". */
export const fontPath = require.resolve('dejavu-fonts-ttf/ttf/DejaVuSans.ttf');
export const strokeWidth = 3;

export const checkboxSide = 32;
const labelLeft = checkboxSide + 12;
/** As large as apps show text on a page image of the usual width. */
const largestText = 1700 * AppConstants.fontSize.fontSizeRation;
const lineHeight = 1.2;

// In parts of the checkbox's side.
// prettier-ignore
const paths = {
  square: [[[0.05, 0.05], [0.95, 0.05], [0.95, 0.95], [0.05, 0.95], [0.05, 0.05]]],
  tick: [[[0.22, 0.52], [0.42, 0.76], [0.8, 0.24]]],
  cross: [[[0.24, 0.24], [0.76, 0.76]], [[0.76, 0.24], [0.24, 0.76]]],
} satisfies Record<string, Spot[][]>;

/** @param widthOf of a text at size 1 */
export function marksOf(
  field: PlacedField,
  isCrossed: boolean,
  widthOf: (text: string) => number,
): Marks {
  const { value = '' } = field;
  if (field.paletteType === 'Sign') {
    return { picture: value ? Buffer.from(value, 'base64') : undefined, strokes: [], lines: [] };
  }
  if (field.paletteType === 'Text') {
    return { strokes: [], lines: fitted(value, field, 0, widthOf) };
  }

  const mark = value === 'true' ? paths[isCrossed ? 'cross' : 'tick'] : [];
  const scaled = ([x, y]: Spot): Spot => [x * checkboxSide, y * checkboxSide];
  return {
    strokes: [...paths.square, ...mark].flatMap((path) =>
      path.slice(1).map((to, index): [Spot, Spot] => [scaled(path[index]), scaled(to)]),
    ),
    lines: field.checkboxLabel ? fitted(field.checkBoxPaletteLabel, field, labelLeft, widthOf) : [],
  };
}

/** Broken only where the app broke it, and shrunk until it fits. */
function fitted(
  markup: string,
  { signaturePaletteWidth: width, signaturePaletteHeight: height }: PlacedField,
  left: number,
  widthOf: (text: string) => number,
): Marks['lines'] {
  if (!markup.trim()) return [];
  const lines = markup
    .split(SignatureConstants.checkboxPaletteRegex)
    .map((line) => line.replace(/\s/g, ' ').trimEnd());
  const size = Math.min(
    largestText,
    height / (lines.length * lineHeight),
    Math.max(width - left, 1) / Math.max(...lines.map(widthOf)),
  );
  return lines.map((text, index) => ({
    text,
    size,
    at: [left, size * (0.93 + index * lineHeight)],
  }));
}
