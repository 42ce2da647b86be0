import type { MessagePriority } from '../constants/chat-enumerations';
import { storageKeys } from '../constants/storage-keys';
import { isPlainObject } from '../helpers/blank';
import { parseJsonDeep } from '../helpers/json';
import { messageStores } from './unsent-messages';

/**
 * What is half written to a room, for all tabs and after a reload. The end of the session empties the
 * store, on phones only the user's own sign-out.
 */
export interface KeptDraft {
  message: string;
  priority: MessagePriority;
}

type UserId = number | string | undefined;

export function readKeptDraft(userId: UserId, place: string): KeptDraft | undefined {
  return find(readDrafts(), userId, place);
}

/**
 * What another tab has made of this draft, or nothing where the event is about something else. A store
 * that is emptied as a whole says nothing of a draft: a tab also does that when it could not start.
 */
export function changeInOtherTab(
  { key, storageArea, oldValue, newValue }: StorageEvent,
  userId: UserId,
  place: string,
): { draft?: KeptDraft } | undefined {
  if (key !== storageKeys.drafts || storageArea !== store()) return undefined;
  const [before, draft] = [oldValue, newValue].map((text) => find(parse(text), userId, place));
  const isSame = before?.message === draft?.message && before?.priority === draft?.priority;
  return isSame ? undefined : { draft };
}

/** The markup of all that is half written. A priority may be kept without any. */
export function draftTexts(userId: UserId): string[] {
  return Object.entries(readDrafts())
    .filter(([key]) => key.startsWith(keyOf(userId, '')))
    .flatMap(([, { message }]) => message || []);
}

export function keepDraft(userId: UserId, place: string, draft: KeptDraft | undefined): void {
  const all = readDrafts();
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

/** By user and place. */
export const readDrafts = () => parse(store().getItem(storageKeys.drafts));

function parse(text: string | null): Record<string, KeptDraft> {
  const kept = parseJsonDeep(text);
  return isPlainObject(kept) ? (kept as unknown as Record<string, KeptDraft>) : {};
}

function find(all: Record<string, KeptDraft>, userId: UserId, place: string) {
  const kept: KeptDraft | undefined = all[keyOf(userId, place)];
  return typeof kept?.message === 'string' ? kept : undefined;
}
