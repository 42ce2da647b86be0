import type { Id } from '../helpers/ids';
import { isVirtualSession } from './web-storage';

/** The files of one message that waits for the server. */
export interface WaitingFiles {
  /** The message's local id. */
  id: string;
  userId: Id;
  /** Milliseconds since the epoch. */
  savedAt: number;
  files: readonly WaitingFile[];
}

export interface WaitingFile {
  id: string;
  e: File;
}

const storeName = 'waitingFiles';

/** False where they would not outlast the page: the browser has no room, or the tab is all there is. */
export async function saveWaitingFiles(files: WaitingFiles): Promise<boolean> {
  if (isVirtualSession()) return false;
  return inStore('readwrite', (store) => store.put(files)).then(
    () => true,
    () => false,
  );
}

export async function readWaitingFiles(id: string): Promise<readonly WaitingFile[] | undefined> {
  const found = await inStore<WaitingFiles | undefined>('readonly', (store) => store.get(id)).catch(
    () => undefined,
  );
  return found?.files;
}

export async function removeWaitingFiles(isGone: (files: WaitingFiles) => boolean): Promise<void> {
  const removal = inStore('readwrite', (store) => {
    const request = store.openCursor();
    request.onsuccess = () => {
      const cursor = request.result;
      if (!cursor) return;
      if (isGone(cursor.value as WaitingFiles)) cursor.delete();
      cursor.continue();
    };
    return request;
  });
  // Where none can be stored, none are left.
  await removal.catch(() => undefined);
}

async function inStore<T>(
  mode: IDBTransactionMode,
  work: (store: IDBObjectStore) => IDBRequest<T>,
): Promise<T> {
  const database = await openDatabase();
  try {
    const transaction = database.transaction(storeName, mode);
    const request = work(transaction.objectStore(storeName));
    await new Promise<void>((resolve, reject) => {
      transaction.oncomplete = () => resolve();
      transaction.onabort = () => reject(transaction.error ?? new Error('The files were not kept'));
    });
    return request.result;
  } finally {
    database.close();
  }
}

function openDatabase(): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const opening = indexedDB.open(storeName);
    opening.onupgradeneeded = () => opening.result.createObjectStore(storeName, { keyPath: 'id' });
    opening.onsuccess = () => resolve(opening.result);
    opening.onerror = () => reject(opening.error ?? new Error('The browser keeps no files'));
  });
}
