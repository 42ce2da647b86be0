import { add, startOf } from '../../core/helpers/date-math';
import { formatWallTime } from '../../core/helpers/date-patterns';
import { earliestDay } from './date-text';

export const monday = 1;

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

/** Lists are narrowed by two days in their order or not at all, so one alone gets the other. */
export function wholeRange({ from, to }: DayRange, today: number): DayRange {
  if (Number.isNaN(from) && Number.isNaN(to)) return { from, to };
  const first = Number.isNaN(from) ? earliestDay : from;
  const last = Number.isNaN(to) ? Math.max(first, today) : to;
  return { from: Math.min(first, last), to: Math.max(first, last) };
}

export const monthOf = (day: number): number => startOf(day, 'month');

/** Its days by weeks from Monday on, always six, so that nothing below moves from month to month. */
export function calendarMonth(
  month: number,
  range: DayRange,
  today: number,
): (CalendarDay | undefined)[][] {
  const first = startOf(month, 'week', monday);
  return Array.from({ length: 6 }, (_week, week) =>
    Array.from({ length: 7 }, (_day, weekday) => {
      const day = add(first, week * 7 + weekday, 'days');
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
