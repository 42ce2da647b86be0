import type { HttpContext } from '@angular/common/http';
import { Signal, WritableSignal, computed, signal, untracked } from '@angular/core';
import { Observable, Subscription, defer, first, map } from 'rxjs';
import { untold } from '../../core/interceptors/app-http-interceptor';

export interface PageRequest<Query> {
  query: Query;
  /** Counted from 0. */
  page: number;
  /** How many of the server's rows the list has got already. */
  offset: number;
  /** How many to fetch, for a list that `keepsPlace`. */
  limit?: number;
  /** Of the request that is sent: after a quiet refresh nobody hears of a failure. */
  context?: HttpContext;
}

export interface Page<Row> {
  rows: readonly Row[];
  /** Matches on all pages; the list ends when it has got as many. */
  total?: number;
  /** Ends the list, or keeps it open, whatever `total` and `pageSize` say. */
  isLast?: boolean;
}

type PageAnswer<Row> = Page<Row> | readonly Row[];

export interface PagedListOptions<Row, Query> {
  /** Must fail when the request did: an empty page means "nothing here". */
  fetchPage(request: PageRequest<Query>): Observable<PageAnswer<Row>> | Promise<PageAnswer<Row>>;
  /** Ids are compared as text, since the servers send both 7 and "7". */
  idOf(row: Row): RowId;
  /** A shorter page is the last. Without it, and without a total, only an empty page is. */
  pageSize?: number;
  /**
   * The server gives as many rows as are asked for. A refresh then fetches all that the list has, and
   * takes nobody's place in a long one.
   */
  keepsPlace?: boolean;
  /**
   * Puts a first page that was fetched again ahead of the later rows, so that a refresh takes nobody's
   * place in a long list. Nothing when rows may be missing between the two: the page is all then.
   */
  joinPages?(page: readonly Row[], rows: readonly Row[]): readonly Row[] | undefined;
  /** Where the rows are kept, when a store shares them with others. */
  rows?: WritableSignal<readonly Row[]>;
}

export type RowId = string | number;

/** "idle" is before the first query, "more" and "ended" say whether a page may follow. */
export type ListStatus =
  'idle' | 'loading' | 'refreshing' | 'loadingMore' | 'failed' | 'more' | 'ended';

/** What a quiet refresh leaves if it fails. In any other state the user waits for rows, or has none. */
const keptStatus: Partial<Record<ListStatus, ListStatus>> = {
  more: 'more',
  ended: 'ended',
  loadingMore: 'more',
};

/**
 * A list that comes from a server page by page; `app-list-state` goes under its rows.
 *
 * The promises never reject. They resolve when the request is over, with whether its rows were taken.
 */
export class PagedList<Row, Query = void> {
  private readonly allRows: WritableSignal<readonly Row[]>;
  private readonly currentStatus = signal<ListStatus>('idle');
  private readonly currentQuery = signal<Query | undefined>(undefined);
  private readonly pagesTaken = signal(0);
  private readonly serverTotal = signal<number | undefined>(undefined);
  private offset = 0;
  private limit: number;
  /** As many of the server's rows have moved up into the pages that the list has got already. */
  private removedCount = 0;
  private request?: Subscription;
  private failedStep: 'loading' | 'refreshing' | 'loadingMore' = 'loading';
  /** What the list is after a failure of the request that runs. */
  private statusIfFailed: ListStatus = 'failed';
  /** False while another query's rows are awaited: a first page must not join those of the old one. */
  private isUpToDate = false;
  /** What stands in place of a row since the last request began: nothing where it was removed. */
  private readonly changes = new Map<string, readonly Row[]>();

  readonly rows: Signal<readonly Row[]>;
  readonly status = this.currentStatus.asReadonly();
  /** What the rows answer, which may no longer be what the search field holds. */
  readonly query = this.currentQuery.asReadonly();
  readonly pageCount = this.pagesTaken.asReadonly();
  readonly total = this.serverTotal.asReadonly();
  /** The server has answered, and there is nothing. */
  readonly isEmpty = computed(() => this.status() === 'ended' && this.rows().length === 0);

  constructor(private readonly options: PagedListOptions<Row, Query>) {
    this.allRows = options.rows ?? signal([]);
    this.rows = this.allRows.asReadonly();
    this.limit = options.pageSize ?? 1;
  }

  /** Starts over: the rows go at once, and answers to earlier queries no longer count. */
  load(query: Query): Promise<boolean> {
    this.clear();
    this.currentQuery.set(query);
    // An effect that calls this would otherwise run again at each answer.
    return untracked(() => this.fetch('loading'));
  }

  /**
   * Starts over from rows that are at hand, without a request.
   * @param pageCount how many pages they stand for
   */
  startWith(query: Query, atHand: PageAnswer<Row>, pageCount = 1): void {
    this.clear();
    this.currentQuery.set(query);
    this.take(toPage(atHand), true);
    this.pagesTaken.set(pageCount);
  }

  /**
   * Fetches the first page again, or all of a list that `keepsPlace`, silently: the rows stay until it
   * has come, and if it fails.
   */
  refresh(...query: [] | [Query]): Promise<boolean> {
    return this.fetchAgain(query, 'failed');
  }

  /**
   * The same for what the user hasn't asked for, such as the news of others. If it fails, nobody is
   * told, and the list stays as it is.
   */
  refreshQuietly(...query: [] | [Query]): Promise<boolean> {
    const status = this.status();
    const kept = status === 'refreshing' ? this.statusIfFailed : keptStatus[status];
    return this.fetchAgain(query, kept ?? 'failed');
  }

  private fetchAgain(query: [] | [Query], statusIfFailed: ListStatus): Promise<boolean> {
    if (query.length === 1) {
      this.currentQuery.set(query[0]);
      this.isUpToDate = false;
    } else if (this.status() === 'idle') {
      return Promise.resolve(false);
    }
    return this.fetch('refreshing', statusIfFailed);
  }

  loadMore(): Promise<boolean> {
    return this.status() === 'more' ? this.fetch('loadingMore') : Promise.resolve(false);
  }

  retry(): Promise<boolean> {
    return this.status() === 'failed' ? this.fetch(this.failedStep) : Promise.resolve(false);
  }

  /** Back to before the first query. */
  clear(): void {
    this.request?.unsubscribe();
    this.offset = 0;
    this.removedCount = 0;
    this.allRows.set([]);
    this.pagesTaken.set(0);
    this.serverTotal.set(undefined);
    this.currentQuery.set(undefined);
    this.currentStatus.set('idle');
  }

  find(id: RowId): Row | undefined {
    return this.rows().find((row) => this.keyOf(row) === String(id));
  }

  remove(id: RowId): void {
    this.changes.set(String(id), []);
    if (!this.find(id)) return;
    this.allRows.update((rows) => rows.filter((row) => this.keyOf(row) !== String(id)));
    // The server's rows have moved up by one, and the next page would begin one too late.
    this.offset = Math.max(0, this.offset - 1);
    this.removedCount++;
  }

  /** Takes the place of the row with its id, if there is one. */
  replace(changed: Row): void {
    const key = this.keyOf(changed);
    this.changes.set(key, [changed]);
    this.allRows.update((rows) => rows.map((row) => (this.keyOf(row) === key ? changed : row)));
  }

  /** Puts a new or changed row first. */
  moveToTop(row: Row): void {
    this.updateRows((rows) => [row, ...rows]);
  }

  /** For any other change, such as sorting. Of two rows with one id the first stays. */
  updateRows(change: (rows: readonly Row[]) => readonly Row[]): void {
    this.allRows.update((rows) => this.distinct(change(rows)));
  }

  private fetch(
    step: typeof this.failedStep,
    statusIfFailed: ListStatus = 'failed',
  ): Promise<boolean> {
    this.request?.unsubscribe();
    this.statusIfFailed = statusIfFailed;
    this.currentStatus.set(step);
    this.changes.clear();
    const isFirst = step !== 'loadingMore';
    const { keepsPlace, pageSize = 1 } = this.options;
    const isWhole = keepsPlace && step === 'refreshing';
    this.limit = isWhole ? Math.max(pageSize, this.rows().length) : pageSize;
    const request = {
      query: this.query() as Query,
      page: isFirst ? 0 : this.nextPage(),
      offset: isFirst ? 0 : this.offset,
      ...(keepsPlace && { limit: this.limit }),
      ...(statusIfFailed !== 'failed' && { context: untold }),
    };
    const { removedCount } = this;
    return new Promise((resolve) => {
      this.request = defer(() => this.options.fetchPage(request))
        .pipe(first(), map(toPage))
        .subscribe({
          next: (answer) => {
            // The server may have read a later page when its rows had moved up already.
            if (!isFirst && this.removedCount > removedCount) return void this.fetch(step);
            const page = this.withChanges(this.withoutGaps(answer));
            if (step !== 'refreshing' || !this.join(page)) {
              this.take(page, isFirst, request.page);
              this.removedCount -= removedCount;
            }
            resolve(true);
          },
          error: () => {
            this.failedStep = step;
            this.currentStatus.set(statusIfFailed);
          },
        });
      this.request.add(() => resolve(false));
    });
  }

  /** Where rows have moved up, it is one that the list has got already. */
  private nextPage(): number {
    const moved = this.removedCount / (this.options.pageSize ?? 1);
    return Math.max(0, Math.floor(this.pageCount() - moved));
  }

  /** Servers may write null for what was deleted. The page is as full as it came. */
  private withoutGaps(page: Page<Row>): Page<Row> {
    const rows = page.rows.filter((row) => row !== null);
    if (rows.length === page.rows.length) return page;
    return { ...page, rows, isLast: page.total === undefined ? this.isLast(page) : page.isLast };
  }

  /** The server may have read the page before it was told of a change. */
  private withChanges(page: Page<Row>): Page<Row> {
    const rows = page.rows.flatMap((row) => {
      const change = this.changes.get(this.keyOf(row));
      // The row may have come back, or changed once more.
      return change ? (this.find(this.options.idOf(row)) ?? change) : [row];
    });
    const removed = page.rows.length - rows.length;
    if (!removed) return { ...page, rows };
    // Only a first page gets here, and it may have lost all that it had.
    if (page.total === undefined) return { rows, isLast: this.isLast(page) };
    const total = page.total - removed;
    return { rows, total, isLast: page.isLast ?? rows.length >= total };
  }

  private join(page: Page<Row>): boolean {
    const hasLaterPages = this.isUpToDate && this.pageCount() > 1 && !this.isLast(page);
    const joined = hasLaterPages && this.options.joinPages?.(page.rows, this.rows());
    if (!joined) return false;
    this.updateRows(() => joined);
    this.currentStatus.set('more');
    return true;
  }

  private take(page: Page<Row>, isFirst: boolean, pageNumber = 0): void {
    this.offset = (isFirst ? 0 : this.offset) + page.rows.length;
    this.pagesTaken.set(pageNumber + 1);
    if (isFirst) this.isUpToDate = true;
    this.serverTotal.set(page.total);
    this.updateRows((rows) => (isFirst ? page.rows : [...rows, ...page.rows]));
    this.currentStatus.set(this.isLast(page) ? 'ended' : 'more');
  }

  private isLast({ rows, total, isLast }: Page<Row>): boolean {
    if (isLast !== undefined) return isLast;
    if (rows.length === 0) return true;
    return total === undefined ? rows.length < this.limit : this.offset >= total;
  }

  private distinct(rows: readonly Row[]): Row[] {
    const seen = new Set<string>();
    return rows.filter((row) => !seen.has(this.keyOf(row)) && seen.add(this.keyOf(row)));
  }

  private keyOf(row: Row): string {
    return String(this.options.idOf(row));
  }
}

/** Fails where a server has put a refusal, or nothing at all, in place of the rows. */
function toPage<Row>(answer: PageAnswer<Row>): Page<Row> {
  const page: Page<Row> = 'rows' in answer ? answer : { rows: answer };
  if (!Array.isArray(page.rows)) throw new Error('The answer holds no rows.');
  return page;
}
