// Arithmetic on wall times (see ./wall-time), whose days all have 24 hours: a day after nine o'clock
// is nine o'clock, also when clocks change in between. NaN stays NaN.

const LENGTH_MS = { minutes: 60_000, hours: 3_600_000, days: 86_400_000, weeks: 604_800_000 };
const LENGTH_IN_MONTHS = { months: 1, years: 12 };

export type DateUnit = keyof typeof LENGTH_MS | keyof typeof LENGTH_IN_MONTHS;

/** A negative count goes back. A month after 31 January is the last day of February. */
export function add(wall: number, count: number, unit: DateUnit): number {
  if (unit !== 'months' && unit !== 'years') return wall + count * LENGTH_MS[unit];
  const date = new Date(wall);
  const day = date.getUTCDate();
  date.setUTCMonth(date.getUTCMonth() + count * LENGTH_IN_MONTHS[unit]);
  return date.getUTCDate() === day ? date.getTime() : date.setUTCDate(0);
}

/** How many whole units `later` lies after `earlier`; negative when it lies before. */
export function diff(later: number, earlier: number, unit: DateUnit): number {
  if (later < earlier) return 0 - diff(earlier, later, unit);
  if (unit !== 'months' && unit !== 'years') return Math.floor((later - earlier) / LENGTH_MS[unit]);
  const [end, start] = [new Date(later), new Date(earlier)];
  const begun =
    (end.getUTCFullYear() - start.getUTCFullYear()) * 12 + end.getUTCMonth() - start.getUTCMonth();
  const months = add(earlier, begun, 'months') > later ? begun - 1 : begun;
  return Math.floor(months / LENGTH_IN_MONTHS[unit]);
}

/** A week begins on `firstWeekday`: 0 is Sunday. */
export function startOf(
  wall: number,
  unit: 'day' | 'week' | 'month' | 'year',
  firstWeekday = 0,
): number {
  const date = new Date(wall);
  const midnight = date.setUTCHours(0, 0, 0, 0);
  switch (unit) {
    case 'day':
      return midnight;
    case 'week':
      return add(midnight, -((date.getUTCDay() - firstWeekday + 7) % 7), 'days');
    case 'month':
      return date.setUTCDate(1);
    case 'year':
      return date.setUTCMonth(0, 1);
  }
}
