import { computed, inject, signal } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { storageKeys } from '../../core/constants/storage-keys';
import { getFilterDateRange } from '../../core/helpers/filter-date-range';
import { type DateRange, emptyDateRange } from '../../core/state/date-filter';
import { PersistentService } from '../../core/storage/persistent-service';
import type { DateFilterChange } from '../../shared-ui/search-bar/search-bar-component';
import type { WorklistFilter } from './worklist-query';
import type { WorklistTab } from './worklist-tabs';

const { lastMonth } = AppConstants.filterSelectedOptions;
const { dateRangeFilterMyForms: rangeKey, dateRangeSelectedDateOptionsMyForms: optionKey } =
  storageKeys;

/**
 * What narrows a worklist. Each tab remembers its own search text, and all share the dates. Make it
 * where `inject` works.
 */
export class WorklistFilters {
  private readonly store = inject(PersistentService);

  private readonly text = signal('');
  private readonly option = signal(Number(this.store.getPersistentData(optionKey) ?? lastMonth));
  private readonly range = signal(
    this.store.getPersistentData<DateRange>(rangeKey) ?? emptyDateRange(),
  );
  private siteIds: readonly number[] = [];

  readonly searchText = this.text.asReadonly();
  readonly selectedDateOptions = this.option.asReadonly();
  /** A copy, since the search bar writes into the record that it is given. */
  readonly dateRange = computed(() => ({ ...this.range() }));

  constructor(private readonly tab: WorklistTab) {
    if (!tab.searchKey) return;
    const stored = this.store.getPersistentData<{ searchText?: string }>(tab.searchKey);
    this.text.set(stored?.searchText?.trim() ?? '');
  }

  /** The list may leave out forms that the user expects. */
  isApplied(): boolean {
    const { from, to } = this.range();
    return !!this.text() || !!(from && to) || this.option() !== lastMonth;
  }

  current(): WorklistFilter {
    return {
      formType: this.tab.formType,
      searchText: this.text(),
      period: getFilterDateRange(this.option(), this.range()),
      siteIds: this.siteIds,
    };
  }

  setSearchText(searchText: string): void {
    this.text.set(searchText);
    const { searchKey } = this.tab;
    if (!searchKey) return;
    if (searchText) this.store.setPersistentData(searchKey, { searchText });
    else this.store.removePersistentData(searchKey);
  }

  setDates({ text, dates = emptyDateRange() }: DateFilterChange): void {
    this.option.set(Number(text));
    this.range.set({ from: dates.from, to: dates.to });
    this.store.setPersistentData(optionKey, this.option());
    this.store.setPersistentData(rangeKey, this.range());
  }

  /** False when these are the sites that were chosen already. */
  setSites(siteIds: readonly number[]): boolean {
    const before = this.siteIds;
    this.siteIds = [...siteIds];
    return siteIds.length !== before.length || siteIds.some((id) => !before.includes(id));
  }
}
