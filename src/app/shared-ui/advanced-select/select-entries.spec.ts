/*
 * Runs the entry functions on plain records, without a component: search, the way back from
 * entries to options, and the marking of a single choice.
 */
import { findEntries, markOnly, toEntries, toSelectedData } from './select-entries';

/**
 * The odd records matter: "x" has no name and the mark 1, and Beneath contains a "b" but is
 * hidden, so the search for "b" finds 2 alone.
 */
const options = [
  { id: 1, name: 'Alpha', selected: true, colour: 'red' },
  { id: 2, name: 'Beta', meta: '{}' },
  { id: 'x', selected: 1 },
  { id: 4, name: 'Beneath', isHide: true },
];

it.each([
  ['', [1, 2, 'x']],
  ['b', [2]],
  ['PH', [1]],
  ['z', []],
])('finds by %j', (search, expected) => {
  expect(findEntries(toEntries(options), search).map(({ option }) => option.id)).toEqual(expected);
});

it('hands every option back in order, marks that it does not know as they came', () => {
  expect(toSelectedData(toEntries(options))).toEqual([
    { id: 1, name: 'Alpha', meta: undefined, selected: true, isHide: false },
    { id: 2, name: 'Beta', meta: '{}', selected: false, isHide: false },
    { id: 'x', name: undefined, meta: undefined, selected: 1, isHide: false },
    { id: 4, name: 'Beneath', meta: undefined, selected: false, isHide: true },
  ]);
});

it('marks the one choice on the records of the caller', () => {
  // A copy, because `markOnly` writes into the records it gets and the other tests read `options`.
  const own = structuredClone(options);
  expect(markOnly(own, own[1])).toBe(own);
  expect(own.map(({ selected }) => selected)).toEqual([false, true, false, false]);
  markOnly(own);
  expect(own.some(({ selected }) => selected)).toBe(false);
});
