/*
 * Plays a form's changes against those that somebody else has saved meanwhile, and expects both
 * the merged record and the fields in which the user's value wins over a newer one.
 */
import { type FieldRules, mergeRecord } from './merge-record';

interface Address {
  line1?: string | null;
  city?: string;
  zip?: string | number;
  start?: string;
  end?: string;
  tags?: string[];
}

const loaded: Address = {
  ...{ line1: '5 Oak Street', city: 'Bostn', zip: '02118' },
  ...{ start: '09:00', end: '10:00', tags: ['b', 'a'] },
};
/**
 * Changing only the end claims the start as well: the loaded 09:00 replaces the server's 09:30,
 * which is then listed as undone.
 */
const rules: FieldRules<Address> = {
  together: [['start', 'end']],
  // Sorts a copy, since sorting in place would reorder the record's own tags. A mere change of
  // order thus counts as none, and the server's tags stay.
  toCompare: (record, field) =>
    field === 'tags' ? [...(record.tags ?? [])].sort() : record[field],
};

it.each<[string, Address, Address, Address, string[]]>([
  ['nothing here', {}, { city: 'Boston' }, { city: 'Boston' }, []],
  ['nothing there', { city: 'Boston' }, {}, { city: 'Boston' }, []],
  [
    'different fields',
    { city: 'Boston' },
    { zip: '02119', line1: '' },
    { city: 'Boston', zip: '02119', line1: '' },
    [],
  ],
  ['a field in two ways', { city: 'Boston' }, { city: 'Salem' }, { city: 'Boston' }, ['city']],
  ['a field in the same way', { city: 'Boston' }, { city: 'Boston' }, { city: 'Boston' }, []],
  ['a field that was emptied here', { line1: '' }, { line1: 'x' }, { line1: '' }, ['line1']],
  ['the parts of one time', { end: '10:30' }, { start: '09:30' }, { end: '10:30' }, ['start']],
  ['a time there', { city: 'Boston' }, { end: '10:30' }, { city: 'Boston', end: '10:30' }, []],
  ['only the order', { tags: ['a', 'b'] }, { tags: ['a', 'c'] }, { tags: ['a', 'c'] }, []],
])('merges %s', (_case, here, there, expected, undone) => {
  const merged = mergeRecord(loaded, { ...loaded, ...here }, { ...loaded, ...there }, rules);
  expect(merged).toEqual({ record: { ...loaded, ...expected }, undone });
});

it('takes no blank for another blank, and leaves what the form lacks as it is', () => {
  const latest: Address = { line1: null, city: 'Salem', zip: 2118 };
  // The empty line1 equals the server's null, which therefore stays, and zip keeps 2118 because
  // the form never held it.
  const merged = mergeRecord<Address>({ city: 'Salem' }, { line1: '', city: 'Boston' }, latest);
  expect(merged).toEqual({ record: { ...latest, city: 'Boston' }, undone: [] });
});
