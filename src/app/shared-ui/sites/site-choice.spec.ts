/*
 * Checks how chosen sites are named, searched and read back from storage, using four sites with
 * the ids 1 to 4.
 */
import { nameSites, readSiteList, searchSites, storedSiteIds } from './site-choice';

const sites = ['Harbour Street', 'Eastgate', 'Millbrook', 'Westfield'].map((name, index) => ({
  id: index + 1,
  name,
}));

// Four known ids give two names and 4 - 2 = 2 others.
it.each([
  [[], ''],
  [[2, 1], 'Eastgate, Harbour Street'],
  [[4, 3, 2, 1], 'Westfield, Millbrook, ...(2)'],
  // Sites that are not in the list have no name and count for nothing.
  [[9, 2, 8, 7], 'Eastgate'],
])('names the sites %j', (ids, expected) => {
  expect(nameSites(ids, sites)).toBe(expected);
});

it('finds sites by any part of their name', () => {
  expect(searchSites(sites, 'mILL').map(({ id }) => id)).toEqual([3]);
  expect(searchSites(sites, '')).toEqual(sites);
});

it.each([
  ['[7,"9",7]', [7, 9]],
  ['[]', []],
  ['7,9', undefined],
  ['{"7":true}', undefined],
  [null, undefined],
])('reads the stored list %j', (stored, expected) => {
  expect(readSiteList(stored)).toEqual(expected);
});

it('takes the empty list that a profile without the selector saves for no choice', () => {
  // This text parses to a list of length 0, which `storedSiteIds` turns into undefined, whereas
  // `readSiteList` keeps it as a list.
  localStorage.setItem('selectedSites', '[]');
  expect(storedSiteIds()).toBeUndefined();
  localStorage.clear();
});
