/*
 * Drives the thread store from outside: socket events go in through a fake socket, HTTP requests
 * are answered by hand, and the tests look at the resulting rows, totals, change notices and
 * acknowledgements. Before each test a session is opened and the connection reported, which leaves
 * a first list request waiting. Most tests let start answer it and then send their own events.
 * Since the answers are flushed by hand, a test decides in which order events and answers cross.
 */
import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { FakeSocket } from '../../../testing/fake-socket';
import { openLiveSession } from '../../../testing/live-session';
import { LostMembership } from '../../core/inbox/lost-membership';
import type { MessagePollingArgs } from '../../core/socket/socket-protocol';
import { SessionIdleTime } from '../../core/state/session-idle-time';
import { SharedService } from '../../core/state/shared-service';
import type { NewThreadAck } from '../message-center.events';
import { InboxSync } from './inbox-sync';
import { InboxThread } from './inbox.records';
import { ThreadStore } from './thread-store';

const [list, replies, counts] = ['inbox-list.php', 'reply-messages.php', 'inbox-counts.php'];
const serverError = { status: 500, statusText: 'Error' };

describe('the thread store', () => {
  let socket: FakeSocket;
  let shared: SharedService;
  let store: ThreadStore;
  // One mutable object stands in for the router, so a test changes the open page by assigning url
  // between events.
  let router: { url: string };
  let told: unknown[];
  const notPartOfChatRedirect = vi.fn();

  // match also takes the requests it finds off the open list, so each call returns just those made
  // since the last one. An empty result means that nothing new was asked.
  const requests = (endpoint: string) =>
    TestBed.inject(HttpTestingController).match(({ url }) => url.endsWith(endpoint));
  const poll = (args: MessagePollingArgs) => socket.receive('messagePolling', { args });
  const order = () => store.messageList()?.map(({ chatroomId }) => chatroomId);
  // The app-wide count and the store's own count, which the tests expect to move together.
  const totals = () => [shared.messageCount(), store.messageUnreadCount()];
  const thread = (message: object) => ({ success: true, data: { message } });

  // Answers the request left by beforeEach and sets both totals to 5, whatever the rows say about
  // their own unread counts. Clearing told drops the notices of this first fill, so told[0] is the
  // first change made by the test itself.
  function start(...messages: InboxThread[]): void {
    requests(list)[0].flush({ data: { messages, totalUnreadMessagesCount: 5 } });
    shared.messageCount.set(5);
    told.length = 0;
  }

  beforeEach(async () => {
    router = { url: '/forms' };
    socket = await openLiveSession([
      { provide: Router, useValue: router },
      { provide: SessionIdleTime, useValue: {} },
      { provide: LostMembership, useValue: { notPartOfChatRedirect } },
    ]);
    shared = TestBed.inject(SharedService);
    store = TestBed.inject(ThreadStore);
    told = [];
    shared.messageListUpdated.subscribe((change) => told.push(change));
    // Has to be stored before the connection is reported, because the list request reads the
    // chosen sites when it is built.
    localStorage.setItem('selectedSites', '[7,9]');
    TestBed.inject(InboxSync).socketConnected();
  });

  it('is filled at each connection, and keeps what it has when that fails', () => {
    const [first] = requests(list);
    expect(first.request.body).toMatchObject({ page: 1, filter: { siteIds: [7, 9], flagId: 0 } });
    // Text numbers are converted only for the fields the client lists: unreadCount turns from '2'
    // into 2, while messagePriorityUnread is not among them and stays '0'.
    const messages = [{ chatroomId: '1', unreadCount: '2', messagePriorityUnread: '0' }];
    first.flush({ data: { messages, totalUnreadMessagesCount: 2 } });
    // The action 'all' is sent for a delivery without a read time, so filling the list marks
    // messages as delivered, not as read.
    expect(requests('and-update.php')[0].request.body).toMatchObject({ action: 'all' });

    TestBed.inject(InboxSync).socketConnected();
    requests(list)[0].flush(null, serverError);
    expect(store.messageList()).toEqual([
      { chatroomId: 1, unreadCount: 2, messagePriorityUnread: '0' },
    ]);
    // One notice for two connections: the failed fill changes nothing and announces nothing.
    expect([store.messageUnreadCount(), told]).toEqual([2, ['update']]);
  });

  it('is not fetched in a session that a link has opened', () => {
    // Takes the request of the first connection away, or it would be found by the check at the
    // end.
    start();
    shared.userData.update((user) => ({ ...user!, appLessSession: true }));
    TestBed.inject(InboxSync).socketConnected();
    expect(requests(list)).toEqual([]);
  });

  it('moves a thread up behind the pinned ones, counts its message and touches no other row', () => {
    start(
      { chatroomId: 1, messageOrder: 10, pinnedStatus: true },
      { chatroomId: 2, messageOrder: 30 },
      {
        chatroomId: 3,
        messageOrder: 20,
        unreadCount: 2,
        messagePriorityUnread: 1,
        isSelfMessage: true,
      },
    );
    // Kept to compare by identity later: a row that did not change must remain the very same
    // object.
    const untouched = store.find(2);
    poll({
      chatroomId: '3',
      messageId: 9,
      message: 'Hi',
      sentTime: 40,
      priorityId: 3,
      mentionedUsers: '61,34',
    });
    // Room 3 gets order 40 and passes room 2 with 30, but room 1 stays on top with only 10 because
    // it is pinned.
    expect(order()).toEqual([1, 3, 2]);
    expect(store.find(2)).toBe(untouched);
    expect(store.find(3)).toMatchObject({
      message: 'Hi',
      unreadCount: 3,
      messagePriorityUnread: 1,
      messageMentionUnread: 1,
      isSelfMessage: false,
    });
    // One message takes both totals from 5 to 6 without asking the server for its counts. The
    // mention is noticed because 34, the session's user, is in the list of mentioned users.
    expect([totals(), requests(counts)]).toEqual([[6, 6], []]);
    expect(told[0]).toEqual({ message: store.find(3), incrementCount: 1, chatThreadType: '' });
    expect(socket.payload('messagePollingAck')).toMatchObject({ userid: 34, messageId: 9 });
  });

  it('neither takes nor acknowledges what concerns only a discussion group’s members', () => {
    start({ chatroomId: 1 });
    poll({ chatroomId: 1, pdgUpdate: true });
    expect([told, socket.payload('messagePollingAck')]).toEqual([[], undefined]);
  });

  it('shows the badge for every room but the one that is open just then', () => {
    start({ chatroomId: 1 }, { chatroomId: 2 });
    // The open room is recognised by the id in the path, with the query behind it ignored.
    router.url = '/message-center/messages/active/chat/1?createdBy=61';
    poll({ chatroomId: 1 });
    expect(shared.hideMessageCount()).toBe(true);
    poll({ chatroomId: 2 });
    expect(shared.hideMessageCount()).toBe(false);
  });

  // Three events arrive before any answer, so three requests are under way. The answers carry
  // message ids 1, 4 and 2, each with as many unread. The late answer with 2 must not undo the
  // newer row with 4, and the event for message 4 is already contained in that row. The totals end
  // at 5 + 4 = 9.
  it('lists and counts a new thread once, however its events and answers cross', () => {
    start({ chatroomId: 1, messageOrder: 10 });
    const event = (messageId: number) => ({ chatroomId: 7, messageId, sentTime: 20 });
    const row = (id: number) => ({
      chatroomId: 7,
      id,
      unreadCount: id,
      sent: 20,
      messageOrder: 20,
    });
    [1, 2, 3].forEach((id) => poll(event(id)));
    const answers = requests(list);
    [1, 4, 2].forEach((id, index) => answers[index].flush(thread(row(id))));
    poll(event(4));
    expect([order(), store.find(7)?.unreadCount, totals()]).toEqual([[7, 1], 4, [9, 9]]);
  });

  // Room 7 is not loaded, so it is unknown how many of its 4 unread messages the total of 5
  // already includes. Adding them would give 9. Instead the store asks again with the same filter
  // and takes over the server's 6.
  it('does not count twice what was unread in a thread of a later page', () => {
    start({ chatroomId: 1 });
    store.setUnreadTotal(5, { unread: true });
    poll({ chatroomId: 7, messageId: 9 });
    requests(list)[0].flush(thread({ chatroomId: 7, id: 9, unreadCount: 4 }));

    const [recount] = requests(list);
    expect(recount.request.body).toMatchObject({ page: 1, filter: { unread: true } });
    recount.flush({ data: { messages: [], totalUnreadMessagesCount: 6 } });
    expect([store.messageUnreadCount(), order()]).toEqual([6, [7, 1]]);
  });

  it('asks four times for a thread that stays missing, and once when the request fails', () => {
    start();
    poll({ chatroomId: 7, messageId: 1 });
    // Each refusal triggers the next request at once, without a timer. The first three are
    // acknowledged as retry and the fourth as unknown, after which no request is left.
    for (let turn = 0; turn < 4; turn++) requests(list)[0].flush({ success: false });
    poll({ chatroomId: 8, messageId: 2 });
    requests(list)[0].flush(null, serverError);
    const statuses = socket.emitted
      .filter(({ name }) => name === 'messagePollingNewThreadAck')
      .map(({ args }) => (args[0] as NewThreadAck).status);
    expect(statuses).toEqual(['retry', 'retry', 'retry', 'unknown', 'failed without retry']);
    expect(requests(list)).toEqual([]);
  });

  // Removing 7 unread from a total of 5 stops at 0 instead of going to -2, though the notice still
  // carries the full -7. Room 2 is unknown, and its removal must not cause a fetch.
  it('takes a removed thread out, and does not fetch one that it never had', () => {
    start({ chatroomId: 1, unreadCount: 7 });
    poll({ chatroomId: 1, removeChatroomFromListOnPolling: true });
    expect(told[0]).toMatchObject({ incrementCount: -7, removeThread: true });
    poll({ chatroomId: 2, removeChatroomFromListOnPolling: true });
    expect([order(), totals(), requests(list)]).toEqual([[], [0, 0], []]);
  });

  // Tag 5 is already on the thread and is not added again, which gives 5, 6 and 9. Removing it by
  // the text '5' matches the number 5 and also drops message tag 9, so only tag 6 remains. Tag
  // changes leave the unread totals alone.
  it('adds a tag once, and takes the other level’s tags along with a removed one', () => {
    const tag = (id: number) => ({ id, name: `Tag ${id}` });
    const change = (fields: object) =>
      poll({ chatroomId: 1, customData: { action: 'updateInboxTags', ...fields } });
    start({ chatroomId: 1, messageTagList: [{ ...tag(5), type: 'thread' }] });
    change({ inboxTags: [tag(5), tag(6)], messageTags: [tag(9)] });
    expect(store.find(1)?.messageTagList?.map(({ id }) => id)).toEqual([5, 6, 9]);
    change({ removedInboxTagId: '5' });
    expect(store.find(1)?.messageTagList).toEqual([{ ...tag(6), type: 'thread' }]);
    expect(totals()).toEqual([5, 5]);
  });

  describe('with a masked message', () => {
    const masked: InboxThread = {
      chatroomId: 1,
      messageType: 2,
      messageOrder: 10,
      unreadCount: 0,
      maskedSubCount: 2,
      maskedUnreadCount: 0,
      maskedReplyMessages: [
        { chatroomId: 11, message: 'of Ada', unreadCount: 0 },
        { chatroomId: 12, message: 'of Bo', unreadCount: 0 },
      ],
    };
    // The baseId names the masked message, while the chatroomId added by each test names the reply
    // thread below it.
    const reply = { baseId: 1, meessageFromMaskedChild: true, message: 'Yes', sentTime: 20 };

    it('counts a reply in its own thread and in the sum of the replies', () => {
      start(masked);
      poll({ ...reply, chatroomId: 12 });
      // The message's own unreadCount stays 0; the reply raises maskedUnreadCount and the count of
      // thread 12 alone.
      expect(store.find(1)).toMatchObject({
        unreadCount: 0,
        maskedUnreadCount: 1,
        maskedReplyMessages: [{ unreadCount: 0 }, { unreadCount: 1, message: 'Yes' }],
      });
    });

    it('puts a new reply thread under its message, wherever that has moved meanwhile', () => {
      start(masked, { chatroomId: 2, messageOrder: 5 });
      poll({ ...reply, chatroomId: 13 });
      // Moves room 2 to the top while the replies are still being fetched. The answer must find
      // its message by id, as a remembered position would now point at room 2.
      poll({ chatroomId: 2, sentTime: 30 });
      // Raw rows spell chatroomid and userid in lower case and hold numbers as text. The heading
      // becomes Cy, the name of the sender.
      const raw = { chatroomid: '13', unreadCount: '1', sent: 20, userid: 61, fromName: 'Cy' };
      requests(replies)[0].flush({ message: [raw, { chatroomid: '12' }, { chatroomid: '11' }] });
      expect(store.find(2)?.maskedReplyMessages).toBeUndefined();
      expect(store.find(1)).toMatchObject({ maskedSubCount: 3, maskedUnreadCount: 1 });
      expect(store.find(1)?.maskedReplyMessages?.[0]).toMatchObject({ chatHeading: 'Cy' });
      // Two messages came in, the reply and the one in room 2, so 5 becomes 7.
      expect(totals()).toEqual([7, 7]);
    });

    it('shows a deletion in the reply thread that it happened in, and only there', () => {
      start({ ...masked, message: 'Who needs supplies?' });
      const status = { chatroomId: 12, messageId: 9, isChildThread: true, parentChatRoomId: 1 };
      socket.receive('updateChatMessageDeleteStatus', status);
      const deleted = { chatroomid: '12', id: 9, message: 'deleted', messageStatus: 0 };
      const message = { ...deleted, chatroomId: 12, baseChatroomId: 1 };
      // The answer describes reply thread 12 but names 1 as its base. Its text belongs to the
      // reply thread and must not replace the preview of the masked message.
      requests(list)[0].flush({ success: true, data: { message, baseId: 1 } });
      requests(replies)[0].flush({ message: [deleted, { chatroomid: '11' }] });
      expect(store.find(1)?.message).toBe('Who needs supplies?');
      // The answer lists 12 before 11, yet the stored order stays: the row is updated where it
      // stands.
      expect(store.find(1)?.maskedReplyMessages).toMatchObject([
        { message: 'of Ada' },
        { message: 'deleted', messageStatus: 0 },
      ]);
    });
  });

  it('replaces the preview of a deleted message, and tells the open room', () => {
    const heard = vi.fn();
    shared.messageDeleteRestore.subscribe(heard);
    start({ chatroomId: 1, message: 'secret', messageStatus: 1 });
    socket.receive('updateChatMessageDeleteStatus', { chatroomId: 1, messageId: 9 });
    requests(list)[0].flush(thread({ chatroomId: 1, message: 'deleted', messageStatus: 0 }));
    expect(store.find(1)).toMatchObject({ message: 'deleted', messageStatus: 0 });
    expect(heard).toHaveBeenCalledWith([{ chatroomId: 1, messageId: 9 }]);
  });

  // The same event has three effects. Away from the inbox only the counts are fetched, on the list
  // a refresh is announced, and in an open room the participants are looked up.
  it('meets a change of participants by the page that is open', () => {
    start();
    socket.receive('PDGParticipantUpdate');
    expect(requests(counts)).toHaveLength(1);
    router.url = '/message-center/messages/active';
    socket.receive('PDGParticipantUpdate');
    expect(told).toEqual([{ refresh: true, source: 'PDGParticipantUpdate' }]);

    router.url += '/chat/7?createdBy=61';
    // In the first turn user 34 is still among the participants and nothing happens. In the second
    // only 61 is left, which leads to the single redirect expected below.
    for (const userId of ['34', '61']) {
      socket.receive('PDGParticipantUpdate');
      const [users] = requests('get-room-users.php');
      expect(users.request.params.get('targetId')).toBe('7');
      users.flush({ data: { allParticipants: [{ userId }] } });
    }
    expect(notPartOfChatRedirect).toHaveBeenCalledOnce();
  });
});
