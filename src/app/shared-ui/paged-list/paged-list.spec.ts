/*
 * Drives a PagedList by hand: fetchPage records the request and returns a Subject, so a test
 * decides when and in which order answers and failures arrive. The checks look at the requests
 * sent, the rows shown and the status. A Subject delivers synchronously, so these can be read on
 * the next line, while the promises of load and loadMore are awaited.
 */
import { Subject } from 'rxjs';
import { untold } from '../../core/interceptors/app-http-interceptor';
import { Page, PageRequest, PagedList, PagedListOptions } from './paged-list';

interface Row {
  id: number | string;
  name?: string;
}

const rows = (...ids: Row['id'][]): Row[] => ids.map((id) => ({ id }));

function setUp(
  pageSize?: number,
  joinPages?: PagedListOptions<Row, string>['joinPages'],
  keepsPlace = false,
) {
  const requests: PageRequest<string>[] = [];
  const answers: Subject<Page<Row> | Row[]>[] = [];
  const list = new PagedList<Row, string>({
    pageSize,
    joinPages,
    keepsPlace,
    idOf: ({ id }) => id,
    fetchPage: (request) => {
      // A request and its Subject share an index in the two arrays, and a retry gets a Subject of
      // its own, as an error ends the old one.
      requests.push(request);
      answers.push(new Subject());
      return answers.at(-1)!;
    },
  });
  return {
    list,
    requests,
    ids: () => list.rows().map(({ id }) => id),
    // Answers the newest request unless told an index.
    answer: (page: Page<Row> | Row[], request = -1) => answers.at(request)!.next(page),
    fail: () => answers.at(-1)!.error(new Error('offline')),
  };
}

describe('PagedList', () => {
  it('repeats the query for later pages, one request at a time, and keeps one row an id', () => {
    const { list, requests, ids, answer } = setUp(2);
    void list.load('whit');
    answer(rows(1, 2));
    void list.loadMore();
    // The page before is still on its way, so this sends nothing.
    void list.loadMore();
    // '2' and 2 count as the same id, so three rows are shown. The next offset is still 4, as it
    // counts the rows received.
    answer(rows('2', 3));
    void list.loadMore();
    expect(ids()).toEqual([1, 2, 3]);
    expect(requests).toEqual([
      { query: 'whit', page: 0, offset: 0 },
      { query: 'whit', page: 1, offset: 2 },
      { query: 'whit', page: 2, offset: 4 },
    ]);
  });

  it('drops the rows and the late answers of an earlier query', async () => {
    const { list, ids, answer } = setUp(2);
    void list.load('old');
    answer(rows(1, 2));
    const superseded = list.loadMore();
    const newest = list.load('new');
    expect(ids()).toEqual([]);
    // This answers the third request, the new query. The page of the old query, at index 1, comes
    // after it and is ignored.
    answer(rows(9));
    answer(rows(3, 4), 1);
    expect(ids()).toEqual([9]);
    // A superseded call resolves to false instead of staying open.
    expect([await superseded, await newest]).toEqual([false, true]);
  });

  // A total outweighs the page's length: one row of two expected leaves more to fetch. An empty
  // page ends the list all the same, or it would ask for ever. A null row counts towards a full
  // page.
  it.each<[string, number | undefined, Page<Row>, string]>([
    ['a full page', 2, { rows: rows(1, 2) }, 'more'],
    ['null in a full page', 2, { rows: [null as unknown as Row, ...rows(1)] }, 'more'],
    ['a short page', 2, { rows: rows(1) }, 'ended'],
    ['rows, without a page size', undefined, { rows: rows(1) }, 'more'],
    ['a full page that reaches the total', 2, { rows: rows(1, 2), total: 2 }, 'ended'],
    ['a short page below the total', 2, { rows: rows(1), total: 2 }, 'more'],
    ['an empty page below the total', 2, { rows: [], total: 2 }, 'ended'],
    ['a full page called the last', 2, { rows: rows(1, 2), isLast: true }, 'ended'],
  ])('after %s', (_, pageSize, page, status) => {
    const { list, answer } = setUp(pageSize);
    void list.load('');
    answer(page);
    expect(list.status()).toBe(status);
  });

  it('refreshes a long list as a whole', () => {
    const { list, requests, ids, answer } = setUp(2, undefined, true);
    void list.load('');
    answer(rows(1, 2));
    void list.loadMore();
    answer(rows(3, 4));
    // With keepsPlace the refresh asks for the four rows shown in one request. Four come back, so
    // that page counts as full and the list may go on at offset 4.
    void list.refresh('');
    answer(rows(0, 1, 3, 4));
    expect([ids(), list.status()]).toEqual([[0, 1, 3, 4], 'more']);
    void list.loadMore();
    answer(rows(5));
    expect(list.status()).toBe('ended');
    expect(requests.map(({ offset, limit }) => [offset, limit])).toEqual([
      [0, 2],
      [2, 2],
      [0, 4],
      [4, 2],
    ]);
  });

  it('keeps its rows when a page fails, and asks for the same page again', async () => {
    const { list, requests, ids, answer, fail } = setUp(2);
    const first = list.load('');
    fail();
    // A failed first page is not an empty list, though it has no rows.
    expect([await first, list.status(), list.isEmpty()]).toEqual([false, 'failed', false]);
    void list.retry();
    answer(rows(1, 2));
    void list.loadMore();
    fail();
    // After a failure loadMore does nothing; it takes a retry to ask for page 1 again, hence two
    // requests for it and not three.
    void list.loadMore();
    expect(ids()).toEqual([1, 2]);
    void list.retry();
    answer(rows(3));
    expect(requests.map(({ page }) => page)).toEqual([0, 0, 1, 1]);
    expect(ids()).toEqual([1, 2, 3]);
  });

  // An answer without rows counts as a failure, even though the request itself succeeded.
  it.each([null, { status: 400 }])('offers a retry for %j in place of rows', async (refusal) => {
    const { list, ids, answer } = setUp(2);
    const first = list.load('');
    answer(refusal as never);
    expect([await first, list.status()]).toEqual([false, 'failed']);
    void list.retry();
    answer(rows(1));
    expect(ids()).toEqual([1]);
  });

  it('shows the old rows until a refresh has come, even one that finds none', () => {
    const { list, requests, ids, answer, fail } = setUp(2);
    list.startWith('whit', rows(1, 2));
    // Without an argument the refresh repeats the query given to startWith.
    void list.refresh();
    fail();
    // Repeats the failed refresh from page 0, not a later page.
    void list.retry();
    expect(ids()).toEqual([1, 2]);
    answer([]);
    expect(list.isEmpty()).toBe(true);
    expect(requests.at(-1)).toEqual({ query: 'whit', page: 0, offset: 0 });
  });

  it('stays as it is when a quiet refresh fails, unless somebody waits for its rows', () => {
    const { list, requests, ids, answer, fail } = setUp(2);
    // The second call follows one still unanswered, so it must carry over whether somebody waits.
    // The result tells the status and whether the request was marked untold.
    const failQuietly = () => {
      void list.refreshQuietly();
      void list.refreshQuietly();
      fail();
      return [list.status(), requests.at(-1)!.context === untold];
    };
    void list.load('');
    // The first load is still open and there are no rows yet, so the failure has to show.
    expect(failQuietly()).toEqual(['failed', false]);
    void list.retry();
    answer(rows(1, 2));
    expect(failQuietly()).toEqual(['more', true]);
    void list.loadMore();
    // An open loadMore does not count as waiting for the refresh: the list just offers more again.
    expect(failQuietly()).toEqual(['more', true]);
    void list.refresh();
    // Here an open refresh was replaced by the quiet one, which therefore fails openly.
    expect(failQuietly()).toEqual(['failed', false]);
    expect(ids()).toEqual([1, 2]);
  });

  it.each<[string, [] | [string], number[]]>([
    ['keeps the later pages when a lost refresh succeeds at last', [], [5, 1, 2, 3, 4]],
    ['joins no rows of the query before', ['new'], [5, 1]],
  ])('%s', (_, query, expected) => {
    const failed = () => {
      // Joining gives 5, 1, 1, 2, 3, 4, and the second 1 falls out as a duplicate.
      const { list, ids, answer, fail } = setUp(2, (page, old) => [...page, ...old]);
      list.startWith('old', rows(1, 2, 3, 4), 2);
      // An empty tuple passes no argument, so the old query stays and its rows may be joined.
      void list.refresh(...query);
      fail();
      return { list, ids, answer };
    };
    // Both ways of asking again must remember whether the lost refresh had changed the query.
    for (const again of ['retry', 'refresh'] as const) {
      const { list, ids, answer } = failed();
      void list[again]();
      answer(rows(5, 1));
      expect(ids()).toEqual(expected);
    }
  });

  it('takes no page for newer than what was changed while that was on its way', () => {
    const { list, requests, answer } = setUp(2);
    void list.load('');
    answer(rows(1, 2));
    void list.refresh();
    list.remove(1);
    list.replace({ id: 2, name: 'new' });
    // This page was read before the changes, so row 1 stays away and row 2 keeps its new name.
    answer(rows(1, 2));
    expect(list.rows()).toEqual([{ id: 2, name: 'new' }]);
    void list.loadMore();
    // One row is left, so the next one stands at offset 1, which lies within page 0.
    expect(requests.at(-1)).toEqual({ query: '', page: 0, offset: 1 });

    void list.refresh();
    list.remove(1);
    list.replace({ id: 2, name: 'new' });
    const news = [
      { id: 1, name: 'back' },
      { id: 2, name: 'newer' },
    ];
    // The latest change counts: row 1 is back although it was removed during the same request.
    list.updateRows(() => news);
    answer(rows(1, 2));
    expect(list.rows()).toEqual(news);

    // Nothing changes during this refresh, so its page is taken as it comes and the earlier
    // changes no longer hold.
    void list.refresh();
    answer({ rows: rows(1, 2), total: 2 });
    expect([list.rows(), list.status()]).toEqual([rows(1, 2), 'ended']);
  });

  it('goes on behind rows at hand, and skips no row after a removal', () => {
    const { list, requests, ids, answer } = setUp(2);
    // The last argument says that these four rows make up two pages.
    list.startWith('whit', rows(1, 2, 3, 4), 2);
    list.remove('3');
    // An unknown id leaves the offset alone. One real removal makes it 3, which is in page 1;
    // replacing and moving rows do not alter it.
    list.remove(77);
    list.replace({ id: 2, name: 'changed' });
    list.moveToTop({ id: 4, name: 'live' });
    void list.loadMore();
    expect(list.rows()).toEqual([{ id: 4, name: 'live' }, { id: 1 }, { id: 2, name: 'changed' }]);
    // The server's second page now begins with row 4.
    expect(requests).toEqual([{ query: 'whit', page: 1, offset: 3 }]);
    // Two rows remain, so the page under way, asked from offset 3, would skip one. Its answer is
    // dropped and the list asks again from offset 2.
    list.remove(1);
    answer(rows(6, 7));
    expect(requests.at(-1)).toEqual({ query: 'whit', page: 1, offset: 2 });
    answer(rows(5, 6));
    expect(ids()).toEqual([4, 2, 5, 6]);
    void list.loadMore();
    // Two rows at hand and two received make offset 4, the start of page 2.
    expect(requests.at(-1)).toEqual({ query: 'whit', page: 2, offset: 4 });
  });
});
