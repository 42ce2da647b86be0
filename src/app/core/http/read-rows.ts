import { logError } from './log-error';

/** Reads each row by itself: one that can't be read is left out, and never hides the others. */
export function readRows<Raw, Row>(
  rows: readonly Raw[] | null | undefined,
  read: (row: Raw) => Row,
): Row[] {
  return (rows ?? []).flatMap((row) => {
    try {
      return [read(row)];
    } catch (error) {
      logError(error);
      return [];
    }
  });
}

/** Old servers leave a name out where its record was deleted. These fields are texts afterwards. */
export function withTexts<Row extends object>(row: Row, ...fields: (keyof Row)[]): Row {
  return {
    ...row,
    ...Object.fromEntries(fields.map((field) => [field, String(row[field] ?? '')])),
  };
}
