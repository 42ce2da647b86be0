/*
 * Checks the pure calculations behind the fields: conversion and sizes, line breaks, and values
 * filled in beforehand. The tables hold the edge cases, and all inputs are plain objects, so no
 * page has to be rendered.
 */
import { getDocumentWidthAndHeight, getFontSize, screenBox } from './geometry';
import { applyLineBreaks } from './line-breaks';
import { paletteField } from './palette-field';
import { getPrepopulatedValue } from './prefill';

/**
 * Both sides are shown at 0.4 of their natural size, so 500 becomes 200 and 1000 becomes 400.
 */
const image = {
  naturalWidth: 1700,
  naturalHeight: 2200,
  width: 680,
  height: 880,
  windowWidth: 1000,
};

describe('geometry', () => {
  it('converts a box to the screen and back', () => {
    const box = { left: 500, top: 1000, width: 250, height: 75 };
    const drawn = getDocumentWidthAndHeight(box, true, image);
    expect(drawn).toEqual({ left: 200, top: 400, width: 100, height: 30 });
    expect(getDocumentWidthAndHeight(drawn, false, image)).toEqual(box);
  });

  // The text may be 5 less than the box, so 9 gives 4 and is raised to the minimum of 5. On a page
  // of 250 the cap by width, 4.3, wins even over that minimum; on one of 900 the fixed maximum of
  // 14 applies.
  it.each([
    [30, 600, 10.32],
    [9, 600, 5],
    [11, 600, 6],
    [12, 250, 4.3],
    [30, 900, 14],
  ])('a field %i high on a page of %i has font size %d', (height, width, size) => {
    expect(getFontSize(height, { width })).toBeCloseTo(size);
  });

  // 480 is the last width that counts as narrow.
  it.each([
    ['received', 480, 11],
    ['received', 481, 18],
    ['hand', 480, 13],
    ['template', 481, 15],
  ] as const)(
    'a bare checkbox (%s) in a window of %i has a side of %i',
    (origin, windowWidth, side) => {
      const field = paletteField({ paletteType: 'Checkbox', origin });
      expect(screenBox(field, { ...image, windowWidth })).toMatchObject({
        width: side,
        height: side,
      });
    },
  );
});

describe('line breaks', () => {
  // Replaces measuring in the browser: a line is too wide by its count of characters.
  const isTooWide = (most: number) => (text: string) =>
    text.split('\n').some((line) => line.length > most);

  // The space before a break counts, so "two words " just fits in 10. With a limit of 0 each line
  // still takes one character, or the breaking would never end.
  it.each([
    ['fits', 10, 'fits'],
    ['two words here', 10, 'two words \nhere'],
    ['well-known fact', 8, 'well-\nknown \nfact'],
    ['abcdefghij', 4, 'abcd\nefgh\nij'],
    ['abc', 0, 'a\nb\nc'],
    ['x'.repeat(150), 140, `${'x'.repeat(140)}\n${'x'.repeat(10)}`],
  ])('case %#', (text, most, broken) => {
    expect(applyLineBreaks(text, isTooWide(most))).toBe(broken);
  });
});

describe('prefill', () => {
  const data = {
    patientMrn: 'M',
    patientGuid: 'G',
    patient: { id: 5, firstName: 'Ann', dob: '1950' },
  };

  it.each([
    ['mrn', { usesGuid: false }, 'M'],
    ['mrn', { usesGuid: true }, 'G'],
    ['flname', { usesGuid: false }, 'Ann'],
    ['flname', { usesGuid: false, isTemplate: true }, ''],
    ['dob', { usesGuid: false }, '1950'],
    ['Text', { usesGuid: false }, ''],
  ])('%s with %o is "%s"', (kind, rules, value) => {
    expect(getPrepopulatedValue(kind, data, rules)).toBe(value);
  });
});
