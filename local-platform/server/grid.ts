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

/** The window of the rows in which any of the filtered columns contains its text. */
export function gridPage<T extends object>(rows: T[], request: GridRequest): { data: T[] } {
  const { startRow = 0, endRow, sorting = [], filter = [] } = request;
  const textOf = (row: T, column: string) => String(row[column as keyof T] ?? '').toLowerCase();
  const matches = (row: T) =>
    filter.length === 0 ||
    filter.some(({ column, filter = '' }) =>
      textOf(row, column).includes(filter.trim().toLowerCase()),
    );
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
