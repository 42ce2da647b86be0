/*
 * Blanks, 0 and "false" in upper or lower case are off; other text is on, even a hash.
 */
import { isConfigTrue } from './config-flag';

it.each([
  ['1', true],
  [1, true],
  [true, true],
  ['true', true],
  ['$2y$10$hash', true],
  ['0', false],
  [0, false],
  [false, false],
  ['False', false],
  ['', false],
  ['null', false],
  [null, false],
  [undefined, false],
])('reads the server flag %j as %j', (value, expected) => {
  expect(isConfigTrue(value)).toBe(expected);
});
