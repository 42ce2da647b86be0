/*
 * Checks which rows gridPage keeps for a filter.
 */
import { gridPage } from './grid';

const rows = [
  { first: 'Maria', last: 'Santos', status: 'Active' },
  { first: 'Maria', last: 'Silva', status: 'Inactive' },
];
const inNames = (filter: string) => ['first', 'last'].map((column) => ({ column, filter }));

// Columns with the same text are searched together, so "maria active" finds nobody without the
// status column. Different texts are alternatives.
it.each([
  [inNames('maria santos'), ['Santos']],
  [inNames('Santos, Maria'), ['Santos']],
  [inNames('maria active'), []],
  [inNames(' ma '), ['Santos', 'Silva']],
  [
    [...inNames('santos'), { column: 'status', filter: 'inactive' }],
    ['Santos', 'Silva'],
  ],
])('the filter %j finds %j', (filter, found) => {
  expect(gridPage(rows, { filter }).data.map(({ last }) => last)).toEqual(found);
});
