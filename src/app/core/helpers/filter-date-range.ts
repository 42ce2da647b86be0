import { AppConstants } from '../constants/app-constants';
import { isBlank } from './blank';
import { formatWallTime } from './date-patterns';
import { formatCalendarDay, getLastDaysRange } from './dates';
import { readInstant } from './read-date';

const { dateFormat, filterSelectedOptions, monthRange, monthRangeType } = AppConstants;

type Option = number | string | null | undefined;
type CustomRange = { readonly from?: string | null; readonly to?: string | null } | null;

/** Empty texts mean no limit. */
export interface FilterDateRange {
  startDate: string;
  endDate: string;
}

/**
 * The period of a date filter (`filterSelectedOptions`, the last month when blank) as servers take
 * it: the device's first and last day from start to end in UTC, or with `dateOnly` the plain days.
 */
export function getFilterDateRange(
  option: Option,
  range?: CustomRange,
  dateOnly = false,
): FilterDateRange {
  const [first, last] = daysOf(option, range);
  if (!first || !last) return { startDate: '', endDate: '' };
  if (dateOnly) return { startDate: first, endDate: last };
  return {
    startDate: inUtc(first, AppConstants.startOfDay),
    endDate: inUtc(last, AppConstants.endOfDay),
  };
}

function daysOf(option: Option, range?: CustomRange): string[] {
  const chosen = isBlank(option) ? filterSelectedOptions.lastMonth : Number(option);
  if (chosen === filterSelectedOptions.custom) {
    return [range?.from, range?.to].map((day) => formatCalendarDay(day, dateFormat.ymd));
  }
  const names = Object.keys(monthRange) as (keyof typeof monthRange)[];
  const name = names.find((one) => filterSelectedOptions[one] === chosen);
  if (!name) return [];
  const days = getLastDaysRange(dateFormat.ymd, monthRange[name], monthRangeType[name]);
  return [days.previousMonthDate, days.todaysDate];
}

function inUtc(day: string, time: string): string {
  return formatWallTime(readInstant(`${day} ${time}`), 'YYYY-MM-DDTHH:mm:ss[Z]');
}
