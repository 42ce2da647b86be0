import { startOf } from '../../core/helpers/date-math';
import type { Timed } from './crowded-days';

const hourMs = 3_600_000;
const marginMs = 600_000;
/** As many as most screens show. */
const hoursInSight = 8;
/** In a narrower entry, its time would be cut. */
const readableRem = 4.5;
const hoursColumn = 56;

/** How many entries of one hour a day has room for, in a grid of this width. */
export function fitSideBySide(width: number, days: number, remPx: number): number {
  return Math.max(1, Math.floor((width - hoursColumn) / days / (readableRem * remPx)));
}

/** Shortly before the hour from which most of these days' entries begin, or else before `now`. */
export function firstHour(
  entries: readonly Timed[],
  { start, end, now }: { start: number; end: number; now: number },
): string {
  const hourOf = (wall: number) => Math.floor((wall - startOf(wall, 'day')) / hourMs);
  const hours = entries
    .filter((entry) => entry.start >= start && entry.start < end)
    .map((entry) => hourOf(entry.start));
  const countFrom = (first: number) =>
    hours.filter((hour) => hour >= first && hour < first + hoursInSight).length;
  const [first = hourOf(now)] = [...new Set(hours)].sort(
    (a, b) => countFrom(b) - countFrom(a) || a - b,
  );
  return new Date(Math.max(0, first * hourMs - marginMs)).toISOString().slice(11, 16);
}
