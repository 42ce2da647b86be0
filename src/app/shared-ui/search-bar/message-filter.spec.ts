/*
 * Follows a message filter through its uses: the request fields for pages, the sign that a list is
 * filtered, the entries of the menu and the merge with what a page sets. Each case starts from a
 * filter with nothing chosen and changes a few fields.
 */
import { filterMenuEntries } from './filter-menu-entries';
import { MessageFilter, isFiltered, readTags, takeOver, toSearchBarFilter } from './message-filter';

const none: MessageFilter = {
  unread: false,
  mentions: false,
  priority: 0,
  flag: 0,
  tags: [],
  threadTypes: [],
};
const nurse = { isPatient: false, isPartner: false, canTag: false };

it('reports the whole filter in the fields of the inbox', () => {
  // A bare id and a whole record both end up as ids in '3,7'; the name is not sent.
  const filter = { ...none, unread: true, tags: readTags([3, { id: 7, name: 'Diet' }]), flag: 2 };
  expect(toSearchBarFilter(filter)).toEqual({
    filter: {
      mentionUsers: false,
      priorityValue: 0,
      flagValue: 2,
      unread: true,
      tags: '3,7',
      chatThreadTypes: [],
    },
  });
  expect(toSearchBarFilter(none).filter.tags).toBe('');
});

// Each row sets one field, and exactly the entry of that name must light up. So a new field has to
// be known to both isFiltered and the menu.
it.each<[keyof MessageFilter, Partial<MessageFilter>]>([
  ['unread', { unread: true }],
  ['mentions', { mentions: true }],
  ['priority', { priority: 1 }],
  ['flag', { flag: 3 }],
  ['tags', { tags: [{ id: 3 }] }],
  ['threadTypes', { threadTypes: [7] }],
])('shows that the list is filtered by %s alone', (name, change) => {
  const filter = { ...none, ...change };
  expect(isFiltered(filter)).toBe(true);
  const marked = filterMenuEntries(filter, 'green', nurse).filter(({ isOn }) => isOn);
  expect(marked.map((entry) => entry.name)).toEqual([name]);
  // Guards against a check that calls every filter active.
  expect(isFiltered(none)).toBe(false);
});

// Staff see the tags even without the right to tag; patients and partners need it. Thread types
// depend on being a patient alone.
it.each([
  ['staff', nurse, ['tags', 'threadTypes']],
  ['a partner', { ...nurse, isPartner: true }, ['threadTypes']],
  ['a partner who may tag', { ...nurse, isPartner: true, canTag: true }, ['tags', 'threadTypes']],
  ['a patient', { ...nurse, isPatient: true }, []],
  ['a patient who may tag', { ...nurse, isPatient: true, canTag: true }, ['tags']],
])('offers %s only filters that are of use to them', (_, user, expected) => {
  const names = filterMenuEntries(none, 'green', user).map(({ name }) => name);
  expect(names.filter((name) => name === 'tags' || name === 'threadTypes')).toEqual(expected);
  expect(names).toEqual(expect.arrayContaining(['unread', 'priority', 'mentions', 'flag']));
});

it('keeps what the user chose when the page changes another part', () => {
  const chosen = { ...none, unread: true, priority: 1 };
  // Only the flag differs between the two given filters, so unread and priority 1 survive. Lists
  // are compared by reference: the spread keeps the same empty tags, whereas a fresh [] would
  // count as a change and overwrite the user's.
  expect(takeOver(chosen, { ...none, flag: 3 }, none)).toEqual({ ...chosen, flag: 3 });
});
