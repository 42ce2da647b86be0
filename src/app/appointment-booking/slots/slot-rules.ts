/*
 * Turns calendar days and the rows of a day into what the booking pages show. A day travels as
 * YYYY-MM-DD and becomes a wall time only for counting, formatting and sorting, so the cards and
 * the slots share one reading of a date.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { add } from '../../core/helpers/date-math';
import { formatWallTime } from '../../core/helpers/date-patterns';
import { wallOf } from '../../core/helpers/day-and-time';
import type { BookingSlot, BookingSlotRow } from '../booking.records';

const { YYYYMMDD, MMMDYYYY, h2ma } = AppConstants.dateFormat;

export interface BookingDateCard {
  /** Such as "MON". */
  day: string;
  /** YYYY-MM-DD. */
  date: string;
  /** Such as "Mar 02". */
  label: string;
}

/** Tomorrow by the device's calendar, as YYYY-MM-DD. */
export function firstDay(now: Date): string {
  // The local year, month and day go into a UTC value, so the device's offset cannot move the
  // date. Date.UTC carries an overflow: December 31 asks for day 32 and gets January 1.
  const tomorrow = Date.UTC(now.getFullYear(), now.getMonth(), now.getDate() + 1);
  return formatWallTime(tomorrow, YYYYMMDD);
}

export function shownDay(date: string): string {
  return formatWallTime(wallOf(date), MMMDYYYY);
}

export function calculateNextDates(first: string, count = 3): BookingDateCard[] {
  // Counting starts at 0, so the first card is the given day itself.
  return Array.from({ length: count }, (_, days) => {
    const wall = add(wallOf(first), days, 'days');
    return {
      day: formatWallTime(wall, 'ddd').toUpperCase(),
      date: formatWallTime(wall, YYYYMMDD),
      label: formatWallTime(wall, 'MMM DD'),
    };
  });
}

/** In the order of the day. On the first day, only the hours after the device's own can be booked. */
export function displaySlots(
  rows: readonly BookingSlotRow[],
  date: string,
  { startDay, hour }: { startDay: string; hour: number },
): BookingSlot[] {
  // The map makes a new array, which leaves the caller's read-only rows unsorted.
  return rows
    .map(({ startTime, endTime, availability }) => ({
      ...{ startTime, endTime, availability, date },
      from: formatWallTime(wallOf(date, startTime), h2ma),
      to: formatWallTime(wallOf(date, endTime), h2ma),
      isAvailable: availability && (date !== startDay || Number(startTime.slice(0, 2)) > hour),
    }))
    .sort((a, b) => wallOf(date, a.startTime) - wallOf(date, b.startTime));
}
