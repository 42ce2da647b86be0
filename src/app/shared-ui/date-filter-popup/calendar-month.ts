import { formatWallTime } from '../../core/helpers/date-patterns';
import { makeWallTime } from '../../core/helpers/wall-time';

const dayLength = 86_400_000;

export const earliestDay = makeWallTime(1971);

/** Days as in ./date-text; an end that is not chosen is NaN. */
export interface DayRange {
  readonly from: number;
  readonly to: number;
}

export interface CalendarDay {
  day: number;
  /** Of the month. */
  number: number;
  /** For screen readers, such as "Thursday, March 5, 2026". */
  name: string;
  isTooEarly: boolean;
  isToday: boolean;
  isFirst: boolean;
  isLast: boolean;
  isInRange: boolean;
}

export function monthOf(day: number): number {
  const date = new Date(day);
  return makeWallTime(date.getUTCFullYear(), date.getUTCMonth() + 1);
}

/** The same day some months on, or the last one of a shorter month. */
export function moveMonths(day: number, count: number): number {
  const date = new Date(monthOf(day));
  date.setUTCMonth(date.getUTCMonth() + count + 1, 0);
  const lastDay = date.getUTCDate();
  return date.setUTCDate(Math.min(new Date(day).getUTCDate(), lastDay));
}

export function moveDays(day: number, count: number): number {
  return day + count * dayLength;
}

/** Its days by weeks from Monday on, always six, so that nothing below moves from month to month. */
export function calendarMonth(
  month: number,
  range: DayRange,
  today: number,
): (CalendarDay | undefined)[][] {
  const daysBefore = (new Date(month).getUTCDay() + 6) % 7;
  return Array.from({ length: 6 }, (_week, week) =>
    Array.from({ length: 7 }, (_day, weekday) => {
      const day = moveDays(month, week * 7 + weekday - daysBefore);
      return monthOf(day) === month ? describe(day, range, today) : undefined;
    }),
  );
}

function describe(day: number, { from, to }: DayRange, today: number): CalendarDay {
  return {
    day,
    number: new Date(day).getUTCDate(),
    name: formatWallTime(day, 'dddd, MMMM D, YYYY'),
    isTooEarly: day < earliestDay,
    isToday: day === today,
    isFirst: day === from,
    isLast: day === to,
    isInRange: day === from || day === to || (day > from && day < to),
  };
}

/**
 * The month to show for a range. What the user chose in the month on screen must not turn the page
 * under their finger; an end that came from elsewhere is shown.
 */
export function monthToShow(
  range: DayRange,
  today: number,
  before?: { range: DayRange; month: number },
): number {
  const ends = [range.from, range.to].filter((day) => !Number.isNaN(day));
  const old = before ? [before.range.from, before.range.to] : [];
  const added = ends.filter((day) => !old.includes(day)).map(monthOf);
  if (before && (added.length === 0 || added.includes(before.month))) return before.month;
  return Math.max(added[0] ?? monthOf(today), earliestDay);
}
