import { AppConstants } from '../../core/constants/app-constants';
import { diff } from '../../core/helpers/date-math';
import { getLastDaysRange } from '../../core/helpers/dates';
import { getKeyByValue } from '../../core/helpers/objects';
import { DateRange } from '../../core/state/date-filter';
import type { TextService } from '../../core/ui/text-service';
import { earliestDay, readDay } from '../date-filter-popup/date-text';

const { filterOptions, filterSelectedOptions, monthRange, monthRangeType } = AppConstants;

type Texts = Pick<TextService, 'translate'>;

/** Longer than this many whole months, a list takes its time to load. */
const longestQuickPeriod = 6;

const between = (from: string, to: string): string => `${from} - ${to}`;

/** The days of a date filter as the badge shows them. */
export function describePeriod(option: unknown, range: Readonly<DateRange>, texts: Texts): string {
  const { all, custom } = filterOptions;
  const label = option === filterSelectedOptions.all ? all : custom;
  return limitingPeriod(option, range, texts) || texts.translate(label);
}

/** The days beyond which a list shows nothing, for its message when it is empty; none without a limit. */
export function limitingPeriod(
  option: unknown,
  { from, to }: Readonly<DateRange>,
  texts: Texts,
): string {
  if (option === filterSelectedOptions.all) return '';
  if (option === filterSelectedOptions.custom) {
    if (readDay(from) === earliestDay) return texts.translate('LABELS.DAY_OR_EARLIER', { day: to });
    return from || to ? between(from, to) : '';
  }
  const name = getKeyByValue(filterSelectedOptions, option) as keyof typeof monthRange | undefined;
  const count = name && monthRange[name];
  const unit = name && monthRangeType[name];
  const days = getLastDaysRange(AppConstants.dateFormat.mdy, count, unit);
  return between(days.previousMonthDate, days.todaysDate);
}

export function isLongPeriod(option: unknown, { from, to }: Readonly<DateRange>): boolean {
  return (
    option === filterSelectedOptions.all ||
    diff(readDay(to), readDay(from), 'months') > longestQuickPeriod
  );
}
