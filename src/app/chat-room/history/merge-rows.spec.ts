/*
 * Checks the merging rules on lists written in a shorthand: `rows` builds messages from a text
 * such as "1 2=a b", a rule is applied, and `ids` turns the result back into text for the
 * comparison. Rows that need readers, a status or another author get them through the second
 * parameter of `row`. Where it matters that an object was kept, the tests compare by identity
 * instead.
 */
import { toChatMessage } from '../chat-message';
import type { ChatMessageRecord } from '../chat-records';
import { Rows, addReader, addRow, prependPage, takeNewestPage } from './merge-rows';

/** "7": stored, "7=a": stored under the sender's id a, "a": unsent, "!": a local system message. */
function row(short: string, fields: ChatMessageRecord = {}) {
  // "2=a" gives the id 2 and the unique id 002-a; "a" has no digits, so 002-a serves as both.
  const [, id, own, mark] = /^(\d*)=?([a-z]?)(!?)$/.exec(short)!;
  const uniqueId = own ? `002-${own}` : undefined;
  const userid = mark === '!' ? 0 : 34;
  return toChatMessage({
    ...{ id: id || uniqueId || 'notice-1', uniqueId, userid, sent: 1 },
    ...fields,
  });
}
/**
 * The empty text is caught first, because splitting it would yield one empty entry and thus a row.
 */
const rows = (list: string) => (list ? list.split(' ').map((short) => row(short)) : []);
const ids = (list: Rows) =>
  list.map(({ id }) => id.replace('002-', '').replace('notice-1', '!')).join(' ');

// Take "a b" with "5=b": the twin b is removed, the remaining a is unsent and must stay below, so
// `findLastIndex` gives -1 and 5 lands at index 0.
it.each([
  ['a live message goes above what is unsent', '1 a', '2', '1 2 a'],
  ['an unsent message goes last', '1 a', 'b', '1 a b'],
  ['an acknowledged message takes its place by id', '1 3 a b', '2=a', '1 2 3 b'],
  ['the second of two is acknowledged first', 'a b', '5=b', '5 a'],
  ['a message of the history comes live as well', '1 2', '2', '1 2'],
  ['a stored message is still in the queue', '1 2=a', 'a', '1 2'],
  ['a history without own ids has brought it already', '1 2 a', '2=a', '1 2'],
  ['a local notice stays where it was put', '1 ! a', '2', '1 ! 2 a'],
  ['ids are compared as numbers', '9', '10', '9 10'],
])('addRow: %s', (_case, before, added, after) => {
  const once = addRow(rows(before), row(added));
  expect(ids(once)).toBe(after);
  // Adding a newly built row again shows that ids, not object identity, prevent a double.
  expect(ids(addRow(once, row(added)))).toBe(after);
});

it.each([
  ['queued rows follow in their order', '', '1 2', 'b a', false, '1 2 b a'],
  ['a queued row that the server has shows once', '1 a', '1 2=a', 'a', false, '1 2'],
  ['an unsent row that has left the queue goes', '1 a', '1', '', false, '1'],
  ['earlier pages go when there may be a gap', '1 2', '8 9', '', false, '8 9'],
  ['earlier pages stay otherwise', '1 2 3', '3 4', '', true, '1 2 3 4'],
])('takeNewestPage: %s', (_case, shown, page, queued, keepsEarlier, after) => {
  const newest = { page: rows(page), queued: rows(queued), keepsEarlier };
  expect(ids(takeNewestPage(rows(shown), newest))).toBe(after);
});

it('keeps the objects of rows that a refresh did not change, so that they are not drawn again', () => {
  const shown = rows('1 2');
  const page = [row('1'), row('2', { messageStatus: 0 })];
  const [same, changed] = takeNewestPage(shown, { page, queued: [], keepsEarlier: false });
  expect(same).toBe(shown[0]);
  expect(changed.messageStatus).toBe(0);
});

it('puts an earlier page in front, and no row twice', () => {
  // 3 is in both lists and appears once; a goes because 1 carries its unique id.
  expect(ids(prependPage(rows('3 4 a b'), rows('1=a 2 3')))).toBe('1 2 3 4 b');
});

it("gives a reader to the author's stored messages only, once", () => {
  const shown = [
    row('1', { readUsers: [{ userid: '61' }] }),
    row('2'),
    row('3', { userid: 61 }),
    row('a'),
  ];
  // Row 1 has reader 61 already, though as a string, row 3 was written by 61, and a is unsent.
  // Only row 2 gains a reader.
  const read = addReader(shown, 34, { userid: 61 });
  expect(read.map(({ readUsers }) => readUsers.length)).toEqual([1, 1, 0, 0]);
  expect(read[0]).toBe(shown[0]);
});
