/*
 * Reads and writes the part of an inbox filter that outlasts a visit. The archived flag picks one
 * of two key sets, so the searches and dates of the two lists don't mix. The thread filter has a
 * single key, used for the active list alone; the archive gets the defaults. Reading fills each
 * gap with a default, so callers receive a complete filter apart from the sites.
 */
import { Service, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { storageKeys } from '../../core/constants/storage-keys';
import { DateRange, emptyDateRange } from '../../core/state/date-filter';
import { PersistentService } from '../../core/storage/persistent-service';
import { InboxFilter, ThreadFilter, noThreadFilter } from './inbox-filter';

const activeKeys = {
  search: storageKeys.searchTextActiveMessages,
  range: storageKeys.dateRangeFilterActiveMessages,
  option: storageKeys.dateRangeSelectedDateOptionsActiveMessages,
};

const archivedKeys = {
  search: storageKeys.searchTextArchivedMessages,
  range: storageKeys.dateRangeFilterArchivedMessages,
  option: storageKeys.dateRangeSelectedDateOptionsArchivedMessages,
};

const keysOf = (archived: boolean) => (archived ? archivedKeys : activeKeys);

/** Each list keeps its search and dates between visits, the active one its thread filter too. */
@Service()
export class StoredInboxFilter {
  private readonly persistent = inject(PersistentService);

  /** The site selector keeps the sites. */
  read(archived: boolean): Omit<InboxFilter, 'siteIds'> {
    const keys = keysOf(archived);
    // The fallback below applies to null or undefined only, so a stored option of 0 is kept. Text
    // such as "2" becomes the number 2.
    const option = this.persistent.getPersistentData<number>(keys.option);
    return {
      archived,
      searchKeyword: String(this.persistent.getPersistentData<string>(keys.search) ?? ''),
      dateRange: this.persistent.getPersistentData<DateRange>(keys.range) ?? emptyDateRange(),
      selectedDateOptions: Number(option ?? AppConstants.filterSelectedOptions.lastMonth),
      ...(archived ? noThreadFilter : this.readThreadFilter()),
    };
  }

  storeSearch(archived: boolean, text: string): void {
    const { search } = keysOf(archived);
    // An empty search removes the entry, and read then gives an empty string again.
    if (text) this.persistent.setPersistentData(search, text);
    else this.persistent.removePersistentData(search);
  }

  storeDates(archived: boolean, option: number, range: DateRange | undefined): void {
    // Range and option are written together, as read returns them together.
    const keys = keysOf(archived);
    this.persistent.setPersistentData(keys.range, range);
    this.persistent.setPersistentData(keys.option, option);
  }

  storeThreadFilter(filter: InboxFilter): void {
    if (!filter.archived) {
      // The whole filter is written, but only the fields named in noThreadFilter are read back.
      this.persistent.setPersistentData(storageKeys.activeMessageFilterKeys, filter);
    }
  }

  private readThreadFilter(): ThreadFilter {
    const key = storageKeys.activeMessageFilterKeys;
    const stored = this.persistent.getPersistentData<Partial<ThreadFilter>>(key);
    const names = Object.keys(noThreadFilter) as (keyof ThreadFilter)[];
    // Fields are filled one by one: a record lacking one field gets the default for that field and
    // keeps the others, including a stored 0 or false.
    const entries = names.map((name) => [name, stored?.[name] ?? noThreadFilter[name]]);
    return Object.fromEntries(entries) as ThreadFilter;
  }
}
