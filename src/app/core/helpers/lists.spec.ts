/*
 * Checks the comparing, reading, subtracting and sorting of lists, mostly with input of mixed
 * types.
 */
import { expect, it } from 'vitest';
import { haveSameMembers, multiKeyComparator, positiveDifference, toNumberArray } from './lists';

// Two times "a" matches "a" and "b", because only members of the first list are looked up; "5" and
// 5 differ in type.
it.each([
  ['a,b', ['b', 'a'], true],
  [['a', 'a'], ['a', 'b'], true],
  [['a', 'b'], ['a', 'c'], false],
  [['a'], ['a', 'b'], false],
  ['5', [5], false],
  [undefined, [], true],
])('%j and %j have the same members: %j', (a, b, expected) => {
  expect(haveSameMembers(a, b)).toBe(expected);
});

// An opening bracket means JSON, so the broken "[1, 2" gives no ids instead of being split at its
// comma.
it.each([
  [
    [1, '2'],
    [1, 2],
  ],
  [' [1, "2"]', [1, 2]],
  ['1, 2', [1, 2]],
  ['[1, 2', []],
  [7, [7]],
  ['', []],
  [' ', []],
  [null, []],
])('reads the ids of %j', (value, expected) => {
  expect(toNumberArray(value)).toEqual(expected);
});

it('never goes below zero', () => {
  expect([positiveDifference('5', 2), positiveDifference(2, 5), positiveDifference()]).toEqual([
    3, 0, 0,
  ]);
});

it('sorts by several fields, each in its own direction', () => {
  const rows = [
    { unread: 2, name: 'Zoe' },
    { unread: 10, name: 'Ann' },
    { unread: 2, name: 'Bob' },
    { name: 'Cy' },
  ];
  // Unread counts compare as numbers: 10 comes before 2 in reverse, and the two rows with 2 fall
  // back to the name.
  const byUnread = multiKeyComparator([{ name: 'unread', reverse: true }, { name: 'name' }]);
  expect(
    rows
      .slice(0, 3)
      .sort(byUnread)
      .map(({ name }) => name),
  ).toEqual(['Ann', 'Bob', 'Zoe']);
  // A missing field can't be compared, so the next one decides.
  expect(byUnread(rows[3], rows[1])).toBe(1);
});
