import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, convertToParamMap } from '@angular/router';
import { EMPTY, Subject } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { SharedService } from '../../core/state/shared-service';
import type { UserData } from '../../core/state/user-data';
import { MessageCenterService } from '../../message-center';
import { RoomChannel } from '../channel/room-channel';
import type { ChatRoomHistory } from '../chat-records';
import { Room } from '../page/room';
import { RoomHistory } from './room-history';

/**
 * Id and unique id are equal as long as the server has given no number; the acknowledgements below
 * name the row by this value.
 */
const unsent = { id: '002-a', uniqueId: '002-a', userid: 34, message: 'Mine' };

/**
 * Opens room 7 and starts the first load, so `requests[0]` is already waiting for its answer when
 * a test begins.
 */
function openRoom() {
  const requests: { query: Record<string, unknown>; answer: Subject<ChatRoomHistory> }[] = [];
  const channel = {
    message$: new Subject<object>(),
    acknowledged$: new Subject<object>(),
    queueChanged$: EMPTY,
    deleteStatus$: new Subject<number>(),
  };
  const messageCenter = {
    fetchChatMessages: (query: Record<string, unknown>) => {
      // Each request has a Subject of its own, silent until the test calls `next` or `error` on
      // it. That is what allows answers to overtake one another.
      requests.push({ query, answer: new Subject() });
      return requests.at(-1)!.answer;
    },
    getFailedMessages: () => [],
    showIncomingMessage: () => true,
  };
  const snapshot = {
    paramMap: convertToParamMap({ chatRoomId: '7' }),
    queryParamMap: convertToParamMap({}),
    pathFromRoot: [],
  };
  TestBed.configureTestingModule({
    providers: [
      ...[Room, RoomHistory],
      { provide: ActivatedRoute, useValue: { snapshot } },
      { provide: MessageCenterService, useValue: messageCenter },
      { provide: RoomChannel, useValue: channel },
    ],
  });
  // Messages of user 34 count as the user's own, while `answer` and `live` bring those of 61.
  TestBed.inject(SharedService).userData.set({ userId: 34 } as UserData);
  const history = TestBed.inject(RoomHistory);
  const failed = vi.fn();
  // Subscribed before the first load, so that no failure goes uncounted.
  history.failed$.subscribe(failed);
  history.fetchChatMessages();
  return {
    ...{ history, requests, channel, failed },
    refresh: () => history.fetchChatMessages({ showLoader: false }),
    /** Answers with the messages `from` to `to`, each sent at the second of its id. */
    answer: (from: number, to: number, request = requests.at(-1)!) => {
      // The content runs from the newest to the oldest: 1 to 3 gives 3, 2, 1, whereas the rows are
      // expected in ascending order.
      const ids = Array.from({ length: to - from + 1 }, (_, place) => to - place);
      request.answer.next({ content: ids.map((id) => ({ id, userid: 61, sent: id })) });
    },
    live: (id: number) => channel.message$.next({ record: { id, userId: 61, time: id } }),
    ids: () => history.chatMessages()?.map(({ id }) => id) ?? [],
  };
}

it('loses nothing that arrives, is acknowledged or changes while an answer is on its way', () => {
  const { history, channel, answer, live, refresh, ids } = openRoom();
  live(2);
  live(3);
  // Live messages alone don't make a list. They wait for the first answer and are merged with it:
  // 2 is in both, 3 came only live.
  expect(history.chatMessages()).toBeUndefined();
  answer(1, 2);
  expect(ids()).toEqual(['1', '2', '3']);

  history.add(unsent);
  refresh();
  // The refresh was asked for before this, and its answer, 1 to 3, knows neither message 4 nor the
  // sign of 3. Both have to outlast it.
  channel.acknowledged$.next({ uniqueId: unsent.id, id: 4, sent: 4, isDuplicate: true });
  history.updateRow(3, { sign: 'a.png' });
  answer(1, 3);
  expect(ids()).toEqual(['1', '2', '3', '4']);
  expect(history.find(3)?.sign).toBe('a.png');
});

it('takes a server without messages for an empty room', () => {
  const { requests, history } = openRoom();
  requests[0].answer.next({ content: null } as unknown as ChatRoomHistory);
  // An empty list says that an answer has come, while undefined means that none has yet.
  expect(history.chatMessages()).toEqual([]);
});

it('offers earlier messages also if one of a full page can’t be read', () => {
  const { requests, history } = openRoom();
  vi.spyOn(console, 'error').mockReturnValue();
  // Together with the null the page has exactly `messageLoadLimit` entries. Counting only the
  // readable rows would give one less, and the page would pass for the last one.
  const ids = Array.from({ length: AppConstants.messageLoadLimit - 1 }, (_, place) => 90 - place);
  const content = [null, ...ids.map((id) => ({ id, userid: 61, sent: id }))];
  requests[0].answer.next({ content } as ChatRoomHistory);
  expect(history.chatMessages()).toHaveLength(ids.length);
  expect(history.showLoadMore()).toBe(true);
});

it('refreshes after a duplicate that names no id', () => {
  const { history, channel, requests, answer } = openRoom();
  answer(1, 1);
  history.add(unsent);
  channel.acknowledged$.next({ uniqueId: unsent.id, isDuplicate: true });
  // Without an id the unsent row can't become a stored one, so a second request has to bring it.
  expect(requests).toHaveLength(2);
});

it('shows the newest filter only, from page 0, and leaves the time of the newest message', () => {
  const { history, requests, answer, ids } = openRoom();
  answer(21, 40);
  history.loadMoreMessages();
  history.setFilter({ priorityFilterValue: 1 });
  history.setFilter({ priorityFilterValue: 3 });
  // Loading more asks for page 1 with `last` 21, the lowest id shown. Each change of the filter
  // starts over at page 0 with `last` 0.
  expect(
    requests.map(({ query }) => [query['page'], query['last'], query['messageFilter']]),
  ).toEqual([
    [0, 0, '1'],
    [1, 21, '1'],
    [0, 0, '1'],
    [0, 0, '1'],
  ]);
  answer(5, 5);
  // The earlier page and the first choice of filter are answered after the newest one. Both are
  // outdated and must not touch the rows.
  answer(1, 20, requests[1]);
  answer(9, 9, requests[2]);
  expect(ids()).toEqual(['5']);
  expect(history.isLoadingMore()).toBe(false);
  // The filtered list ends with 5, sent at 5, yet the time stays at the 40 of the first load.
  expect(history.sent()).toBe(40);
});

it('keeps earlier pages through a refresh, unless messages are missing in between', () => {
  const { history, answer, live, refresh, ids } = openRoom();
  answer(21, 40);
  history.loadMoreMessages();
  answer(10, 20);
  refresh();
  answer(23, 42);
  // 23 to 42 overlaps the 21 to 40 shown before, so 10 to 22 stay in front: 33 rows in all. The
  // earlier page had only 11 messages, which is why no more are offered.
  expect([ids()[0], ids().length, history.showLoadMore()]).toEqual(['10', 33, false]);

  // 43 to 59 were written while the connection was down.
  live(60);
  refresh();
  answer(60, 79);
  // The page begins with 60, and of the rows shown before only the live one reaches that far.
  // Nothing proves that 42 and 60 are neighbours, so the older rows go and loading more is offered
  // again.
  expect([ids()[0], ids().length, history.showLoadMore()]).toEqual(['60', 20, true]);
});

it('changes a message of an earlier page that is on its way', () => {
  const { history, answer, live, ids } = openRoom();
  answer(21, 40);
  history.loadMoreMessages();
  // Message 15 is not in the list yet, so the change has to be kept until its page arrives.
  history.updateRow(15, { sign: 'a.png' });
  live(41);
  history.add(unsent);
  answer(10, 20);
  expect(history.find(15)?.sign).toBe('a.png');
  // 10 to 20 from the earlier page, 21 to 40 from the first and the live 41 make 32 rows, with the
  // unsent one still last.
  expect(ids()).toEqual([...Array.from({ length: 32 }, (_, place) => String(place + 10)), '002-a']);
});

it('learns at a refresh what was deleted in earlier pages, and undoes nothing newer', () => {
  const { history, requests, answer, refresh } = openRoom();
  answer(41, 60);
  for (const from of [21, 1]) {
    history.loadMoreMessages();
    answer(from, from + 19);
  }
  const untouched = history.find(30);
  // The refresh walks back through the loaded pages. Each answer leads to the next request, whose
  // `last` is the lowest id of the page just received: 0, then 41, then 21.
  refresh();
  answer(41, 60);
  // Changed while 21 to 40 is on its way, so the fetched row 25, which has no sign, must not
  // replace it.
  history.updateRow(25, { sign: 'a.png' });
  answer(21, 40);
  requests.at(-1)!.answer.next({ content: [{ id: 20, userid: 61, messageStatus: 0 }] });

  expect(requests.slice(3).map(({ query }) => query['last'])).toEqual([0, 41, 21]);
  expect([history.find(20)?.messageStatus, history.find(25)?.sign]).toEqual([0, 'a.png']);
  // Compares by identity: 30 came back unchanged and keeps its object.
  expect(history.find(30)).toBe(untouched);
});

it.each<[string, (history: RoomHistory) => void, string, boolean]>([
  ['a silent refresh', (history) => history.fetchChatMessages({ showLoader: false }), '0', false],
  ['a refused refresh', (history) => history.fetchChatMessages({ showLoader: false }), '403', true],
  ['a filter', (history) => history.setFilter({ flagFilterValue: 1 }), '500', false],
  ['an earlier page', (history) => history.loadMoreMessages(), '500', false],
  ['a refused earlier page', (history) => history.loadMoreMessages(), '403', true],
])('after the failure of %s', (_case, ask, status, leaves) => {
  const { history, requests, answer, failed, ids } = openRoom();
  answer(1, 20);
  ask(history);
  requests[1].answer.error(`Error Code: ${status},  Message: …`);
  // The cases with 403 expect `failed$` to emit, those with 0 and 500 do not. The rows and the
  // offer of earlier ones survive either way.
  expect(failed.mock.calls.length > 0).toBe(leaves);
  expect(ids()).toHaveLength(20);
  expect(history.showLoadMore()).toBe(true);
});

it('puts a deleted message in the place of its id, wherever that has moved', () => {
  const { history, channel, requests, answer } = openRoom();
  answer(21, 40);
  channel.deleteStatus$.next(22);
  history.loadMoreMessages();
  answer(1, 20);
  // Meanwhile the earlier page has moved 22 from index 1 to index 21. A place remembered from the
  // time of the request would now hit message 2.
  requests[1].answer.next({ content: [{ id: 22, userid: 61, messageStatus: 0 }] });
  expect(history.chatMessages()!.filter((row) => !row.messageStatus)).toMatchObject([{ id: '22' }]);
  expect(history.chatMessages()![21].id).toBe('22');
});

it.each([
  ['hides a message that came meanwhile', 41, 0, '41'],
  ['hides nothing new', 40, 1, '5'],
])('at a return to the room, a filter that %s', (_what, newest, priority, lastShown) => {
  const { history, requests, answer, ids } = openRoom();
  answer(21, 40);
  history.setFilter({ priorityFilterValue: 1 });
  answer(5, 5);
  history.refresh();
  // Answers the unfiltered page that `refresh` asks for first. Ids up to 40 were seen when the
  // filter was set, so 41 is news and drops the filter, while 40 keeps it.
  answer(newest - 19, newest);
  expect(requests.at(-1)!.query['messagePriority']).toBe(priority);
  answer(...(priority ? ([5, 5] as const) : ([newest - 19, newest] as const)));
  expect(ids().at(-1)).toBe(lastShown);
});

it('drops a filter that would hide what came live, unless the user was there since', () => {
  const { history, requests, channel, answer, live } = openRoom();
  // Plays one return to the room: the unfiltered page is answered up to `newest`, then the
  // priority in the request that follows tells whether the filter survived.
  const isFilteredAfterReturn = (newest: number) => {
    history.refresh();
    answer(newest - 19, newest);
    const isFiltered = requests.at(-1)!.query['messagePriority'] === 1;
    answer(isFiltered ? 5 : newest - 19, isFiltered ? 5 : newest);
    return isFiltered;
  };
  answer(21, 40);
  history.setFilter({ priorityFilterValue: 1 });
  answer(5, 5);
  // A live message of somebody else leaves the seen id at 40, so 41 counts as news.
  live(41);
  expect(isFilteredAfterReturn(41)).toBe(false);

  live(42);
  // Choosing a filter marks all shown rows as seen, 42 among them.
  history.setFilter({ priorityFilterValue: 1 });
  answer(5, 5);
  expect(isFilteredAfterReturn(42)).toBe(true);
  live(43);
  // A message of the user's own raises the seen id to 44, which covers 43 as well.
  channel.message$.next({ record: { id: 44, userId: 34, time: 44 } });
  expect(isFilteredAfterReturn(44)).toBe(true);
});
