import { AppConstants } from '../../core/constants/app-constants';
import { diff } from '../../core/helpers/date-math';
import { getLastDaysRange } from '../../core/helpers/dates';
import { getKeyByValue } from '../../core/helpers/objects';
import { DateRange } from '../../core/state/date-filter';
import { readDay } from '../date-filter-popup/date-text';

const { filterOptions, filterSelectedOptions, monthRange, monthRangeType } = AppConstants;

/** Longer than this many whole months, a list takes its time to load. */
const longestQuickPeriod = 6;

const between = (from: string, to: string): string => `${from} - ${to}`;

/** The days of a date filter as the badge shows them, or the key of a text for them. */
export function describePeriod(option: unknown, { from, to }: Readonly<DateRange>): string {
  if (option === filterSelectedOptions.all) return filterOptions.all;
  if (option === filterSelectedOptions.custom) {
    return from || to ? between(from, to) : filterOptions.custom;
  }
  const name = getKeyByValue(filterSelectedOptions, option) as keyof typeof monthRange | undefined;
  const count = name && monthRange[name];
  const unit = name && monthRangeType[name];
  const days = getLastDaysRange(AppConstants.dateFormat.mdy, count, unit);
  return between(days.previousMonthDate, days.todaysDate);
}

/** The days beyond which a list shows nothing, for its message when it is empty; none without a limit. */
export function limitingPeriod(option: unknown, range: Readonly<DateRange>): string {
  const period = describePeriod(option, range);
  return period === filterOptions.all || period === filterOptions.custom ? '' : period;
}

export function isLongPeriod(option: unknown, { from, to }: Readonly<DateRange>): boolean {
  return (
    option === filterSelectedOptions.all ||
    diff(readDay(to), readDay(from), 'months') > longestQuickPeriod
  );
}
