/*
 * Checks spreadDigits on a row of six boxes, written as a string with a dot for an empty box.
 */
import { spreadDigits } from './spread-digits';

describe('spreadDigits', () => {
  // Columns after the name: the row before, the changed box counted from 0, that box's text, the
  // row after, the next box.
  it.each([
    ['a first digit', '......', 0, '4', '4.....', 1],
    ['the last digit stays in its box', '12345.', 5, '6', '123456', 5],
    ['a letter changes nothing', '12....', 1, 'x', '12....', 1],
    ['deleting', '123...', 1, '', '1.3...', 1],
    ['typed before the old digit', '123...', 1, '72', '173...', 2],
    ['typed behind it', '123...', 1, '27', '173...', 2],
    ['part of a code, pasted', '1.....', 1, '23', '123...', 3],
    ['a whole code fills the row from any box', '12....', 3, '654 321', '654321', 5],
    ['too much', '......', 0, '12345678', '123456', 5],
  ])('%s', (_case, before, index, typed, after, next) => {
    // '12....' becomes '1', '2' and four empty texts.
    const values = [...before].map((one) => one.replace('.', ''));
    const spread = spreadDigits(values, index, typed, 6);
    expect(spread.values.map((value) => value || '.').join('')).toBe(after);
    expect(spread.next).toBe(next);
  });
});
