/*
 * Checks that a row whose reader throws is logged and left out while the others keep their order,
 * that a missing list reads as empty, and that only the named fields become texts.
 */
import { readRows, withTexts } from './read-rows';

it('reads all rows but one that can’t be read', () => {
  const log = vi.spyOn(console, 'error').mockReturnValue();
  const rows = [{ type: { name: 'Consent' } }, { type: null }, { type: { name: 'Receipt' } }];
  // The `!` has no effect at run time: the middle row throws a `TypeError`, which `logError`
  // prints.
  expect(readRows(rows, ({ type }) => type!.name)).toEqual(['Consent', 'Receipt']);
  expect(log).toHaveBeenCalledOnce();
  expect(readRows(null, String)).toEqual([]);
});

it('makes texts of missing names, and leaves other fields alone', () => {
  const row: { id: number; name?: string | null; role: null } = { id: 7, name: null, role: null };
  expect(withTexts(row, 'name')).toEqual({ id: 7, name: '', role: null });
});
