import { AppConstants } from '../../core/constants/app-constants';
import { formatWallTime } from '../../core/helpers/date-patterns';
import { makeWallTime } from '../../core/helpers/wall-time';

// Date filters carry their days as texts such as "07/31/2024". A day is its midnight as a wall time.

/** Ranges of which only the last day was chosen begin with it. */
export const earliestDay = makeWallTime(1971);

/** The day that the text names, or NaN. */
export function readDay(text: string): number {
  const [, month, day, year] = /^(\d\d)\/(\d\d)\/(\d{4})$/.exec(text) ?? [];
  return year ? makeWallTime(Number(year), Number(month), Number(day)) : NaN;
}

export function writeDay(day: number): string {
  return formatWallTime(day, AppConstants.dateFormat.mdy);
}

/** What was typed so far, with its slashes: "1/5/20" gives "01/05/20". */
export function maskDate(typed: string): string {
  const digits = typed
    .replace(/(?<!\d)\d(?=\D)/g, (single) => `0${single}`)
    .replace(/\D/g, '')
    .slice(0, 8);
  return [digits.slice(0, 2), digits.slice(2, 4), digits.slice(4)].filter(Boolean).join('/');
}
