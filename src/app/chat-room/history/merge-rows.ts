import type { MessageReader, QueueChange } from '../../message-center';
import { isMessageSending, isSystemMessage } from '../chat-message';
import type { ChatMessage } from '../chat-records';

// A message can reach the list by the history, the socket, an acknowledgement and the queue, in any
// order. These rules keep it there once: stored rows in the server's order, unsent ones below them.
// Each may be applied twice without harm, and keeps the objects of rows that did not change.

export type Rows = readonly ChatMessage[];

const isStored = (row: ChatMessage) => !isMessageSending(row.id);
const isUnsent = (row: ChatMessage) => !isStored(row) && !isSystemMessage(row);
const isEqual = (a: ChatMessage, b: ChatMessage) => JSON.stringify(a) === JSON.stringify(b);
const isSame = (a: ChatMessage, b: ChatMessage) => a.id === b.id || a.uniqueId === b.uniqueId;

/** A stored row takes the place of its unsent twin; any other that is known changes nothing. */
export function addRow(rows: Rows, row: ChatMessage): Rows {
  const twins = rows.filter((shown) => isSame(shown, row));
  if (twins.length > 0 && !isStored(row)) return rows;
  const others = twins.some(isUnsent)
    ? rows.filter((one) => !isUnsent(one) || !isSame(one, row))
    : rows;
  if (twins.some(isStored)) return others;
  if (isUnsent(row)) return [...others, row];

  const comesLater = (shown: ChatMessage) =>
    isUnsent(shown) || (isStored(shown) && Number(shown.id) > Number(row.id));
  const place = others.findLastIndex((shown) => !comesLater(shown)) + 1;
  return others.toSpliced(place, 0, row);
}

export function prependPage(rows: Rows, page: Rows): Rows {
  const shown = new Set(rows.filter(isStored).map((row) => row.id));
  const stored = new Set(page.map((row) => row.uniqueId));
  return [
    ...page.filter((row) => !shown.has(row.id)),
    ...rows.filter((row) => isStored(row) || !stored.has(row.uniqueId)),
  ];
}

export interface NewestPage {
  page: Rows;
  /** What waits in the queue for this room. */
  queued: Rows;
  /** The shown rows that are older than the page stay, because nothing lies between them. */
  keepsEarlier: boolean;
}

export function takeNewestPage(rows: Rows, { page, queued, keepsEarlier }: NewestPage): Rows {
  const shown = new Map(rows.map((row) => [row.id, row]));
  const earlier = keepsEarlier
    ? rows.filter((row) => isStored(row) && Number(row.id) < Number(page[0]?.id))
    : [];
  const fresh = page.map((row) => {
    const before = shown.get(row.id);
    return before && isEqual(before, row) ? before : row;
  });
  const waiting = new Map(queued.map((row) => [row.id, row]));
  const unsent = rows.flatMap((row) => {
    const entry = waiting.get(row.id);
    if (!entry) return [];
    const hasChanged = !entry.failed !== !row.failed || !entry.uploading !== !row.uploading;
    return hasChanged ? entry : row;
  });
  return [...unsent, ...queued].reduce(addRow, [...earlier, ...fresh]);
}

/** A row that was replaced since it was `asked` about is newer than the answer, and stays. */
export function renewRows(rows: Rows, asked: Rows, fetched: Rows): Rows {
  const untouched = new Set(asked);
  const byId = new Map(fetched.map((row) => [row.id, row]));
  return rows.map((row) => {
    const fresh = untouched.has(row) && byId.get(row.id);
    return fresh && !isEqual(row, fresh) ? fresh : row;
  });
}

export function changeRow(rows: Rows, id: string, change: (row: ChatMessage) => ChatMessage): Rows {
  const place = rows.findLastIndex((row) => row.id === id);
  return place < 0 ? rows : rows.with(place, change(rows[place]));
}

export function takeQueueChange(rows: Rows, change: QueueChange): Rows {
  const { uniqueId, state, problem, message } = change;
  if (state === 'deleted') return rows.filter((row) => row.id !== uniqueId);
  return changeRow(rows, uniqueId, (row) => ({
    ...row,
    failed: state === 'notSent',
    problem,
    ...(message && { message, uploading: false }),
  }));
}

/** Somebody has read the room, and so all of the author's stored messages in it. */
export function addReader(rows: Rows, author: number, reader: MessageReader): Rows {
  const isReader = ({ userid }: MessageReader) => Number(userid) === Number(reader.userid);
  return rows.map((row) =>
    row.userid !== author || !isStored(row) || row.readUsers.some(isReader)
      ? row
      : { ...row, readUsers: [...row.readUsers, reader] },
  );
}
