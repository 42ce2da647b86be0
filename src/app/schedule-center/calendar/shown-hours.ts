import { startOf } from '../../core/helpers/date-math';
import type { Timed } from './crowded-days';

const hourMs = 3_600_000;
const marginMs = 600_000;
/** In a narrower entry, its time would be cut. */
const readableRem = 4.5;
const hoursColumn = 56;

/** How many entries of one hour a day has room for, in a grid of this width. */
export function fitSideBySide(width: number, days: number, remPx: number): number {
  return Math.max(1, Math.floor((width - hoursColumn) / days / (readableRem * remPx)));
}

/** Shortly before the hour of the earliest entry that begins on these days, or else of `now`. */
export function firstHour(
  entries: readonly Timed[],
  { start, end, now }: { start: number; end: number; now: number },
): string {
  const timeOf = (wall: number) => wall - startOf(wall, 'day');
  const starts = entries.map((entry) => entry.start).filter((wall) => wall >= start && wall < end);
  const first = Math.min(...(starts.length > 0 ? starts : [now]).map(timeOf));
  const top = Math.max(0, Math.floor(first / hourMs) * hourMs - marginMs);
  return new Date(top).toISOString().slice(11, 16);
}
