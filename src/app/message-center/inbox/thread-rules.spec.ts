/*
 * Checks the rules behind the rows without any component: which options a thread offers, what
 * opening does to unread counts, and how an archive request is put together. The options are
 * folded into one text per case, so a table shows the swipe buttons and the sheet behind them at a
 * glance.
 */
import { InboxThread } from '../store/inbox.records';
import { inboxArchiveRequest } from './archive-requests';
import { ThreadRights, sheetOptions, swipeOptions } from './thread-options';
import { afterOpening } from './thread-rules';

/**
 * Staff may do everything. Each case takes rights away from here, so the difference in the outcome
 * comes from what the case names.
 */
const staff = {
  ...{ isArchived: false, enableFlagging: true },
  ...{ mayForward: true, mayTag: true, showArchive: true },
};
const patient = { mayForward: false, mayTag: false, showArchive: false };

it.each<[Partial<InboxThread>, Partial<ThreadRights>, string]>([
  [{}, {}, 'more(pin flag forward tags) archive'],
  [{ pinnedStatus: true, isPatientInitiatedChat: true }, {}, 'more(unpin forward tags) archive'],
  [{ messageCategory: 'masked' }, {}, 'more(pin flag tags) archive'],
  [{}, { mayForward: false, mayTag: false, enableFlagging: false }, 'archive'],
  [{}, patient, 'more(pin flag)'],
  [{}, { ...patient, enableFlagging: false }, ''],
  [{ isSelfArchived: true }, { isArchived: true }, 'restore'],
  [{ isSelfArchived: false }, { isArchived: true }, ''],
])('the options of %j with %j', (fields, own, expected) => {
  const thread = { chatroomId: 1, messageCategory: 'general', ...fields };
  const rights = { ...staff, ...own };
  const more = sheetOptions(thread, rights).map(({ action }) => action);
  // The sheet's actions appear only if "More" itself is offered. That is why the case without
  // flagging, tagging and forwarding reads just 'archive', although sheetOptions would still
  // return pin.
  const shown = swipeOptions(thread, rights).map(({ action }) =>
    action === 'more' ? `more(${more.join(' ')})` : action,
  );
  expect(shown.join(' ')).toBe(expected);
});

it('opening a reply leaves the other replies unread', () => {
  const replies = [
    { chatroomId: 2, unreadCount: 2 },
    { chatroomId: 3, unreadCount: 3 },
  ];
  // The 5 unread are the 2 and 3 of the replies.
  const masked: InboxThread = {
    chatroomId: 1,
    hasUnreadMessages: true,
    childExpanded: true,
    maskedSubCount: 2,
    maskedUnreadCount: 5,
    maskedReplyMessages: replies,
  };
  // Opening the parent alone reads none of its replies, so it stays unread.
  expect(afterOpening(masked).hasUnreadMessages).toBe(true);
  // Takes the first reply's 2 from 5 and leaves 3. The other reply keeps its own count.
  const afterFirst = afterOpening(masked, replies[0]);
  expect(afterFirst).toMatchObject({
    maskedUnreadCount: 3,
    hasUnreadMessages: true,
    childExpanded: false,
    maskedReplyMessages: [{ unreadCount: 0 }, { unreadCount: 3 }],
  });
  // Starts from the result before: 3 less 3 is 0, and only now is the parent read.
  expect(afterOpening(afterFirst, replies[1]).hasUnreadMessages).toBe(false);
});

it('archives masked threads after the others, one’s own with its base room', () => {
  // The creator is text while the user id below is a number, so the two have to match across
  // types.
  const masked = { messageType: 2, createdby: '34' };
  const request = inboxArchiveRequest(
    [
      { ...masked, chatroomId: 1, id: 11, invited_status: '0', initiatedBaseId: 8 },
      { chatroomId: 2, id: 12, messageType: 0 },
      { ...masked, chatroomId: 3, id: 13, invited_status: '1', initiatedBaseId: 9 },
    ],
    { userId: 34, displayName: 'Ann Lee' },
  );
  // Room 2 moves to the front although it was given second, while allIds keeps the given order. Of
  // the base rooms only 9 is added, from the thread with invited_status '1'. Base 8 is left out,
  // and that thread is sent with baseId '0'. Arrays must match in length too, so an extra room
  // would fail.
  expect(request).toMatchObject({
    chatroomIdsArchive: [2, 1, 3, 9],
    maskedMessagesArchivedRoomIds: [1, 3, 9],
    maskedMessagesArchive: [{ chatroomId: 1, baseId: '0', userId: 34 }, { chatroomId: 3 }],
    allIds: [11, 12, 13],
  });
});
