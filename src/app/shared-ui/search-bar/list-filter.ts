import { type Signal, computed, inject, signal } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { haveSameMembers } from '../../core/helpers/lists';
import { type DateRange, emptyDateRange } from '../../core/state/date-filter';
import { PersistentService } from '../../core/storage/persistent-service';
import type { DateFilterChange } from './search-bar-component';

export interface ListQuery {
  searchText: string;
  selectedDateOptions: number;
  dateRange: DateRange;
  /** None stands for all. */
  siteIds: readonly number[];
}

/** Under which keys the device remembers it. Lists with the same key share that part. */
interface FilterKeys {
  searchText?: string;
  selectedDateOptions: string;
  dateRange: string;
}

const { all, lastMonth } = AppConstants.filterSelectedOptions;

/** What narrows a list: a text, days and sites. Make it where `inject` works. */
export class ListFilter {
  private readonly store = inject(PersistentService);

  private readonly current = signal<ListQuery>({
    searchText: '',
    selectedDateOptions: lastMonth,
    dateRange: emptyDateRange(),
    siteIds: [],
  });
  readonly query: Signal<ListQuery> = this.current.asReadonly();
  /** A copy, since the search bar writes into the record that it is given. */
  readonly dateRange = computed(() => ({ ...this.query().dateRange }));

  constructor(private readonly keys: FilterKeys) {
    const { store } = this;
    const search =
      keys.searchText && store.getPersistentData<{ searchText?: string }>(keys.searchText);
    this.change({
      searchText: (search && search.searchText?.trim()) || '',
      selectedDateOptions: Number(store.getPersistentData(keys.selectedDateOptions) ?? lastMonth),
      dateRange: store.getPersistentData<DateRange>(keys.dateRange) ?? emptyDateRange(),
    });
  }

  limitsDays(): boolean {
    return this.query().selectedDateOptions !== all;
  }

  hasUsualDays(): boolean {
    return this.query().selectedDateOptions === lastMonth;
  }

  /** False without a text before and after, as when the user only opens the field and closes it. */
  setSearchText(searchText: string): boolean {
    if (!searchText && !this.query().searchText) return false;
    this.change({ searchText });
    const { searchText: key } = this.keys;
    if (key && searchText) this.store.setPersistentData(key, { searchText });
    else if (key) this.store.removePersistentData(key);
    return true;
  }

  setDates({ text, dates = emptyDateRange() }: DateFilterChange): void {
    const selectedDateOptions = Number(text);
    this.change({ selectedDateOptions, dateRange: dates });
    this.store.setPersistentData(this.keys.selectedDateOptions, selectedDateOptions);
    this.store.setPersistentData(this.keys.dateRange, dates);
  }

  /** What the user has chosen stays on the device. */
  showAllDays(): void {
    this.change({ selectedDateOptions: all });
  }

  /** Of all days, without a text. */
  showAll(): void {
    this.showAllDays();
    this.change({ searchText: '' });
  }

  /** False when these are the sites that were chosen already. */
  setSites(siteIds: readonly number[]): boolean {
    if (haveSameMembers(siteIds, this.query().siteIds)) return false;
    this.change({ siteIds });
    return true;
  }

  private change(fields: Partial<ListQuery>): void {
    this.current.update((query) => ({ ...query, ...fields }));
  }
}
