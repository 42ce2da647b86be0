import { AppConstants } from '../constants/app-constants';
import { isBlank, isPresent } from './blank';
import { type DatePattern, formatWallTime, readWallTime } from './date-patterns';
import { readInstant } from './read-date';
import { instantToWallTime } from './wall-time';

// Conversions between time zones, which are named as in "America/New_York".

type Text = string | null | undefined;

export interface UtcDateAndTime {
  /** YYYY-MM-DD */
  date: string;
  /** HH:mm:ss */
  time: string;
}

const joinDateAndTime = (date: string, time: Text) => (isBlank(time) ? date : `${date} ${time}`);

/**
 * The UTC moment of a wall time in the zone, or of now when the date is blank: as text in the format
 * (ISO 8601 without one), or as a record in the mode "object". Without a zone there is no answer.
 */
export function convertToUtc(
  date: Text,
  time: Text,
  zone: Text,
  mode: 'object',
): UtcDateAndTime | undefined;
export function convertToUtc(
  date: Text,
  time: Text,
  zone: Text,
  mode?: string | null,
  format?: DatePattern,
): string | undefined;
export function convertToUtc(
  date: Text,
  time: Text,
  zone: Text,
  mode?: string | null,
  format?: DatePattern,
): UtcDateAndTime | string | undefined {
  if (isBlank(zone)) return undefined;
  const instant = isBlank(date) ? Date.now() : readInstant(joinDateAndTime(date, time), zone);
  if (mode === 'object') {
    return {
      date: formatWallTime(instant, 'YYYY-MM-DD'),
      time: formatWallTime(instant, 'HH:mm:ss'),
    };
  }
  return formatWallTime(instant, format ?? 'YYYY-MM-DDTHH:mm:ss[Z]');
}

/** A UTC date and time on the zone's clocks. Without a date or zone: what its clocks show now. */
export function convertUtcToZone(
  date: Text,
  time: Text = '',
  zone?: Text,
  format: DatePattern = AppConstants.dateFormatDefault,
): string {
  const target = isBlank(zone) ? undefined : zone;
  if (isBlank(date) || !target) {
    return formatWallTime(instantToWallTime(Date.now(), target), 'MM/DD/YYYY hh:mm:ss');
  }
  const instant = readInstant(joinDateAndTime(date, time), 'UTC');
  return formatWallTime(instantToWallTime(instant, target), format);
}

/** A date (YYYY-MM-DD) and time on the first zone's clocks, as the second zone's clocks show it. */
export function convertBetweenZones(
  date: string,
  time: string,
  fromZone: string,
  toZone: string,
  format: DatePattern = AppConstants.dateFormatDefault,
): string {
  const instant = readInstant(joinDateAndTime(date, time), fromZone);
  return formatWallTime(instantToWallTime(instant, toZone), format);
}

/** The instant of a date (MM/DD/YYYY) and time on the zone's clocks. */
export function zonedDateTimeToUtc(date: Text, time: Text, zone: Text): Date | undefined {
  if (isBlank(date) || isBlank(time) || isBlank(zone)) return undefined;
  return new Date(readInstant(`${date} ${time}`, zone));
}

/** Whether the first wall time of the zone comes before the second; a blank second one means now. */
export function isBeforeInZone(
  a: Text,
  b: Text = '',
  zone: Text = 'UTC',
  format: DatePattern = 'YYYY-MM-DD HH:mm:ss',
): boolean {
  // The format decides how finely the two are compared: by second, by minute or by day.
  const [first, second] = [a, b].map((text) => convertToUtc(text, '', zone, '', format));
  if (!isPresent(first) || !isPresent(second)) return false;
  return readWallTime(first, format) < readWallTime(second, format);
}
