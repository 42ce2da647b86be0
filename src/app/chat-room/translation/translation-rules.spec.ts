/*
 * Checks which rows are worth a request and when a stored translation may be shown, using plain
 * rows and one known translation.
 */
import { toChatMessage } from '../chat-message';
import type { ChatMessageRecord } from '../chat-records';
import { rowsToTranslate, translationOf } from './translation-rules';

const reader = { userId: 34, language: 'en' };
/**
 * The key is a string while the cases give the number 9, so the lookups also rely on toChatMessage
 * turning ids into strings.
 */
const known = new Map([['9', { message: 'Hola', translation: 'Hello', fromLang: 'es' }]]);
/**
 * By default a row is foreign, as "es-MX" gives "es" and the reader has "en". The fields come
 * last, so even an explicit undefined replaces a default.
 */
const row = (fields: ChatMessageRecord) =>
  toChatMessage({ id: 1, userid: 61, message: 'Hola', language: 'es-MX', ...fields });

it.each<[string, ChatMessageRecord[], string[]]>([
  ["all is in the device's language", [{ language: 'en-GB' }], []],
  ['a language is missing', [{ language: undefined }], ['1']],
  ['only notices and own rows are foreign', [{ userid: 0 }, { id: 2, userid: 34 }], []],
  ['one row is foreign', [{}, { id: 2, language: 'en' }], ['1', '2']],
  [
    'the rest is translated, deleted or sending',
    [{ id: 9 }, { messageStatus: 0 }, { id: 'a-1' }],
    [],
  ],
])('asks for the right rows when %s', (_what, rows, ids) => {
  expect(rowsToTranslate(rows.map(row), known, reader).map(({ id }) => id)).toEqual(ids);
});

it('shows a translation only under the text that it was made of', () => {
  const rows = [{ id: 9 }, { id: 9, messageStatus: 0 }, { id: 9, message: 'Adiós' }, { id: 8 }];
  expect(rows.map((fields) => translationOf(row(fields), known))).toEqual([
    'Hello',
    undefined,
    undefined,
    undefined,
  ]);
});
