import { inOneTab } from '../helpers/in-one-tab';
import { isVirtualSession } from '../storage/web-storage';

export interface UnsentFile {
  id: string;
  e: File;
}

/** A private window of Safari stores no `File`, but its bytes. */
interface StoredFile {
  id: string;
  name: string;
  options: FilePropertyBag;
  bytes: ArrayBuffer;
}

/** The files of one message, by its local id. */
interface UnsentFiles {
  id: string;
  /** As an earlier version has stored them, or as this one does. */
  files: readonly (UnsentFile | StoredFile)[];
}

/** Browsers hold files under this name. */
const storeName = 'waitingFiles';

/** False where they would not outlast the page: the browser has no room, or the tab is all there is. */
export async function saveUnsentFiles(id: string, files: readonly UnsentFile[]): Promise<boolean> {
  if (isVirtualSession()) return false;
  const save = async () => {
    const record: UnsentFiles = { id, files: await Promise.all(files.map(toStored)) };
    return inStore('readwrite', (store) => store.put(record));
  };
  return inOneTab(lockOf(id), save).then(
    () => true,
    () => false,
  );
}

/** If another tab is still saving them, it may finish first. */
export async function readUnsentFiles(id: string): Promise<readonly UnsentFile[] | undefined> {
  const read = () =>
    inStore<UnsentFiles | undefined>('readonly', (store) => store.get(id)).catch(() => undefined);
  return (await inOneTab(lockOf(id), read))?.files.map(fromStored);
}

async function toStored({ id, e: file }: UnsentFile): Promise<StoredFile> {
  const { name, type, lastModified } = file;
  return { id, name, options: { type, lastModified }, bytes: await file.arrayBuffer() };
}

function fromStored(stored: UnsentFile | StoredFile): UnsentFile {
  if ('e' in stored) return stored;
  const { id, name, options, bytes } = stored;
  return { id, e: new File([bytes], name, options) };
}

/** @param readIds the messages whose files stay, as they are once nobody else changes the store */
export async function removeOtherFiles(readIds: () => ReadonlySet<string>): Promise<void> {
  const removal = inStore('readwrite', (store) => {
    const request = store.getAllKeys();
    request.onsuccess = () => {
      const waiting = readIds();
      for (const id of request.result) if (!waiting.has(String(id))) store.delete(id);
    };
    return request;
  });
  // Where none can be stored, none are left.
  await removal.catch(() => undefined);
}

const lockOf = (id: string) => `files ${id}`;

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
