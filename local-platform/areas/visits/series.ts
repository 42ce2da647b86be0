import { RRuleTemporal } from 'rrule-temporal';
import { Temporal } from 'temporal-polyfill';
import { AppConstants } from '../../../src/app/core/constants/app-constants';

/** What a clock shows, such as "2026-03-08T09:00". These texts sort by time. */
export type Wall = string;

export interface Span {
  start: Wall;
  end: Wall;
}

export interface Repeat {
  type: 'daily' | 'weekly' | 'monthly';
  interval: number;
  /** Of a weekly rule, such as "MO"; the weekday of the start when there are none. */
  days?: string[];
  /** Of a monthly rule: `dayOfMonth` or `dayOfWeek` ("the second Tuesday"). */
  monthType?: string;
  /** The last date on which an occurrence may start. */
  until: string;
}

/** `start` and `end` are those of the first occurrence. */
export interface Series extends Span {
  timeZone: string;
  repeat?: Repeat;
  /** Dates whose occurrence was deleted, or has become a record of its own. */
  exceptions: string[];
}

const minuteMs = 60_000;
const dayMinutes = 1440;

const digitsOf = (wall: Wall) => Date.parse(`${wall}Z`);
const inUtc = (wall: Wall) => Temporal.PlainDateTime.from(wall).toZonedDateTime('UTC');

export const dateOf = (wall: Wall) => wall.slice(0, 10);
export const timeOf = (wall: Wall) => wall.slice(11, 16);

/** A date-time as clients write it, whose "Z" means nothing; undefined for anything else. */
export function readWall(text: unknown): Wall | undefined {
  const wall = String(text).slice(0, 16).replace(' ', 'T');
  const exists = /^\d{4}-\d\d-\d\dT\d\d:\d\d$/.test(wall) && !Number.isNaN(digitsOf(wall));
  return exists && addMinutes(wall, 0) === wall ? wall : undefined;
}

export function addMinutes(wall: Wall, minutes: number): Wall {
  return new Date(digitsOf(wall) + minutes * minuteMs).toISOString().slice(0, 16);
}

export function minutesOf({ start, end }: Span): number {
  return (digitsOf(end) - digitsOf(start)) / minuteMs;
}

/** In milliseconds since the epoch. */
export function instantOf(wall: Wall, timeZone: string): number {
  return Temporal.PlainDateTime.from(wall).toZonedDateTime(timeZone).epochMilliseconds;
}

export function wallAt(instant: number, timeZone: string): Wall {
  const zoned = Temporal.Instant.fromEpochMilliseconds(instant).toZonedDateTimeISO(timeZone);
  return zoned.toPlainDateTime().toString().slice(0, 16);
}

/** The occurrences that start from one wall time to another, both included; all without them. */
export function occurrences(series: Series, from = series.start, to?: Wall): Span[] {
  const { start, end, repeat, exceptions } = series;
  if (!repeat) return from <= start && (!to || start <= to) ? [{ start, end }] : [];
  const last = `${repeat.until}T23:59`;
  const upTo = to && to < last ? to : last;
  if (upTo < from || upTo < start) return [];
  const minutes = minutesOf(series);
  return ruleOf(start, repeat, last)
    .between(new Date(digitsOf(from)), new Date(digitsOf(upTo)), true)
    .map((one) => new Date(one.epochMilliseconds).toISOString().slice(0, 16))
    .filter((wall) => !exceptions.includes(dateOf(wall)))
    .map((wall) => ({ start: wall, end: addMinutes(wall, minutes) }));
}

export function occurrenceAt(series: Series, start: Wall | undefined): Span | undefined {
  return start ? occurrences(series, start, start)[0] : undefined;
}

/** The occurrences that overlap the time between two instants. Touching its start is not enough. */
export function occurrencesWithin(series: Series, from: number, to: number): Span[] {
  // No zone is a day away from UTC, so only what lies this near a bound has to be converted.
  const near = (instant: number, days: number) =>
    addMinutes(new Date(instant).toISOString().slice(0, 16), days * dayMinutes);
  const { timeZone } = series;
  const earliest = addMinutes(near(from, -1), -minutesOf(series));
  return occurrences(series, earliest, near(to, 1)).filter(
    ({ start, end }) =>
      (end > near(from, 1) || instantOf(end, timeZone) > from) &&
      (start < near(to, -1) || instantOf(start, timeZone) <= to),
  );
}

/** Runs in UTC: in a named zone an occurrence in the hour that spring skips would be dropped. */
function ruleOf(start: Wall, { type, interval, days, monthType }: Repeat, last: Wall) {
  const dtstart = inUtc(start);
  const weekday = AppConstants.repeatDays[dtstart.dayOfWeek % 7].value;
  const byWeekday = type === 'monthly' && monthType === AppConstants.dayOfWeek;
  return new RRuleTemporal({
    freq: ({ daily: 'DAILY', weekly: 'WEEKLY', monthly: 'MONTHLY' } as const)[type],
    interval,
    dtstart,
    until: inUtc(last),
    wkst: 'SU',
    ...(type === 'weekly' && { byDay: days?.length ? days : [weekday] }),
    ...(byWeekday && { byDay: [`${Math.ceil(dtstart.day / 7)}${weekday}`] }),
    ...(type === 'monthly' && !byWeekday && { byMonthDay: [dtstart.day] }),
  });
}

/** A time of day on a zone's clocks, so many days after its today. */
export function fromToday(timeZone: string, days: number, time = '00:00'): Wall {
  return addMinutes(`${dateOf(wallAt(Date.now(), timeZone))}T${time}`, days * dayMinutes);
}
