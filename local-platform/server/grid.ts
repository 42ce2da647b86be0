/** The input types of GraphQL lists that are asked for a window of rows. */
export const gridInputs = `
  input SortingInput { colId: String, sort: String }
  input FilterInput { column: String, type: String, filter: String, filterCondition: String }
`;

export const gridArguments =
  'startRow: Int, endRow: Int, sorting: [SortingInput], filter: [FilterInput]';

export interface GridRequest {
  startRow?: number;
  endRow?: number;
  sorting?: { colId: string; sort: string }[];
  filter?: { column: string; filter?: string }[];
}

/** The window of the rows in which each word of a filter's text is in some column that has it. */
export function gridPage<T extends object>(rows: T[], request: GridRequest): { data: T[] } {
  const { startRow = 0, endRow, sorting = [], filter = [] } = request;
  const textOf = (row: T, column: string) => String(row[column as keyof T] ?? '').toLowerCase();
  const matches = (row: T) =>
    filter.length === 0 ||
    filter.some(({ filter: text = '' }) => {
      const columns = filter.filter((one) => (one.filter ?? '') === text);
      const known = columns.map(({ column }) => textOf(row, column));
      const words = text.toLowerCase().split(/[\s,]+/);
      return words.every((word) => known.some((value) => value.includes(word)));
    });
  const compare = (one: T, other: T) =>
    sorting
      .map(
        ({ colId, sort }) =>
          textOf(one, colId).localeCompare(textOf(other, colId), 'en', { numeric: true }) *
          (sort === 'desc' ? -1 : 1),
      )
      .find(Boolean) ?? 0;
  return { data: rows.filter(matches).sort(compare).slice(startRow, endRow) };
}
