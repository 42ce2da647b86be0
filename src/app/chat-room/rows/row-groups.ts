import type { ChatMessage } from '../chat-records';

export interface RowGroup {
  key: number;
  /** The place of its first row in the whole list. */
  start: number;
  rows: ChatMessage[];
}

const groupSize = 20;

/**
 * Cuts the list into boxes that the browser can pass over as a whole while it scrolls. A row stays in
 * the box that it was drawn in: in another it would be drawn anew.
 */
export function groupRows(
  rows: readonly ChatMessage[],
  before: readonly RowGroup[] = [],
): RowGroup[] {
  const keys = new Map(before.flatMap(({ key, rows }) => rows.map((row) => [row.uniqueId, key])));
  let newKey = Math.max(0, ...before.map(({ key }) => key));
  const groups = new Map<number, RowGroup>();
  let last: RowGroup | undefined;
  rows.forEach((row, start) => {
    const own = keys.get(row.uniqueId);
    const opensGroup = own ? !groups.has(own) : (last?.rows.length ?? groupSize) >= groupSize;
    if (!last || opensGroup) {
      last = { key: own ?? ++newKey, start, rows: [] };
      groups.set(last.key, last);
    }
    last.rows.push(row);
  });
  return [...groups.values()];
}
