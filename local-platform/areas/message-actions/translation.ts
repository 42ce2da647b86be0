/*
 * Translates chat texts with the word list and stores the translation log entries that the app
 * sends. Both routes first require that the caller may use the rooms named.
 */
import type { TranslationLogEntry } from '../../../src/app/chat-room/translation/translation.records';
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { fieldsOf } from '../../server/incoming';
import { Refusal, type Route } from '../../server/route';
import { requireRoom } from '../messaging/rooms';
import { translate } from './word-list';

declare module '../../world/world' {
  // Adds the field to the type alone; the array must exist before the log route pushes to it.
  interface World {
    translationLogs: TranslationLogEntry[];
  }
}

export const translationRoutes: Route[] = [
  {
    method: 'POST',
    endpoint: ApiEndpoints.messageTranslate,
    answer: ({ user, query, body }, { world }) => {
      requireRoom(world, query['room'], user);
      const { chatroomMessages, ccLang } = fieldsOf(body);
      // The messages arrive as one query string: 'hola&q=gracias' gives two texts, translated in
      // that order.
      const texts = new URLSearchParams(`q=${chatroomMessages}`).getAll('q');
      return { data: { translations: texts.map((text) => translate(text, String(ccLang))) } };
    },
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.translationLogs,
    answer: ({ user, body }, { world }) => {
      if (!Array.isArray(body)) throw new Refusal(422, 'The log must be a list.');
      const entries = body as TranslationLogEntry[];
      // All rooms are checked before the push, so one refused entry keeps the whole list out.
      entries.forEach(({ chatRoomId }) => requireRoom(world, chatRoomId, user));
      world.translationLogs.push(...entries.map((entry) => ({ ...entry, userId: user.id })));
      return { status: 1 };
    },
  },
];
