import { isDeleted, isMessageSending } from '../chat-message';
import type { ChatMessage } from '../chat-records';
import type { Translation } from './translation.records';

/** By message id. */
export type Translations = ReadonlyMap<string, Translation>;

/** "en" of "en-US". */
export function languageOf(tag: string | null | undefined): string {
  return (tag ?? '').split('-')[0];
}

export function translationOf(row: ChatMessage, translations: Translations): string | undefined {
  const known = translations.get(row.id);
  return !isDeleted(row) && known?.message === row.message ? known.translation : undefined;
}

/** The rows of a request; none unless somebody else has written in another or an unknown language. */
export function rowsToTranslate(
  rows: readonly ChatMessage[],
  translations: Translations,
  reader: { userId: number; language: string },
): ChatMessage[] {
  const open = rows.filter(
    (row) =>
      row.message &&
      !isDeleted(row) &&
      !isMessageSending(row.id) &&
      translationOf(row, translations) === undefined,
  );
  const isForeign = ({ userid, language }: ChatMessage) =>
    !!userid && userid !== reader.userId && languageOf(language) !== reader.language;
  return open.some(isForeign) ? open : [];
}
