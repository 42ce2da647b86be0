/*
 * Checks copying, removing and finding members, above all where undefined or a value's type
 * matters.
 */
import { expect, it } from 'vitest';
import { deepClone, getKeyByValue, removeNullKeys } from './objects';

it('clones without sharing anything with the original', () => {
  const original = { rows: [{ id: 1 }], gone: undefined };
  const copy = deepClone(original);
  // Changes a nested row, which a shallow copy would still share.
  copy.rows[0].id = 2;
  expect(original.rows[0].id).toBe(1);
  expect('gone' in copy).toBe(false);
  expect([deepClone(undefined), deepClone(null), deepClone('a')]).toEqual([undefined, null, 'a']);
});

it('removes missing members but keeps empty ones', () => {
  const record = { a: null, b: undefined, c: 0, d: '', e: false };
  expect(removeNullKeys(record)).toBe(record);
  // The strict comparison also notices a key left behind with the value undefined.
  expect(record).toStrictEqual({ c: 0, d: '', e: false });
  expect(removeNullKeys(null)).toBeNull();
});

it('finds a key by exactly this value', () => {
  // The text "1" is passed over, and of two equal numbers the first key wins.
  expect(getKeyByValue({ a: '1', b: 1, c: 1 }, 1)).toBe('b');
  expect(getKeyByValue({ a: '1' }, 1)).toBeUndefined();
});
