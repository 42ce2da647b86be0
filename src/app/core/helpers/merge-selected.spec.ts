/*
 * Ids match by their text, and a chosen id without an option adds nothing to the result.
 */
import { mergeSelectedData } from './merge-selected';

const options = [
  { id: 1, name: 'Diet' },
  { id: 2, name: 'Pain' },
];

it.each([
  ['nothing was chosen', null, [false, false]],
  ['an id was stored as text', [{ id: '2' }], [false, true]],
  ['a chosen tag is gone', [{ id: 9 }, { id: 1 }], [true, false]],
])('marks what was chosen when %s', (_, chosen, expected) => {
  const merged = mergeSelectedData(chosen, options);
  expect(merged.map(({ selected }) => selected)).toEqual(expected);
  // The marks go on copies; the options passed in must stay without them.
  expect(options[0]).toEqual({ id: 1, name: 'Diet' });
});
