// A wall time is what a clock on the wall shows, kept as the milliseconds that the same digits would
// have in UTC. Visits, birth dates and working hours are wall times: turning them into an instant of
// the device's own zone and back would move or lose an hour on the days when clocks change.

/** A wall time from its parts, or NaN for a day or hour that doesn't exist. */
export function makeWallTime(
  year: number,
  month = 1,
  day = 1,
  hour = 0,
  minute = 0,
  second = 0,
  millisecond = 0,
): number {
  const date = new Date(0);
  // Date.UTC would read the year 24 as 1924.
  date.setUTCFullYear(year, month - 1, day);
  const dayExists = date.getUTCMonth() === month - 1 && date.getUTCDate() === day;
  const endOfDay = hour === 24 && minute === 0 && second === 0;
  const timeExists = (hour < 24 || endOfDay) && minute < 60 && second < 60;
  return dayExists && timeExists ? date.setUTCHours(hour, minute, second, millisecond) : NaN;
}

const clocks = new Map<string, Intl.DateTimeFormat>();

function clockOf(zone: string): Intl.DateTimeFormat {
  let clock = clocks.get(zone);
  if (!clock) {
    clock = new Intl.DateTimeFormat('en-US', {
      timeZone: zone,
      hourCycle: 'h23',
      year: 'numeric',
      month: 'numeric',
      day: 'numeric',
      hour: 'numeric',
      minute: 'numeric',
      second: 'numeric',
    });
    clocks.set(zone, clock);
  }
  return clock;
}

/** What clocks show in the zone (the device's own when none is given); NaN in an unknown zone. */
export function instantToWallTime(instant: number, zone?: string): number {
  if (Number.isNaN(instant)) return NaN;
  const date = new Date(instant);
  if (!zone) {
    return makeWallTime(
      date.getFullYear(),
      date.getMonth() + 1,
      date.getDate(),
      date.getHours(),
      date.getMinutes(),
      date.getSeconds(),
      date.getMilliseconds(),
    );
  }
  try {
    const parts: Partial<Record<Intl.DateTimeFormatPartTypes, number>> = {};
    for (const { type, value } of clockOf(zone).formatToParts(date)) parts[type] = Number(value);
    const { year = NaN, month, day, hour, minute, second } = parts;
    return makeWallTime(year, month, day, hour, minute, second, date.getUTCMilliseconds());
  } catch {
    return NaN;
  }
}

const DAY = 86_400_000;

/**
 * The instant at which clocks in the zone show this time. A time that the spring change skips moves
 * on by the skipped hour; of the two that the autumn change repeats, the first one counts.
 */
export function wallTimeToInstant(wall: number, zone?: string): number {
  const offsetAt = (instant: number) => instantToWallTime(instant, zone) - instant;
  const before = wall - offsetAt(wall - DAY);
  const after = wall - offsetAt(wall + DAY);
  return instantToWallTime(before, zone) !== wall && instantToWallTime(after, zone) === wall
    ? after
    : before;
}
