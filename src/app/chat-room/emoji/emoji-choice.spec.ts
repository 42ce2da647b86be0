/*
 * Checks the recent list and the name search, both as pure functions.
 */
import { EmojiEntry, searchEmoji, withRecent } from './emoji-choice';

const entry = (name: string) => ({ emoji: name, name });

it('keeps the last twenty choices, each once', () => {
  // These are 22 choices with c twice: a drops out when u, the 21st letter, arrives, and the
  // second c only moves to the front.
  const chosen = [...'abcdefghijklmnopqrstuc'].map(entry);
  const recent = chosen.reduce<EmojiEntry[]>(withRecent, []);
  expect(recent.map(({ emoji }) => emoji).join('')).toBe('cutsrqponmlkjihgfedb');
});

it('finds emojis by any part of their name, and drops the other groups', () => {
  const groups = [
    { name: 'Food', emojis: [entry('pie')] },
    { name: 'Flags', emojis: [entry('flag Chile'), entry('flag Peru')] },
  ];
  expect(searchEmoji(groups, 'CHI')).toEqual([{ name: 'Flags', emojis: [entry('flag Chile')] }]);
});
