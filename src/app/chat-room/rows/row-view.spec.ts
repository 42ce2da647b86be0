/*
 * Checks in two tables what rowView offers for a message and how deliveryMark names its progress.
 * The cases start from one message of the reader's own, a fixed clock and a permissive room, and
 * state only what differs.
 */
import { toChatMessage } from '../chat-message';
import type { ChatMessageRecord } from '../chat-records';
import { RowContext, deliveryMark, rowView } from './row-view';

/**
 * The 40 seconds show that whole minutes are counted: 11:30:01 is 30 minutes back and can be
 * undone, though 39 seconds more have passed, while 11:29:59 is 31.
 */
const now = Date.parse('2026-03-01T12:00:40Z');
const row = (fields: ChatMessageRecord) =>
  toChatMessage({ id: 7, userid: 34, sent: 100, ...fields });
/**
 * The time names no zone and is read as UTC, like the clock above.
 */
const deletedAt = (time: string) => ({
  messageStatus: 0,
  messageDeletedTime: `2026-03-01 ${time}`,
});
/**
 * Everything is allowed here, so each difference in a case takes something away.
 */
const context: RowContext = {
  ...{ currentUser: 34, enableSign: true, enableFlagging: true },
  ...{ isSelecting: false, isArchivedMessage: false, takesReplies: true },
};

// Mentions come as numbers, strings or one text, yet must all match the number 34. An urgent
// message shows its priority in place of the mention.
it.each<[string, ChatMessageRecord, Partial<RowContext>, string]>([
  ['an own message', {}, {}, 'hasMenu canSign canReply canFlag'],
  [
    "somebody else's",
    { userid: '61', mentionedUsers: ['34'] },
    {},
    'showMention hasMenu canReply canFlag',
  ],
  [
    'one whose mentions came as text',
    { userid: 61, mentionedUsers: '62,34' },
    {},
    'showMention hasMenu canReply canFlag',
  ],
  [
    'an urgent one, live',
    { userid: 61, priorityId: 1, mentionedUsers: [34] },
    {},
    'showPriority hasMenu canReply canFlag',
  ],
  ['a signed one', { sign: 'a.png' }, { enableFlagging: false }, 'showSignature hasMenu'],
  ['one that is sending', { id: '002-1' }, {}, 'hasMenu'],
  ['one in a broadcast', {}, { takesReplies: false, enableSign: false }, 'hasMenu canFlag'],
  ['an archived one', {}, { isArchivedMessage: true, takesReplies: false }, 'hasMenu canSign'],
  ['one among those to tick', {}, { isSelecting: true }, ''],
  [
    'one deleted 30 minutes ago',
    { ...deletedAt('11:30:01'), priorityId: 1, sign: 'a.png' },
    {},
    'canUndo',
  ],
  ['one deleted 31 minutes ago', deletedAt('11:29:59'), {}, ''],
  ["somebody else's deleted one", { ...deletedAt('11:59:00'), userid: 61 }, {}, ''],
])('%s shows and offers what it may', (_case, fields, differences, expected) => {
  const view = rowView(row(fields), { ...context, ...differences }, now);
  // Names that begin with "is" are left out. The rest keep the order in which rowView returns
  // them, so the expected texts depend on that order.
  const shown = Object.entries(view).filter(([name, value]) => value && !name.startsWith('is'));
  expect(shown.map(([name]) => name).join(' ')).toBe(expected);
});

const read = { readUsers: [{ userid: 61 }] };
// The message was sent at 100: activity at 99 is too early to count as read, 100 is enough, and
// without readers it stays at sent.
it.each<[ChatMessageRecord, number | undefined, string | undefined]>([
  [{ id: '002-1' }, undefined, 'sending'],
  [{ id: '002-1', failed: true }, 100, 'notSent'],
  [read, undefined, undefined],
  [read, 99, 'sent'],
  [read, 100, 'read'],
  [{}, 100, 'sent'],
])('marks %j at the activity %s as %s', (fields, lastUserActivity, mark) => {
  expect(deliveryMark(row(fields), lastUserActivity)).toBe(mark);
});
