/*
 * Tests the inbox list and its query with a real thread store and a faked client, whose replies
 * the tests give by hand. `open` builds an app and begins a visit; `answer` then replies to the
 * latest request, so a test can send events before or between replies. Opening again replaces the
 * app but keeps the browser's storage, which is how a later visit is played. The tests watch
 * whether rows, store and unread total move together or stay apart.
 */
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute } from '@angular/router';
import { Subject } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { InboxService } from '../../core/inbox/inbox-service';
import { SocketService } from '../../core/socket/socket-service';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { InboxClient } from '../store/inbox-client';
import { InboxListQuery, InboxPage, InboxThread } from '../store/inbox.records';
import { ThreadStore } from '../store/thread-store';
import { InboxList } from './inbox-list';
import { InboxQuery } from './inbox-query';

/**
 * The order equals the room id, so higher ids come first unless a test overrides it.
 */
const thread = (chatroomId: number): InboxThread => ({ chatroomId, messageOrder: chatroomId });
const idsOf = (rows: readonly InboxThread[] | undefined) => rows?.map((row) => row.chatroomId);
const flagged = {
  filter: {
    flagValue: 3,
    priorityValue: 0,
    mentionUsers: false,
    unread: false,
    tags: '4,5',
    chatThreadTypes: [],
  },
};

// The filters outlive an app, so without this one test would start with the filter of another.
beforeEach(() => {
  localStorage.clear();
  sessionStorage.clear();
});

/** A page that is about to be shown, in an app of its own whose store holds thread 1. */
function open(type = 'active') {
  const requests: { query: InboxListQuery; reply: Subject<InboxPage> }[] = [];
  const client = {
    fetchAllMessages: (query: InboxListQuery) => {
      requests.push({ query, reply: new Subject() });
      return requests.at(-1)!.reply;
    },
  };
  const notify = vi.fn();
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      InboxList,
      InboxQuery,
      { provide: ActivatedRoute, useValue: { snapshot: { params: { type } } } },
      { provide: ActivityService, useValue: { trackActivity: vi.fn() } },
      { provide: CommonService, useValue: { notifySearchFilterApplied: notify } },
      { provide: InboxClient, useValue: client },
      { provide: InboxService, useValue: { getMessageFormCounts: vi.fn() } },
      { provide: SocketService, useValue: {} },
    ],
  });
  // Filled before the visit begins, because the cached rows are read from the store at that
  // moment.
  const store = TestBed.inject(ThreadStore);
  store.setMessageList([thread(1)]);
  store.setUnreadTotal(7);
  const [list, query] = [TestBed.inject(InboxList), TestBed.inject(InboxQuery)];
  // These become the usual sites; a filter on other sites makes the list a narrowed one.
  query.initialSiteData([7, 9]);
  query.enter();
  const answer = async (ids: number[], failed = false) => {
    const page = { message: ids.map(thread), totalUnreadMessagesCount: ids.length, failed };
    requests.at(-1)!.reply.next(page);
    // The list hands its rows to the store in a microtask after the reply; a timeout lets that run
    // first.
    await new Promise((resolve) => setTimeout(resolve));
  };
  const events = TestBed.inject(SharedService).messageListUpdated;
  return { list, query, store, requests, answer, events, notify };
}

it('shows the store’s threads at once, and hands it only the whole inbox', async () => {
  const { list, query, store, answer } = open();
  expect(idsOf(list.rows())).toEqual([1]);
  await answer([3, 2]);
  expect(idsOf(store.messageList())).toEqual([3, 2]);

  // Site 7 alone differs from the usual 7 and 9, so the rows go at once and the answer [3] does
  // not reach the store. Removing 3 does reach it, which turns [3, 2] into [2].
  query.filterSitesData([7]);
  expect(list.rows()).toEqual([]);
  await answer([3]);
  list.remove(3);
  expect(idsOf(store.messageList())).toEqual([2]);
});

it('keeps rows, store and total when a fetch fails', async () => {
  const { list, store, answer, events } = open();
  // The first page is still on its way, so the room is only marked and no further request is made.
  events.next({ chatRoomId: 1 });
  expect(list.staleRoomId()).toBe(1);
  // A failed page throws before the total is set, so 7 stays; the mark on the room is cleared all
  // the same.
  await answer([], true);
  expect(list.paged.status()).toBe('failed');
  expect([idsOf(list.rows()), idsOf(store.messageList())]).toEqual([[1], [1]]);
  expect([store.messageUnreadCount(), list.staleRoomId()]).toEqual([7, undefined]);
});

it('merges events, and keeps the objects of the other rows', async () => {
  const { list, answer, events } = open();
  await answer([4, 3, 2]);
  const [, untouched] = list.rows();
  // Order 9 lifts thread 2 above 4 and 3. The pinned thread 1 is new and goes before them, giving
  // [1, 2, 4, 3], and removing 4 leaves [1, 2, 3].
  events.next({ message: { ...thread(2), messageOrder: 9 }, incrementCount: 1 });
  events.next({ message: { ...thread(1), pinnedStatus: true }, incrementCount: 1 });
  events.next({ message: thread(4), incrementCount: 0, removeThread: true });
  expect(idsOf(list.rows())).toEqual([1, 2, 3]);
  expect(list.rows()[2]).toBe(untouched);
  expect(list.pinnedIndex()).toBe(1);
});

it('asks again when a message overtakes the answer, which may not hold it', async () => {
  const { requests, answer, events } = open();
  // Arrives during the first fetch and marks its answer as stale, so the reply [1] leads to a
  // second request. Nothing changes during that one, so there is no third.
  events.next({ message: thread(5), incrementCount: 1 });
  await answer([1]);
  await answer([5, 1]);
  expect(requests).toHaveLength(2);
});

it('the title counts no thread again that was read or archived while a page was on its way', async () => {
  const { list, store, requests, answer } = open();
  const page = Array.from({ length: 20 }, (_, index) => 40 - index);
  // Lowers the total while the first page is on its way. The reply sets it to 20 again, so the
  // list must ask once more for a count that knows of the change.
  list.uncount(1);
  await answer(page);
  expect(requests).toHaveLength(2);
  await answer(page);
  void list.paged.loadMore();
  // A later page does not set the total, so this time the lowered count, 20 - 1 = 19, has to
  // survive the reply.
  list.uncount(1);
  await answer(page);
  expect(store.messageUnreadCount()).toBe(19);
});

it('keeps the place of who had scrolled on when the connection comes back', async () => {
  const { list, store, answer, events } = open();
  // Ids from high to low with both ends included: `down(60, 41)` holds 20.
  const down = (from: number, to: number) =>
    Array.from({ length: from - to + 1 }, (_, index) => from - index);
  await answer(down(60, 41));
  void list.paged.loadMore();
  await answer(down(40, 21));

  // 61 is new, and 50 was archived on another device.
  events.next('update');
  // Thread 50 lies within the span that this page covers but is not in it, so it goes. Those from
  // 40 down are below the span and stay.
  await answer([...down(61, 51), ...down(49, 41)]);
  expect(idsOf(list.rows())).toEqual([...down(61, 51), ...down(49, 21)]);
  expect(store.messageList()).toEqual(list.rows());

  // More has happened than one page tells, or all older threads have gone.
  for (const page of [down(99, 80), down(99, 90)]) {
    // The page 99 to 80 shares no thread with the rows, so older ones cannot be joined without a
    // possible gap. The page 99 to 90 has only 10 rows, so nothing older is left to keep.
    events.next('update');
    await answer(page);
    expect(idsOf(list.rows())).toEqual(page);
  }
});

it('leaves store, title and badge alone in the archive', async () => {
  const { list, store, answer, events } = open('archived');
  expect(list.rows()).toEqual([]);
  await answer([2]);
  // Thread 1 is neither listed here nor removed from the inbox, so the archive ignores its news.
  events.next({ message: thread(1), incrementCount: 1 });
  list.uncount(3);
  expect([idsOf(list.rows()), idsOf(store.messageList())]).toEqual([[2], [1]]);
  expect(store.messageUnreadCount()).toBe(7);
});

it('gives each list its own stored filter, and tells of it at each visit', () => {
  const dates = { from: '01/05/2024', to: '01/31/2024' };
  const { query } = open();
  query.filterData(flagged);
  query.searchMessage('12');
  query.loadFilterData({ text: 2, dates });

  const archive = open('archived');
  // The flag, the search and the dates were set for the active list, and the archive starts
  // without them.
  expect(archive.requests[0].query).toMatchObject({ searchKeyword: '', flagValue: 0 });
  expect(archive.notify).toHaveBeenLastCalledWith(false);
  archive.query.loadFilterData({ text: 0 });

  const again = open();
  // A narrowed list does not begin with the store's threads, as these are the whole inbox.
  expect(again.list.rows()).toEqual([]);
  expect(again.requests[0].query).toMatchObject({
    searchKeyword: '12',
    flagValue: 3,
    filterTags: [4, 5],
    selectedDateOptions: 2,
    dateRange: dates,
  });
  // Catching up is not a visit, so the notice is not repeated; entering again does repeat it.
  again.events.next('update');
  expect(again.notify.mock.calls).toEqual([[true]]);
  again.query.enter();
  expect(again.notify.mock.calls).toEqual([[true], [true]]);
  again.query.loadFilterData({ text: 4 });
  expect(again.notify).toHaveBeenLastCalledWith(false);

  // The choice 4 came without dates, so the stored range is emptied. The archive keeps its own
  // choice of 0.
  expect(open().requests[0].query.dateRange).toEqual({ from: '', to: '' });
  expect(open('archived').requests[0].query.selectedDateOptions).toBe(0);
});

it('ends a pull to refresh, which asks for every flag, also when it is overtaken', async () => {
  const { query, requests } = open();
  query.filterData(flagged);
  const pull = query.doRefresh();
  query.searchMessage('pump');
  // The pull's own request gets no reply; it ends because the search has taken its place. The flag
  // was dropped for the pull alone, so the search asks for 3 again.
  await pull;
  expect(requests.slice(-2).map((request) => request.query.flagValue)).toEqual([0, 3]);
});
