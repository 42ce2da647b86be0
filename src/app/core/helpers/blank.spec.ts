/*
 * Pins down what counts as blank, as a yes and as a number. Each sample goes through isBlank and
 * isPresent together, so the two must stay exact opposites.
 */
import { describe, expect, it } from 'vitest';
import { isBlank, isFieldOne, isNumeric, isPresent, isTrueValue } from './blank';

describe('blank values', () => {
  const blank = [undefined, null, 'null', 'undefined', '', ' \n', {}, [], [''], [null]];
  it.each(blank.map((value) => [value]))('%j is blank', (value) => {
    expect([isBlank(value), isPresent(value)]).toEqual([true, false]);
  });

  // Without a prototype it has no toString, so String() would throw; isBlank must count its keys
  // before it gets that far.
  const bare = Object.assign(Object.create(null) as object, { a: 1 });
  const present = [0, false, '0', 'false', { a: undefined }, [0], new Date(), new Map(), bare];
  it.each(present.map((value) => [value]))('%j is present', (value) => {
    expect([isBlank(value), isPresent(value)]).toEqual([false, true]);
  });
});

it('takes only these four values for a yes', () => {
  expect([true, 'true', 1, '1'].every(isTrueValue)).toBe(true);
  expect([false, 'yes', 'TRUE', 2, '01', [1], null].some(isTrueValue)).toBe(false);
});

it('takes no blank for a number, though the language reads it as 0', () => {
  expect([0, '0', '-1.5', ' 7 '].every(isNumeric)).toBe(true);
  // Number() makes 0 of null, '', ' ' and [], so isNumeric has to rule out blanks before it
  // converts.
  expect([null, '', ' ', [], '7a', {}].some(isNumeric)).toBe(false);
  expect([{ on: '1' }, { on: 1 }].every((row) => isFieldOne(row, 'on'))).toBe(true);
  expect([{ on: '' }, { on: '0' }, {}, null].some((row) => isFieldOne(row, 'on'))).toBe(false);
});
