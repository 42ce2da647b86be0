/*
 * Holds the filter of one inbox page in a signal and turns user input into a fetch. Construction
 * shows the cached list for the stored filter; enter then rereads storage and loads. The search,
 * filter, date and site handlers merge their part through next and hand the merged filter to the
 * list. Search, dates and thread filter go to storage as well, whereas sites live in the signal
 * alone.
 */
import { Injectable, inject, signal } from '@angular/core';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { isBlank } from '../../core/helpers/blank';
import { haveSameMembers, toNumberArray } from '../../core/helpers/lists';
import { emptyDateRange } from '../../core/state/date-filter';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { SearchBarFilter } from '../../shared-ui/search-bar/message-filter';
import { DateFilterChange } from '../../shared-ui/search-bar/search-bar-component';
import { InboxFilter, hidesThreads } from './inbox-filter';
import { InboxList } from './inbox-list';
import { StoredInboxFilter } from './stored-inbox-filter';

/** What the user has asked one inbox page for: it is stored, and the list is fetched for it. */
@Injectable()
export class InboxQuery {
  private readonly activity = inject(ActivityService);
  private readonly common = inject(CommonService);
  private readonly list = inject(InboxList);
  private readonly shared = inject(SharedService);
  private readonly stored = inject(StoredInboxFilter);

  /**
   * Initialisers run from top to bottom, so this must stay below the injected list and above the
   * signal that reads storage with it.
   */
  private readonly archived = this.list.isArchived;
  private readonly chosen = signal<InboxFilter>({
    ...this.stored.read(this.archived),
    siteIds: [],
  });
  readonly filter = this.chosen.asReadonly();

  constructor() {
    this.list.showCached(this.filter());
  }

  /** At each visit: another page of the same list may have changed what is stored. */
  enter(): void {
    // What is read from storage has no siteIds, so the sites already chosen survive while the
    // other stored parts are replaced.
    this.chosen.update((filter) => ({ ...filter, ...this.stored.read(this.archived) }));
    this.common.notifySearchFilterApplied(hidesThreads(this.filter()));
    this.list.loadAllMessages(this.filter());
  }

  searchMessage(keyword: string): void {
    if (!keyword) return;
    this.stored.storeSearch(this.archived, keyword);
    void this.list.load(this.next({ searchKeyword: keyword }));
    this.activity.trackActivity({
      type: ActivityNames.messaging,
      name: ActivityNames.searchMessage,
      des: {
        data: { displayName: this.shared.userData()?.displayName, keyword },
        desConstant: ActivityNames.searchMessageDes,
      },
    });
  }

  closeSearch(): void {
    // Closing a search that was never made costs no fetch.
    if (isBlank(this.filter().searchKeyword)) return;
    this.stored.storeSearch(this.archived, '');
    void this.list.load(this.next({ searchKeyword: '' }));
  }

  filterData({ filter: { tags, ...others } }: SearchBarFilter): void {
    // The merge comes before storing here, because the store takes a whole filter and looks at its
    // archived flag.
    const filter = this.next({ ...others, filterTags: toNumberArray(tags) });
    this.stored.storeThreadFilter(filter);
    void this.list.load(filter);
  }

  loadFilterData({ text: option, dates }: DateFilterChange): void {
    this.stored.storeDates(this.archived, option, dates);
    const dateRange = dates ?? emptyDateRange();
    void this.list.load(this.next({ selectedDateOptions: option, dateRange }));
    this.list.refreshCount();
  }

  /**
   * Sets the sites without fetching.
   */
  initialSiteData(siteIds: readonly number[]): void {
    this.list.usualSiteIds = siteIds;
    this.chosen.update((filter) => ({ ...filter, siteIds }));
  }

  filterSitesData(siteIds: readonly number[]): void {
    // Confirming the sites already in force fetches nothing.
    if (haveSameMembers(siteIds, this.filter().siteIds)) return;
    void this.list.load(this.next({ siteIds }));
  }

  /** A pull brings the threads of every flag; the chosen one holds again at the next change. */
  doRefresh(): Promise<void> {
    // The zero goes into a copy, so the signal keeps the chosen flag.
    return this.list.refresh({ ...this.filter(), flagValue: 0 });
  }

  /** The filter of a fetch that the user caused. */
  private next(change: Partial<InboxFilter>): InboxFilter {
    this.common.notifySearchFilterApplied(false);
    // A signal updates synchronously, so the value returned below already contains the change.
    this.chosen.update((filter) => ({ ...filter, ...change }));
    return this.filter();
  }
}
