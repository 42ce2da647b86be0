/*
 * Checks the mark beside an own message and the lines that replace a deleted one, with rows that
 * hold only the fields these functions read.
 */
import type { ChatMessage } from '../../chat-room';
import { deletionLines, markOf } from './chat-row-view';

const row = (fields: object) =>
  ({ id: '7', sent: 100, messageStatus: 1, ...fields }) as ChatMessage;

// Sent at 100: activity at 99 leaves it `sent`, while 100 itself already counts as `read`.
it.each([
  ['a-b', 200, 'sending'],
  ['7', undefined, undefined],
  ['7', 99, 'sent'],
  ['7', 100, 'read'],
])('marks the own message %s, the room last read at %s', (id, lastUserActivity, mark) => {
  expect(markOf(row({ id }), lastUserActivity)).toBe(mark);
});

// Status 1 yields no lines despite its history. A single action gives the plain line, without
// index or action; three are numbered downwards from 3.
it.each([
  [1, [1, 0], []],
  [0, [0], [[undefined, undefined]]],
  [
    0,
    [0, 1, 0],
    [
      [3, 'deleted'],
      [2, 'restored'],
      [1, 'deleted'],
    ],
  ],
])('tells the deletions of a message with status %i after %o', (messageStatus, actions, lines) => {
  const deleteUndoHistory = actions.map((actionType) => ({ actionType }));
  const told = deletionLines(row({ messageStatus, deleteUndoHistory }));
  expect(told.map(({ params }) => [params['index'], params['action']])).toEqual(lines);
});
