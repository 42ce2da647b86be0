import { repeatConstants } from '../../core/constants/repeat-constants';
import { add, diff, startOf } from '../../core/helpers/date-math';
import { formatWallTime } from '../../core/helpers/date-patterns';
import { wallOf } from '../../core/helpers/day-and-time';

export type Cadence = (typeof repeatConstants.schedulesCadence)[number]['value'];

/** How a visit or an availability repeats, in the values that the server keeps. */
export interface RepeatRule {
  readonly cadence: Cadence;
  readonly interval: number;
  /** Of a weekly rule: "SU" to "SA". */
  readonly weekdays: readonly string[];
  /**
   * The one of them that is there only because the first day falls on it; "" if there is none. Nobody
   * knows of a stored rule which ones its user had ticked.
   */
  readonly impliedWeekday?: string;
  /** Of a monthly rule: "dayOfMonth" or "dayOfWeek". */
  readonly monthly: string;
}

export const noRepeat: RepeatRule = { cadence: 'none', interval: 1, weekdays: [], monthly: '' };

/**
 * A rule as records hold it: a missing cadence is none, a missing interval 1.
 * @param firstDate gives a weekly rule the weekday that it lacks
 */
export function readRepeatRule(
  cadence: string | null | undefined,
  interval: number | string | null | undefined,
  weekdays: string | null | undefined,
  monthly: string | null | undefined,
  firstDate = '',
): RepeatRule {
  const isWeekly = cadence === repeatConstants.weekly;
  return {
    cadence:
      repeatConstants.schedulesCadence.find(({ value }) => value === cadence)?.value ?? 'none',
    interval: Number(interval) || 1,
    weekdays: weekdays?.match(/[A-Z]{2}/g) ?? (isWeekly && firstDate ? [weekdayOf(firstDate)] : []),
    monthly: monthly ?? '',
  };
}

export function weekdayOf(date: string): string {
  return formatWallTime(wallOf(date), 'dd').toUpperCase();
}

/** Weeks begin on Sunday, and a month without the day is skipped. */
export function occursOn(date: string, rule: RepeatRule, firstDate: string): boolean {
  const [wall, first] = [wallOf(date), wallOf(firstDate)];
  const isDue = (count: number) => count % rule.interval === 0;
  const [day, firstDay] = [wall, first].map((each) => new Date(each).getUTCDate());
  switch (rule.cadence) {
    case 'none':
      return date === firstDate;
    case 'daily':
      return isDue(diff(wall, first, 'days'));
    case 'weekly':
      return (
        rule.weekdays.includes(weekdayOf(date)) &&
        isDue(diff(startOf(wall, 'week'), startOf(first, 'week'), 'weeks'))
      );
    case 'monthly':
      return (
        isDue(diff(startOf(wall, 'month'), startOf(first, 'month'), 'months')) &&
        (rule.monthly === repeatConstants.dayOfWeek
          ? weekdayOf(date) === weekdayOf(firstDate) &&
            Math.ceil(day / 7) === Math.ceil(firstDay / 7)
          : day === firstDay)
      );
  }
}

/** The days on which a rule gives a visit, from its first day on. */
export function datesOf(rule: RepeatRule, firstDate: string, until: string): string[] {
  const dates: string[] = [];
  const last = wallOf(until);
  for (let wall = wallOf(firstDate); wall <= last; wall = add(wall, 1, 'days')) {
    const date = formatWallTime(wall, 'YYYY-MM-DD');
    if (occursOn(date, rule, firstDate)) dates.push(date);
  }
  return dates;
}
