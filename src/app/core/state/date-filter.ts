/*
 * Restores the date filter from two entries in local storage, one for the chosen option and one
 * for the range, which is read only when the option is the custom one.
 */
import { StartConstants } from '../constants/start-constants';
import { storageKeys } from '../constants/storage-keys';
import { parseJson } from '../helpers/json';

export interface DateRange {
  from: string;
  to: string;
}

/** The date filter that the form, document and patient lists share, as it was left last time. */
export function readStoredDateFilter(): { option: number; range: DateRange | null } {
  const { lastMonth, custom } = StartConstants.filterSelectedOptions;
  const stored = localStorage.getItem(storageKeys.dateRangeFilterFormsDateOptions);
  // Checked before the conversion, as `Number('')` would give 0.
  const option = stored === null || stored === '' ? lastMonth : Number(stored);
  if (option !== custom) return { option, range: emptyDateRange() };
  const range = localStorage.getItem(storageKeys.dateRangeFilterForms) ?? '';
  // Missing or unreadable text gives null, not an empty range.
  return { option, range: parseJson<DateRange | null>(range) || null };
}

export function emptyDateRange(): DateRange {
  // A copy, so that changes by a caller don't reach the shared constant.
  return { ...StartConstants.resetSelectedDateRange };
}
