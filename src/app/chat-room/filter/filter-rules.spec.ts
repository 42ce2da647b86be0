/*
 * Checks which filters the menu offers to whom, and when a change of category clears the other
 * filters.
 */
import { HistoryFilter, noFilter } from '../history/history-filter';
import { FilterUser, roomFilterEntries, withCategory } from './filter-rules';

/**
 * The base case, to which every menu filter is offered; each row below overrides a part of it.
 */
const staff = { isPatient: false, isPartner: false, enableTagging: true, enableFlagging: true };

it.each<[Partial<FilterUser>, string]>([
  [{}, 'tags priority flag mentions category'],
  [{ isPatient: true }, 'priority flag mentions'],
  [{ isPartner: true }, 'priority flag mentions category'],
  [{ enableTagging: false, enableFlagging: false }, 'priority mentions category'],
])('offers %j its filters', (user, expected) => {
  const entries = roomFilterEntries(noFilter, { ...staff, ...user });
  expect(entries.map(({ name }) => name).join(' ')).toBe(expected);
});

const others = { filteredTags: [{ id: 1 }], showMentionMessages: true };

// The last column is `hasCleared`. In the third row only the category itself was set, so going
// from '2' to '0' loses nothing and reports false.
it.each<[Partial<HistoryFilter>, string, Partial<HistoryFilter>, boolean]>([
  [others, '0', {}, true],
  [others, '2', others, false],
  [{ filterOptions: '2' }, '0', {}, false],
])('takes %j to category %s', (before, filterOptions, kept, hasCleared) => {
  expect(withCategory({ ...noFilter, ...before }, filterOptions)).toEqual({
    filter: { ...noFilter, ...kept, filterOptions },
    hasCleared,
  });
});
