import type { MessagePriority } from '../constants/chat-enumerations';
import { storageKeys } from '../constants/storage-keys';
import { isPlainObject } from '../helpers/blank';
import { parseJsonDeep } from '../helpers/json';
import { messageStores } from './waiting-messages';

/** What is half written to a room, as it survives a reload. The end of the session empties the store. */
interface KeptDraft {
  message: string;
  priority: MessagePriority;
}

type UserId = number | string | undefined;

export function readKeptDraft(userId: UserId, place: string): KeptDraft | undefined {
  const kept = readAll()[keyOf(userId, place)];
  return typeof kept?.message === 'string' ? kept : undefined;
}

export function hasKeptDraft(userId: UserId): boolean {
  return Object.keys(readAll()).some((key) => key.startsWith(keyOf(userId, '')));
}

export function keepDraft(userId: UserId, place: string, draft: KeptDraft | undefined): void {
  const all = readAll();
  if (draft) all[keyOf(userId, place)] = draft;
  else delete all[keyOf(userId, place)];
  try {
    if (Object.keys(all).length > 0) store().setItem(storageKeys.drafts, JSON.stringify(all));
    else store().removeItem(storageKeys.drafts);
  } catch {
    // The store is full. The page still has the text.
  }
}

/** Another tab may hold the session of somebody else. */
const keyOf = (userId: UserId, place: string) => `${userId} ${place}`;

/** All tabs write to one place, or a message that was sent in one would wait in another. */
const store = () => messageStores()[0];

function readAll(): Record<string, KeptDraft> {
  const kept = parseJsonDeep(store().getItem(storageKeys.drafts));
  return isPlainObject(kept) ? (kept as unknown as Record<string, KeptDraft>) : {};
}
