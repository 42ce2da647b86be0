import { StartConstants } from '../constants/start-constants';
import { storageKeys } from '../constants/storage-keys';

export interface DateRange {
  from: string;
  to: string;
}

/** The date filter that the form, document and patient lists share, as it was left last time. */
export function readStoredDateFilter(): { option: number; range: DateRange | null } {
  const { lastMonth, custom } = StartConstants.filterSelectedOptions;
  const stored = localStorage.getItem(storageKeys.dateRangeFilterFormsDateOptions);
  const option = stored === null || stored === '' ? lastMonth : Number(stored);
  if (option !== custom) return { option, range: emptyDateRange() };
  return { option, range: readRange(localStorage.getItem(storageKeys.dateRangeFilterForms)) };
}

export function emptyDateRange(): DateRange {
  return { ...StartConstants.resetSelectedDateRange };
}

function readRange(text: string | null): DateRange | null {
  try {
    return text ? (JSON.parse(text) as DateRange | null) : null;
  } catch {
    return null;
  }
}
