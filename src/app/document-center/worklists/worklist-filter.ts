/*
 * Keeps the search text, dates and sites asked of one worklist in a single signal. It starts from
 * what persistent storage holds, and later changes replace the query in memory. Nothing is written
 * back until save is called, so a change without it is lost with the instance.
 */
import { Injectable, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { AppConstants } from '../../core/constants/app-constants';
import { storageKeys } from '../../core/constants/storage-keys';
import { type DateRange, emptyDateRange } from '../../core/state/date-filter';
import { PersistentService } from '../../core/storage/persistent-service';
import type { DateFilterChange } from '../../shared-ui/search-bar/search-bar-component';
import { worklistKindOf, worklistKinds } from './worklist-kinds';

export interface WorklistQuery {
  searchText: string;
  selectedDateOptions: number;
  dateRange: DateRange;
  /** None stands for all. */
  selectedSiteIds: readonly number[];
}

/**
 * Last month is the choice without stored dates, and custom is the one choice that brings a date
 * range of its own.
 */
const { custom, lastMonth } = AppConstants.filterSelectedOptions;
const rangeKey = storageKeys.dateRangeFilterMyDocuments;
const optionKey = storageKeys.dateRangeSelectedDateOptionsMyDocuments;

/** What the user asks of a worklist. The three share their dates; each keeps its own text. */
@Injectable()
export class WorklistFilter {
  private readonly store = inject(PersistentService);

  /** The route lets no other name through, and each name gets a page of its own. */
  readonly kind =
    worklistKindOf(inject(ActivatedRoute).snapshot.params['type']) ?? worklistKinds[0];

  /**
   * Needs the kind above it, whose key finds the stored text. Sites are not stored and begin as
   * none.
   */
  private readonly current = signal<WorklistQuery>({
    searchText: (
      this.store.getPersistentData<{ searchText?: string }>(this.kind.searchKey)?.searchText ?? ''
    ).trim(),
    selectedDateOptions: Number(this.store.getPersistentData(optionKey) ?? lastMonth),
    dateRange: this.store.getPersistentData<DateRange>(rangeKey) ?? emptyDateRange(),
    selectedSiteIds: [],
  });
  readonly query = this.current.asReadonly();

  /**
   * Neither the chosen sites nor the range itself count here, only a text or a date choice other
   * than the default.
   */
  get isNarrowed(): boolean {
    const { searchText, selectedDateOptions } = this.query();
    return searchText !== '' || selectedDateOptions !== lastMonth;
  }

  change(fields: Partial<WorklistQuery>): void {
    this.current.update((query) => ({ ...query, ...fields }));
  }

  /**
   * Text that is no number becomes 0. The range is replaced only for the custom choice, so the
   * last custom range survives a switch to another choice.
   */
  changeDates({ text, dates }: DateFilterChange): void {
    const selectedDateOptions = Number(text) || 0;
    this.change({
      selectedDateOptions,
      ...(selectedDateOptions === custom && dates && { dateRange: { ...dates } }),
    });
  }

  /**
   * Order does not matter: [2, 1] equals a choice of [1, 2].
   */
  hasSites(siteIds: readonly number[]): boolean {
    const chosen = this.query().selectedSiteIds;
    return chosen.length === siteIds.length && siteIds.every((id) => chosen.includes(id));
  }

  /**
   * The text goes under the key of this kind, the dates under the shared keys.
   */
  save(): void {
    const { searchText, dateRange, selectedDateOptions } = this.query();
    this.store.setPersistentData(this.kind.searchKey, { searchText });
    this.store.setPersistentData(rangeKey, dateRange);
    this.store.setPersistentData(optionKey, selectedDateOptions);
  }

  /**
   * Clears only the stored text; the current query keeps its own.
   */
  forgetSearch(): void {
    this.store.removePersistentData(this.kind.searchKey);
  }
}
