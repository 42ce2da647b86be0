import { storageKeys } from '../../core/constants/storage-keys';
import type { MessagePriority } from '../../core/constants/chat-enumerations';
import { isPlainObject } from '../../core/helpers/blank';
import { parseJsonDeep } from '../../core/helpers/json';
import { messageStores } from '../../core/storage/waiting-messages';

/** What is half written, as it survives a reload. The end of the session empties the store. */
export interface KeptText {
  message: string;
  priority: MessagePriority;
}

export function readKeptText(key: string): KeptText | undefined {
  const kept = readAll()[key];
  return typeof kept?.message === 'string' ? kept : undefined;
}

export function hasKeptText(start: string): boolean {
  return Object.keys(readAll()).some((key) => key.startsWith(start));
}

export function keepText(key: string, text: KeptText | undefined): void {
  const all = readAll();
  if (text) all[key] = text;
  else delete all[key];
  try {
    if (Object.keys(all).length > 0) store().setItem(storageKeys.drafts, JSON.stringify(all));
    else store().removeItem(storageKeys.drafts);
  } catch {
    // The store is full. The page still has the text.
  }
}

/** All tabs write to one place, or a message that was sent in one would wait in another. */
const store = () => messageStores()[0];

function readAll(): Record<string, KeptText> {
  const kept = parseJsonDeep(store().getItem(storageKeys.drafts));
  return isPlainObject(kept) ? (kept as unknown as Record<string, KeptText>) : {};
}
