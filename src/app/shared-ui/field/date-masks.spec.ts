/*
 * Runs both masks on edits written as one string with the caret in it, and compares text and caret
 * together. The two differ in who owns the slashes: one mask keeps those that were typed, the
 * other sets them anew from the digits.
 */
import { DateMask, digitsDateMask, formatDateInput } from './date-masks';

/** "|" is the caret, before and after. */
function masked(mask: DateMask, edited: string, erased?: string | null): string {
  // Leaving `erased` out means ordinary typing, a character means that Backspace took it, and null
  // means that Backspace took a selection. The edited string must contain a "|", or the caret
  // would be -1.
  const { text, caret } = mask({
    text: edited.replace('|', ''),
    caret: edited.indexOf('|'),
    isBackspace: erased !== undefined,
    erased: erased ?? undefined,
  });
  return `${text.slice(0, caret)}|${text.slice(caret)}`;
}

describe('formatDateInput', () => {
  it.each([
    ['122|', '12/2|'],
    ['12/252|', '12/25/2|'],
    ['12/25/20201|', '12/25/2020|'],
    ['12/|', '12/|'],
    ['12//|', '12/|'],
    ['12a|', '12|'],
    ['1a|2/25', '1|2/25'],
    ['12-25-2020|', '12/25/2020|'],
    ['2020-12-25|', '12/25/2020|'],
    ['4/|', '04/|'],
    ['04/9.|', '04/09/|'],
    ['4/9/1948|', '04/09/1948|'],
    ['1/2|', '1//2|'],
    ['ab//cd|', 'ab/cd|'],
    ['12|25/2020', '12|/25/2020'],
    ['12/25/20/9|', '12/25/20|'],
  ])('makes of %s %s', (edited, shown) => {
    expect(masked(formatDateInput, edited)).toBe(shown);
  });

  // In the first case Backspace took the slash of "12/", so the mask removes the 2 as well and "1"
  // remains.
  it.each([
    ['takes a slash with its digit', '12|', '/', '1|'],
    ['leaves the slash before a digit', '12/|', '2', '12/|'],
    ['does not format what is left', '1|/25/2020', '2', '1|/25/2020'],
    ['takes no more than a selection', '12|2020', null, '12|2020'],
  ])('Backspace %s', (_, edited, erased, shown) => {
    expect(masked(formatDateInput, edited, erased)).toBe(shown);
  });
});

describe('digitsDateMask', () => {
  // A closing slash waits for the next digit here: "4/" becomes "04", where `formatDateInput`
  // gives "04/".
  it.each([
    ['070|', undefined, '07/0|'],
    ['07-04-19901|', undefined, '07/04/1990|'],
    ['4/|', undefined, '04|'],
    ['04/9/|', undefined, '04/09|'],
    ['4-9-1948|', undefined, '04/09/1948|'],
    ['07/|', '0', '07|'],
    ['07|04', '/', '07|/04'],
  ])('makes of %s (erased: %s) %s', (edited, erased, shown) => {
    expect(masked(digitsDateMask, edited, erased)).toBe(shown);
  });
});
