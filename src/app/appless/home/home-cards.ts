/*
 * Keeps the lists of the home page and the one date filter that they share. `loadData` fetches a
 * card under the current filter, either afresh or behind the rows on view; `showAllDays` and
 * `loadFilterData` replace the filter and then load each card through `show`. Item rows live in
 * paged lists fed by `HomeClient`, while the threads are read from `ThreadStore`, into which
 * `getMessageData` writes them. A loaded pending list is announced through `pendingLoaded`.
 */
import { DestroyRef, Injectable, computed, inject, signal } from '@angular/core';
import { Observable, Subject, map } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { storageKeys } from '../../core/constants/storage-keys';
import { readInstant } from '../../core/helpers/read-date';
import { emptyDateRange } from '../../core/state/date-filter';
import { PersistentService } from '../../core/storage/persistent-service';
import { CommonService } from '../../core/ui/common-service';
import { TextService } from '../../core/ui/text-service';
import { ThreadStore, sortThreads, type InboxThread } from '../../message-center';
import { PagedList } from '../../shared-ui/paged-list/paged-list';
import { limitingPeriod } from '../../shared-ui/search-bar/date-period';
import { hasMoreOnOtherDays } from '../../shared-ui/search-bar/other-days';
import type { DateFilterChange } from '../../shared-ui/search-bar/search-bar-component';
import { HomeClient, type HomeFilter } from './home-client';
import { keyOf, thirtyDaysBefore, type ApplessHomeItem } from './home-items';

/**
 * The cards load in this order. `as const` keeps the literal names from which `CardType` is
 * derived, so a new entry also needs a list of the same name.
 */
export const homeCards = [
  { type: 'pendingItems', title: 'LABELS.PENDING_ITEMS' },
  { type: 'completedItems', title: 'LABELS.COMPLETED_ITEMS' },
  { type: 'downloadItems', title: 'LABELS.DOWNLOAD_ITEMS' },
  { type: 'message', title: 'TITLES.MESSAGES' },
] as const;

export type CardType = (typeof homeCards)[number]['type'];

const { all, custom, lastMonth } = AppConstants.filterSelectedOptions;

/**
 * An entry here marks a card as limited to 30 days. It decides both on the toast before a load and
 * on the longer text of an empty card.
 */
const rangeWarnings: Partial<Record<CardType, string>> = {
  completedItems: 'MESSAGES.DATE_RANGE_EXCEEDS_30_DAYS_COMPLETED',
  downloadItems: 'MESSAGES.DATE_RANGE_EXCEEDS_30_DAYS_DOWNLOAD',
};

/** The lists of the home page under their one date filter. */
@Injectable()
export class HomeCards {
  private readonly client = inject(HomeClient);
  private readonly common = inject(CommonService);
  private readonly persistent = inject(PersistentService);
  private readonly store = inject(ThreadStore);
  private readonly texts = inject(TextService);

  readonly filter = signal<HomeFilter>({
    selectedDateOptions: lastMonth,
    dateRange: emptyDateRange(),
  });
  /**
   * Fires after each successful load of the pending items, silent or not.
   */
  readonly pendingLoaded = new Subject<void>();

  readonly lists = {
    pendingItems: itemList((filter) => this.client.getWorklistItems('pending', filter)),
    completedItems: itemList((filter) => this.client.getWorklistItems('completed', filter)),
    downloadItems: itemList((filter) => this.client.getDownloadItemData(filter)),
    message: new PagedList<InboxThread, HomeFilter>({
      // These rows serve the list's status and its emptiness; the threads on view come from the
      // store through `appLessHomeData`.
      fetchPage: ({ query }) => this.getMessageData(query),
      idOf: ({ chatroomId }) => chatroomId,
    }),
  };

  /** What has waited for longer is still to be done. */
  readonly hasMoreToDo = hasMoreOnOtherDays(this.lists.pendingItems, ({ offset, context }) =>
    this.filter().selectedDateOptions === all
      ? undefined
      : this.client
          .getWorklistItems('pending', { ...this.filter(), selectedDateOptions: all }, context)
          .pipe(map((items) => items.slice(offset))),
  );

  /** The threads are the store's, which merges the events and counts the unread messages once. */
  readonly appLessHomeData = computed(() => ({
    pendingItems: this.lists.pendingItems.rows(),
    completedItems: this.lists.completedItems.rows(),
    downloadItems: this.lists.downloadItems.rows(),
    message: sortThreads(this.store.messageList() ?? []),
  }));

  constructor() {
    inject(DestroyRef).onDestroy(() => Object.values(this.lists).forEach((list) => list.clear()));
  }

  /** @param isSilent the rows stay on view until the answer has come */
  async loadData(type: CardType, isSilent = false): Promise<void> {
    // Part of each load, so the warning returns on a refresh too, and not only when the dates
    // change.
    this.validateDateRangeFor30Days(type);
    const list = this.lists[type];
    // Before the first answer there are none to keep, and the card would say that nothing was found.
    const keepsRows = isSilent && ['ended', 'refreshing'].includes(list.status());
    // `load` starts over, while `refresh` works behind the present rows. A silent call after a
    // failure, or before the first answer, becomes a full load.
    const isLoaded = await (keepsRows ? list.refresh(this.filter()) : list.load(this.filter()));
    // A falsy result announces nothing.
    if (isLoaded && type === 'pendingItems') this.pendingLoaded.next();
  }

  showAllDays(): void {
    this.show({ selectedDateOptions: all, dateRange: emptyDateRange() });
  }

  /** What the user has chosen holds for the archived messages too. */
  loadFilterData({ text, dates }: DateFilterChange): void {
    // A custom choice needs both ends: with `from` alone, the range in force stays. Each other
    // choice gets an empty range, so that no old dates linger beside it.
    const dateRange =
      text === custom
        ? dates?.from && dates.to
          ? dates
          : this.filter().dateRange
        : emptyDateRange();
    this.persistent.setPersistentData(storageKeys.dateRangeFilterArchivedMessages, dates);
    this.persistent.setPersistentData(
      storageKeys.dateRangeSelectedDateOptionsArchivedMessages,
      text,
    );
    this.show({ selectedDateOptions: text, dateRange });
  }

  emptyText(type: CardType): string {
    const { selectedDateOptions, dateRange } = this.filter();
    const searchDate = limitingPeriod(selectedDateOptions, dateRange, this.texts);
    const limit = rangeWarnings[type];
    const nothing = this.texts.translate('MESSAGES.NO_DATA_FOUND');
    // The 30-day notice takes precedence over the searched period, so the dates are named only for
    // pending items and messages.
    if (limit) return `${nothing} ${this.texts.translate(limit)}`;
    return searchDate
      ? this.texts.translate('MESSAGES.NO_LIST_DATA_SEARCH_DATE', { searchDate })
      : nothing;
  }

  private show(filter: HomeFilter): void {
    // Set before the loop, because `loadData` reads the filter from the signal and not from an
    // argument.
    this.filter.set(filter);
    for (const { type } of homeCards) void this.loadData(type, type === 'message');
  }

  private getMessageData(filter: HomeFilter) {
    return this.store.fetchAllMessages(filter).pipe(
      map((page) => {
        // The store reports a failed page by a flag. Throwing turns it into a failure of the list,
        // and it happens before the store's threads and unread total are replaced.
        if (page.failed) throw new Error('The messages did not load.');
        this.store.setMessageList(page.message);
        this.store.setUnreadTotal(page.totalUnreadMessagesCount);
        return { rows: page.message, isLast: true };
      }),
    );
  }

  private validateDateRangeFor30Days(type: CardType): void {
    const { selectedDateOptions, dateRange } = this.filter();
    const message = rangeWarnings[type];
    if (!message || selectedDateOptions !== custom) return;
    // Only the start of the range is compared. On 31 March the limit is 1 March, so a range from
    // 20 February gives the toast. It is a warning and does not stop the load.
    if (readInstant(dateRange.from) < thirtyDaysBefore(new Date()).getTime()) {
      this.common.showToast({ message, color: 'warning', duration: 4000 });
    }
  }
}

/**
 * The client answers with a whole list at once, so each page is also the last one.
 */
function itemList(fetch: (filter: HomeFilter) => Observable<ApplessHomeItem[]>) {
  return new PagedList<ApplessHomeItem, HomeFilter>({
    fetchPage: ({ query }) => fetch(query).pipe(map((rows) => ({ rows, isLast: true }))),
    idOf: keyOf,
  });
}
