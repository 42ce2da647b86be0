import { StartConstants } from '../constants/start-constants';
import { isBlank } from './blank';
import { type DateUnit, add } from './date-math';
import { type DatePattern, formatWallTime, readWallTime } from './date-patterns';
import { type DateInput, calendarDay, readDate, readInstant, readLocalWallTime } from './read-date';
import { instantToWallTime } from './wall-time';

// Dates and times as the device's user sees them. A text without a zone ("2024-03-10") is a local
// date, never midnight in UTC, or birth dates would slip by a day west of Greenwich.

export function formatDate(
  date: DateInput = new Date(),
  format: DatePattern = StartConstants.dateFormat.mdy,
): string {
  return formatWallTime(readLocalWallTime(date), format);
}

/** A birth date as it is written, whatever zone follows it; empty for a blank or impossible one. */
export function formatCalendarDay(
  date: DateInput,
  format: DatePattern = StartConstants.dateFormat.mdy,
): string {
  const day = calendarDay(date);
  return day === undefined ? '' : formatWallTime(day, format);
}

export function reformatDate(
  text: string,
  inputFormat: DatePattern,
  outputFormat: DatePattern,
): string {
  return formatWallTime(readWallTime(text, inputFormat), outputFormat);
}

export function formatNow(format: DatePattern): string {
  return formatDate(new Date(), format);
}

/**
 * 0 is Sunday.
 * @public
 */
export function getDayNumber(): number {
  return new Date().getDay();
}

/** @public */
export function getCurrentTime(): string {
  return formatNow('HH:mm');
}

export function formatDateAndTime(
  date: string,
  time = '00:00:00',
  format: DatePattern = StartConstants.dateFormatDefault,
): string {
  return formatDate(`${date} ${time}`, format);
}

/** The visit servers' form: the wall time with a "Z" behind it, not converted to UTC. */
export function toIsoDateTime(
  date: string | null | undefined,
  time: string | null | undefined,
): string {
  return isBlank(date) || isBlank(time) ? new Date().toISOString() : `${date}T${time}Z`;
}

export function getLastDaysRange(
  format: DatePattern,
  count = 30,
  unit: DateUnit = 'days',
): { previousMonthDate: string; todaysDate: string } {
  const today = instantToWallTime(Date.now());
  return {
    previousMonthDate: formatWallTime(add(today, -count, unit), format),
    todaysDate: formatWallTime(today, format),
  };
}

export function isBefore(a: DateInput, b: DateInput): boolean {
  const [first, second] = [readDate(a), readDate(b)];
  // Two wall times may belong to another zone, so the device's clock changes must not touch them.
  if (!first.isInstant && !second.isInstant) return first.at < second.at;
  return readInstant(a) < readInstant(b);
}
