import { storageKeys } from '../constants/storage-keys';
import { isPlainObject } from '../helpers/blank';
import { parseJsonDeep } from '../helpers/json';
import { isVirtualSession } from '../storage/web-storage';

export interface UnsentMessage {
  id: string;
  userId: number | string;
}

/** Each room's entries by its id, oldest first. */
type UnsentMessages<T> = Record<string, T[]>;

/**
 * Where messages wait for the server. The local store comes first: it has the entries of all tabs, in
 * the order of writing.
 */
export function messageStores(): Storage[] {
  return isVirtualSession() ? [sessionStorage] : [localStorage, sessionStorage];
}

export function readUnsent<T extends UnsentMessage>(store: Storage): UnsentMessages<T> {
  const stored = parseJsonDeep(store.getItem(storageKeys.failedMessages));
  const rooms = Object.entries(isPlainObject(stored) ? stored : {});
  return Object.fromEntries(
    rooms.flatMap(([roomId, entries]) =>
      Array.isArray(entries) ? [[roomId, entries.filter(isPlainObject)]] : [],
    ),
  ) as UnsentMessages<T>;
}

/** Those of this user, or of everybody where the user is not known. */
export function countUnsent(userId?: number | string): number {
  const entries = messageStores().flatMap((store) => Object.values(readUnsent(store)).flat());
  return new Set(entries.filter((entry) => isOf(entry, userId)).map(({ id }) => id)).size;
}

/** Takes away what `countUnsent` counts. The others never signed out here, and will want theirs sent. */
export function removeUnsent(userId?: number | string): void {
  keepUnsent((entry) => !isOf(entry, userId));
  void removeLeftFiles();
}

export function keepUnsent(isKept: (message: UnsentMessage) => boolean): void {
  for (const store of messageStores()) {
    const kept = Object.entries(readUnsent(store))
      .map(([roomId, entries]) => [roomId, entries.filter(isKept)])
      .filter(([, entries]) => entries.length > 0);
    if (kept.length === 0) store.removeItem(storageKeys.failedMessages);
    else store.setItem(storageKeys.failedMessages, JSON.stringify(Object.fromEntries(kept)));
  }
}

/** Whether the message waits where every tab and every later page finds it. */
export function isKept(id: string): boolean {
  return keptIds().has(id);
}

/**
 * Files go when their message has gone, whatever took it away. A page may be closed between the two,
 * so this clears up after all pages, for every user.
 */
export async function removeLeftFiles(): Promise<void> {
  // Those of a tab of its own were never stored.
  if (isVirtualSession()) return;
  const code = await import('./unsent-files').catch(() => undefined);
  await code?.removeOtherFiles(keptIds);
}

function keptIds(): ReadonlySet<string> {
  const entries = Object.values(readUnsent(localStorage)).flat();
  return new Set(entries.map(({ id }) => id));
}

function isOf(entry: Pick<UnsentMessage, 'userId'>, userId?: number | string): boolean {
  return userId === undefined || String(entry.userId) === String(userId);
}
