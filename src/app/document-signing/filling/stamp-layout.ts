import type { Box, Size } from '../fields/geometry';

export interface StampLine {
  text: string;
  left: number;
  /** Of the line's baseline. */
  top: number;
}

export interface StampLayout {
  /** Where the drawing goes. */
  drawing: Box;
  lines: StampLine[];
  fontSize: number;
  /** Longer lines are narrowed, not cut. */
  lineWidth: number;
}

/** In points of the printed page. */
const printedSize = 8;
const smallestPrinted = 7;
const lineHeight = 1.2;
const baseline = 0.95;

/**
 * Shares a field between the drawing and what is written with it, which has a size of its own so
 * that it can be read in print. A low field has the words beside the drawing.
 *
 * @param point the length of a printed point, in the units of the field
 * @param widthOf of a text at size 1
 */
export function stampLayout(
  { width, height }: Size,
  words: string[],
  point: number,
  widthOf: (text: string) => number,
): StampLayout {
  const joined = [words.join('  ')];
  const wanted = printedSize * point;
  const below = height - wanted * lineHeight;
  if (below >= height * 0.65) {
    return {
      drawing: { left: 0, top: 0, width, height: below },
      lines: [{ text: joined[0], left: 0, top: below + wanted * baseline }],
      fontSize: wanted,
      lineWidth: width,
    };
  }

  const isStacked = height >= words.length * smallestPrinted * point * lineHeight;
  const texts = isStacked ? words : joined;
  const fontSize = Math.min(wanted, height / (texts.length * lineHeight));
  const widest = Math.max(...texts.map(widthOf)) * fontSize;
  const lineWidth = Math.min(widest, width / 2);
  const gap = Math.min(fontSize / 2, width / 20);
  const left = width - lineWidth;
  const top = height - texts.length * fontSize * lineHeight;
  return {
    drawing: { left: 0, top: 0, width: left - gap, height },
    lines: texts.map((text, row) => ({
      text,
      left,
      top: top + fontSize * (row * lineHeight + baseline),
    })),
    fontSize,
    lineWidth,
  };
}
