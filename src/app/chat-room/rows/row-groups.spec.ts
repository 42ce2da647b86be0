/*
 * Checks that groupRows keeps rows in their boxes and in order, by feeding it an earlier result.
 */
import { toChatMessage } from '../chat-message';
import { RowGroup, groupRows } from './row-groups';

/**
 * Both ends count: 26 to 33 gives eight ids.
 */
const range = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, n) => from + n);
const group = (ids: number[], before?: RowGroup[]) =>
  groupRows(
    ids.map((id) => toChatMessage({ id })),
    before,
  );

it('leaves drawn rows in their groups when rows come at either end', () => {
  // Box 1 held 26 to 33. Rows 1 to 25 fill new boxes 2 and 3, box 1 then takes rows up to 45, and
  // the last five open box 4.
  const groups = group(range(1, 50), group(range(26, 33)));
  expect(groups.map(({ key, start, rows }) => [key, start, rows.length])).toEqual([
    [2, 0, 20],
    [3, 20, 5],
    [1, 25, 20],
    [4, 45, 5],
  ]);
});

it("keeps the list's order when a row moves", () => {
  // Row 21 opens box 2 before row 20 comes, so 20 joins it there; back in box 1 it would precede
  // 21.
  const ids = [...range(1, 19), 21, 20, 22];
  const groups = group(ids, group(range(1, 22)));
  expect(groups.flatMap(({ rows }) => rows.map(({ id }) => Number(id)))).toEqual(ids);
});
