/*
 * Finds out who already has a visit during an asked interval. `visitsQuery` asks for whole days,
 * and `bookingsIn` then narrows the fetched visits to those that overlap the interval and gives a
 * text of times for each user on them. The interval is read on the clocks of the asked zone, while
 * a visit's times are read in its own zone.
 */
import { AppConstants } from '../../../core/constants/app-constants';
import { formatWallTime } from '../../../core/helpers/date-patterns';
import { wallTimeToInstant } from '../../../core/helpers/wall-time';
import { convertToUtc } from '../../../core/helpers/zones';
import { type VisitListItem, isCanceled, wallOf, zoneConverter } from '../../../schedule-center';
import type { AvailabilityConfig } from './staffing-rules';

type Interval = Pick<AvailabilityConfig, 'startIntervalTime' | 'endIntervalTime'>;

/** When somebody has another visit, by user id. */
export type Bookings = ReadonlyMap<string, string>;

const { ymd, h1ma } = AppConstants.dateFormat;

/** The list query for all visits on the days of the interval. */
export function visitsQuery({ startIntervalTime, endIntervalTime }: Interval, zone: string) {
  // Drops the time of day, so an interval from 10:00 to 11:00 asks from 00:00:00 to 23:59:59 of
  // that day.
  const dayOf = (text: string) => formatWallTime(wallOf(text), ymd);
  return {
    calendarType: AppConstants.allVisit,
    startDate: convertToUtc(dayOf(startIntervalTime), '00:00:00', zone),
    endDate: convertToUtc(dayOf(endIntervalTime), '23:59:59', zone),
  };
}

/** Of the visits that meet the interval. */
export function bookingsIn(
  { startIntervalTime, endIntervalTime }: Interval,
  zone: string,
  visits: readonly VisitListItem[],
): Bookings {
  const [from, to] = [startIntervalTime, endIntervalTime].map((text) =>
    wallTimeToInstant(wallOf(text), zone),
  );
  const convert = zoneConverter(zone);
  const bookings = new Map<string, string>();
  for (const visit of visits) {
    const walls = [visit.start, visit.end].map((text) => wallOf(text));
    // Walls of different zones can't be compared, so both sides become instants first.
    const [start, end] = walls.map((wall) => wallTimeToInstant(wall, visit.locationTimeZone));
    // Touching is not meeting: a visit that ends exactly when the interval begins is skipped, as
    // is one that begins when it ends.
    if (isCanceled(visit) || !(start < to && from < end)) continue;
    const times = walls.map((wall) => formatWallTime(convert(wall, visit.locationTimeZone), h1ma));
    for (const { userId } of visit.visitStaffData ?? []) {
      // One text per user: with several visits in the interval, the last one in the list stays.
      bookings.set(String(userId), times.join(' – '));
    }
  }
  return bookings;
}
