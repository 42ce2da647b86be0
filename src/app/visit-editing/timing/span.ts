import { add, diff } from '../../core/helpers/date-math';
import { formatWallTime } from '../../core/helpers/date-patterns';
import { wallOf } from '../../core/helpers/day-and-time';
import { instantToWallTime } from '../../core/helpers/wall-time';

// The forms of this area keep dates as YYYY-MM-DD and times as HH:mm, both without a zone. Such
// texts sort as their moments do, and are what pickers and servers take.

export interface Moment {
  readonly date: string;
  readonly time: string;
}

export interface Span {
  readonly startDate: string;
  readonly startTime: string;
  readonly endDate: string;
  readonly endTime: string;
}

export function momentOf(wall: number): Moment {
  return { date: formatWallTime(wall, 'YYYY-MM-DD'), time: formatWallTime(wall, 'HH:mm') };
}

/** What clocks show at the instant: those of the zone, else the device's. */
export function momentAt(instant: number, zone?: string): Moment {
  return momentOf(instantToWallTime(instant, zone));
}

export const startWall = (span: Span): number => wallOf(span.startDate, span.startTime);

export const endWall = (span: Span): number => wallOf(span.endDate, span.endTime);

export function addDays(date: string, count: number): string {
  return momentOf(add(wallOf(date), count, 'days')).date;
}

/** Of two dates. */
export const later = (one: string, other: string): string => (one > other ? one : other);

export function daysBetween(earlier: string, later: string): number {
  return diff(wallOf(later), wallOf(earlier), 'days');
}

export function spanBetween(start: number, end: number): Span {
  const [from, to] = [momentOf(start), momentOf(end)];
  return { startDate: from.date, startTime: from.time, endDate: to.date, endTime: to.time };
}

/** The end follows the start, onto the next day if it must. */
export function spanFrom(date: string, time: string, minutes: number): Span {
  const start = wallOf(date, time);
  return spanBetween(start, add(start, minutes, 'minutes'));
}

export const minutesOf = (span: Span): number => diff(endWall(span), startWall(span), 'minutes');

/** Another start time, after which the span is as long as before. One without a length gets `minutes`. */
export function movedTo(time: string, span: Span, minutes: number): Span {
  const length = minutesOf(span);
  return spanFrom(span.startDate, time, length > 0 ? length : minutes);
}

/** The same times from another day on: the end keeps its distance in days from the start. */
export function spanOn(date: string, span: Span): Span {
  const days = daysBetween(span.startDate, span.endDate);
  const { startTime, endTime } = span;
  return { startDate: date, startTime, endDate: addDays(date, days), endTime };
}

/** The half-hour mark at or before the time. */
function timeCalculator({ date, time }: Moment): number {
  const wall = wallOf(date, time);
  return wall - (wall % 1_800_000);
}

/** The next half-hour mark. */
export function nextMark(moment: Moment): Moment {
  return momentOf(add(timeCalculator(moment), 30, 'minutes'));
}

/** The hour that begins at the next half-hour mark. */
export function nextHourSlot(moment: Moment): Span {
  const { date, time } = nextMark(moment);
  return spanFrom(date, time, 60);
}
