import { Service, inject } from '@angular/core';
import { StorageKey, storageKeys } from '../constants/storage-keys';
import { fromBase64 } from '../helpers/base64';
import { readAsDataUrl } from '../helpers/files';
import type { Id } from '../helpers/ids';
import { parseJson } from '../helpers/json';
import { report } from '../storage/offline-report';
import { PersistentService } from '../storage/persistent-service';
import { type KeptDraft, readDrafts } from './drafts';
import { type UnsentFile, readUnsentFiles, saveUnsentFiles } from './unsent-files';
import {
  type UnsentMessage,
  keepUnsent,
  messageStores,
  readUnsent,
  removeLeftFiles,
} from './unsent-messages';

/** Some phones take long to open their database, or never do. Nobody waits longer to sign in. */
const limitMs = 5000;
export const phoneLimit = () =>
  new Promise<undefined>((resolve) => setTimeout(() => resolve(undefined), limitMs));

interface PutAwayFile {
  id: string;
  name: string;
  options: FilePropertyBag;
  base64: string;
}

/** As JSON, in the phone's database. */
type PutAway =
  | { key: string; draft: KeptDraft }
  | { roomId: string; message: UnsentMessage; files: PutAwayFile[] };

/**
 * Moves drafts and unsent messages into the phone's encrypted database when a session has ended by
 * itself, and back when their writer signs in again. The web store is for whoever is signed in.
 */
@Service()
export class UnsentOnPhone {
  private readonly store = inject(PersistentService);

  private last = Promise.resolve();
  /** Whose session it is. */
  private user?: string;

  /** After the end of a session. Until the phone has taken them, they stay in the web store. */
  putAway(): Promise<void> {
    this.user = undefined;
    return this.afterLast(() => this.putAwayOthers());
  }

  /** Before somebody's session begins. It never fails. */
  async changeTo(userId: Id, limit = phoneLimit()): Promise<void> {
    const user = (this.user = String(userId));
    await Promise.race([
      this.afterLast(async () => {
        await this.putAwayOthers(user);
        await this.bringBack(user);
      }),
      limit,
    ]);
    // What the phone hasn't taken is nothing for the next user all the same.
    keepDrafts(([key]) => ownerOf(key) === user);
    keepUnsent((message) => String(message.userId) === user);
    // A slow phone still reads their files.
    void this.afterLast(removeLeftFiles);
  }

  private afterLast(work: () => Promise<void>): Promise<void> {
    const tell = (error: unknown) => report('Unsent words were not moved', error);
    this.last = this.last.then(work).catch(tell);
    return this.last;
  }

  private async putAwayOthers(user?: string): Promise<void> {
    // The phone may be so slow that all this has left the web store before its turn comes.
    const drafts = draftsOfOthers(user);
    const messages = await Promise.all(messagesOfOthers(user).map(withFiles));
    for (const [key, draft] of drafts) {
      await this.add(ownerOf(key), { key, draft });
      // Its writer may be back already, and have gone on with it.
      keepDrafts(([other, now]) => other !== key || now.message !== draft.message);
    }
    for (const { roomId, message, files } of messages) {
      const putAway = await Promise.all(files.map(toPutAway));
      await this.add(message.userId, { roomId, message, files: putAway });
      keepUnsent(({ id }) => id !== message.id);
    }
    await removeLeftFiles();
  }

  private add(user: Id, putAway: PutAway): Promise<void> {
    return this.store.addUnsent(String(user), JSON.stringify(putAway));
  }

  private async bringBack(user: string): Promise<void> {
    const texts = await this.store.getUnsent(user);
    // By now the session may have ended, or be somebody else's.
    if (texts.length === 0 || this.user !== user) return;
    const drafts: Record<string, KeptDraft> = {};
    const queue = readUnsent(localStorage);
    const files: [id: string, files: PutAwayFile[]][] = [];
    for (const one of texts.map((text) => parseJson<PutAway>(text))) {
      if (!one) continue;
      if ('draft' in one) drafts[one.key] = one.draft;
      else if (!queue[one.roomId]?.some(({ id }) => id === one.message.id)) {
        (queue[one.roomId] ??= []).push(one.message);
        files.push([one.message.id, one.files]);
      }
    }
    const oldValue = localStorage.getItem(storageKeys.drafts);
    // After a long wait, the user may have written anew.
    write(storageKeys.drafts, { ...drafts, ...readDrafts() });
    // Nor may the room be open without it: the next word there would take its place.
    const [key, storageArea] = [storageKeys.drafts, localStorage];
    const newValue = localStorage.getItem(key);
    dispatchEvent(new StorageEvent('storage', { key, storageArea, oldValue, newValue }));
    // Whoever finds a message waits for files that are being saved already.
    const savings = files
      .filter(([, putAway]) => putAway.length > 0)
      .map(([id, putAway]) => saveUnsentFiles(id, putAway.map(fromPutAway)));
    write(storageKeys.failedMessages, queue);
    await Promise.all(savings);
    await this.store.deleteUnsent(user);
  }
}

const ownerOf = (draftKey: string) => draftKey.split(' ')[0];

function write(key: StorageKey, record: object): void {
  if (Object.keys(record).length === 0) localStorage.removeItem(key);
  else localStorage.setItem(key, JSON.stringify(record));
}

function keepDrafts(isKept: (draft: [key: string, draft: KeptDraft]) => boolean): void {
  const kept = Object.entries(readDrafts()).filter(isKept);
  write(storageKeys.drafts, Object.fromEntries(kept));
}

const draftsOfOthers = (user?: string) =>
  Object.entries(readDrafts()).filter(([key]) => ownerOf(key) !== user);

interface UnsentInRoom {
  roomId: string;
  message: UnsentMessage;
}

const withFiles = async (unsent: UnsentInRoom) => ({
  ...unsent,
  files: (await readUnsentFiles(unsent.message.id)) ?? [],
});

/** Both stores may have the same ones. */
function messagesOfOthers(user?: string): UnsentInRoom[] {
  const found = new Map<string, UnsentInRoom>();
  for (const store of messageStores()) {
    for (const [roomId, messages] of Object.entries(readUnsent(store))) {
      for (const message of messages) {
        if (String(message.userId) !== user) found.set(message.id, { roomId, message });
      }
    }
  }
  return [...found.values()];
}

async function toPutAway({ id, e: file }: UnsentFile): Promise<PutAwayFile> {
  const { name, type, lastModified } = file;
  const [, base64] = (await readAsDataUrl(file)).split(',');
  return { id, name, options: { type, lastModified }, base64 };
}

function fromPutAway({ id, name, options, base64 }: PutAwayFile): UnsentFile {
  return { id, e: new File([fromBase64(base64)], name, options) };
}
