import { storageKeys } from '../constants/storage-keys';
import { isPlainObject } from '../helpers/blank';
import { parseJsonDeep } from '../helpers/json';
import { isVirtualSession } from './web-storage';

interface WaitingMessage {
  id: string;
  userId: number | string;
}

/** Each room's entries by its id, oldest first. */
type WaitingMessages<T> = Record<string, T[]>;

/**
 * Where messages wait for the server. The local store comes first: it has the entries of all tabs, in
 * the order of writing.
 */
export function messageStores(): Storage[] {
  return isVirtualSession() ? [sessionStorage] : [localStorage, sessionStorage];
}

export function readWaiting<T extends WaitingMessage>(store: Storage): WaitingMessages<T> {
  const stored = parseJsonDeep(store.getItem(storageKeys.failedMessages));
  const rooms = Object.entries(isPlainObject(stored) ? stored : {});
  return Object.fromEntries(
    rooms.flatMap(([roomId, entries]) =>
      Array.isArray(entries) ? [[roomId, entries.filter(isPlainObject)]] : [],
    ),
  ) as WaitingMessages<T>;
}

/** Of whoever uses the device. */
export function countWaiting(): number {
  const entries = messageStores().flatMap((store) => Object.values(readWaiting(store)).flat());
  return new Set(entries.map(({ id }) => id)).size;
}
