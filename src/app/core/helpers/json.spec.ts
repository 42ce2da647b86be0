/*
 * Texts are unwrapped until something else is left; null counts only when given directly, since
 * the text "null" gives false.
 */
import { expect, it } from 'vitest';
import { parseJsonDeep } from './json';

const record = { id: 5 };

it.each([
  [record, record],
  [null, null],
  [JSON.stringify(record), record],
  [JSON.stringify(JSON.stringify(record)), record],
  ['[1]', [1]],
  ['5', false],
  ['true', false],
  ['null', false],
  ['""', false],
  ['"abc"', false],
  ['{"id":', false],
  [undefined, false],
  [5, false],
])('finds the object inside %j', (value, expected) => {
  expect(parseJsonDeep(value)).toEqual(expected);
});
