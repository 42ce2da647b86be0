import { randomBytes } from 'node:crypto';
import { extname } from 'node:path';

export interface StoredFile {
  /** What the store calls it: random, so that a link to it may go without a token. */
  name: string;
  /** What its owner called it. */
  fileName: string;
  contentType: string;
  content: Buffer;
  ownerId: number;
}

/** Uploads and documents. Which of them a person may read is decided by the route that serves it. */
export class FileStore {
  private readonly byName = new Map<string, StoredFile>();

  put(file: Omit<StoredFile, 'name'>): StoredFile {
    // Clients tell the kind of a file by its extension; nothing else of the sender's name is kept.
    const [extension = ''] = /^\.[a-z0-9]{1,8}$/.exec(extname(file.fileName).toLowerCase()) ?? [];
    const stored = { ...file, name: randomBytes(16).toString('hex') + extension };
    this.byName.set(stored.name, stored);
    return stored;
  }

  get(name: unknown): StoredFile | undefined {
    return this.byName.get(String(name));
  }

  ownedBy(ownerId: number): StoredFile[] {
    return [...this.byName.values()].filter((file) => file.ownerId === ownerId);
  }

  delete(name: string): void {
    this.byName.delete(name);
  }
}
