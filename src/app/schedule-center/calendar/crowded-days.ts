import { startOf } from '../../core/helpers/date-math';

/** Wall times; `end` is NaN where there is none. */
export interface Timed {
  start: number;
  end: number;
}

/** One more than a month has rows for, so that the day gets its link to the others. */
const keptPerDay = 3;

/**
 * Leaves out what a month can't show: a day's later entries. Those that reach into another day all
 * stay, and so do those of `openedDay`.
 */
export function thinOut<Entry extends Timed>(entries: readonly Entry[], openedDay?: number) {
  const counts = new Map<number, number>();
  const kept = [...entries]
    .sort((a, b) => a.start - b.start || b.end - a.end)
    .filter(({ start, end }) => {
      const day = startOf(start, 'day');
      if (day === openedDay || startOf(end, 'day') !== day) return true;
      const count = (counts.get(day) ?? 0) + 1;
      counts.set(day, count);
      return count <= keptPerDay;
    });
  return { kept, leftOutOn: (day: number) => Math.max(0, (counts.get(day) ?? 0) - keptPerDay) };
}
