import { startOf } from './date-math';
import { isWeekdayName, readMonthName } from './date-patterns';
import { instantToWallTime, makeWallTime, wallTimeToInstant } from './wall-time';

export type DateInput = Date | string | number | null | undefined;

/** A text without a zone gives a wall time; one with a zone, a number and a Date give an instant. */
export interface DateReading {
  readonly at: number;
  readonly isInstant: boolean;
}

const YEAR_FIRST = /^(\d{4})[-/](\d{1,2})[-/](\d{1,2})(?!\d)/;
const YEAR_LAST = /^(\d{1,2})[-/](\d{1,2})[-/](\d{4})(?!\d)/;
const PACKED = /^(\d{4})(\d{2})(\d{2})(?!\d)/;
const TIME =
  /^(?:T|,?\s+)(\d{1,2}):(\d{2})(?::(\d{2})(?:[.,](\d{1,3})\d*)?)?\s*([AP]M)?\s*(?:(Z|UTC|GMT)|([+-])(\d{2}):?(\d{2}))?$/i;
const TIME_WORD = /^(AM|PM|GMT|UTC|Z)$/i;
const ZONE_IN_WORDS = /\b(GMT|UTC)\b|[+-]\d{4}\b|\dZ$/i;

function readDay(text: string): { day: [number, number, number]; rest: string } | undefined {
  const yearFirst = YEAR_FIRST.exec(text) ?? PACKED.exec(text);
  const match = yearFirst ?? YEAR_LAST.exec(text);
  if (!match) return undefined;
  const [first, second, third] = match.slice(1).map(Number);
  return {
    day: yearFirst ? [first, second, third] : [third, first, second],
    rest: text.slice(match[0].length).trimEnd(),
  };
}

/** Such as "Jan 5, 2024" or a mail date. The browser alone would find one in "Mary, room 12" too. */
function isDateInWords(text: string): boolean {
  // `Date.toString` ends with the zone's name in brackets.
  const words = text.replace(/\(.*\)$/, '').match(/[a-z]+/gi) ?? [];
  return (
    /\b\d{4}\b/.test(text) &&
    words.some(readMonthName) &&
    words.every((word) => readMonthName(word) || isWeekdayName(word) || TIME_WORD.test(word))
  );
}

function readText(text: string): DateReading {
  const found = readDay(text.trim());
  if (!found) {
    const instant = isDateInWords(text) ? Date.parse(text) : NaN;
    return ZONE_IN_WORDS.test(text)
      ? { at: instant, isInstant: true }
      : { at: instantToWallTime(instant), isInstant: false };
  }
  if (!found.rest) return { at: makeWallTime(...found.day), isInstant: false };
  const time = TIME.exec(found.rest);
  if (!time) return { at: NaN, isInstant: false };
  const [, hourText, minute, second, fraction, half, utc, sign, zoneHours, zoneMinutes] = time;
  const hour = half ? (Number(hourText) % 12) + (/p/i.test(half) ? 12 : 0) : Number(hourText);
  const millisecond = Number((fraction ?? '').padEnd(3, '0'));
  const wall = makeWallTime(...found.day, hour, Number(minute), Number(second ?? 0), millisecond);
  if (!utc && !sign) return { at: wall, isInstant: false };
  const offset = sign ? (Number(zoneHours) * 60 + Number(zoneMinutes)) * 60_000 : 0;
  return { at: sign === '-' ? wall + offset : wall - offset, isInstant: true };
}

/** Reads what servers, pickers and fields hold; what is no date gives NaN. */
export function readDate(value: DateInput): DateReading {
  if (typeof value === 'string') return readText(value);
  return { at: value === null || value === undefined ? NaN : Number(value), isInstant: true };
}

/**
 * The day as it is written, at its midnight as a wall time; nothing for a blank or impossible one.
 * Servers send birth dates as "1950-03-07T00:00:00Z" too, which is the 7th in every zone.
 */
export function calendarDay(value: DateInput): number | undefined {
  const wall = readLocalWallTime(value);
  if (Number.isNaN(wall)) return undefined;
  const written = typeof value === 'string' ? readDay(value.trim()) : undefined;
  return written ? makeWallTime(...written.day) : startOf(wall, 'day');
}

/** What the device's clock shows at that date; a text without a zone stays as it stands. */
export function readLocalWallTime(value: DateInput): number {
  const { at, isInstant } = readDate(value);
  return isInstant ? instantToWallTime(at) : at;
}

/** The instant of that date; a text without a zone is read in the given one, or the device's. */
export function readInstant(value: DateInput, zone?: string): number {
  const { at, isInstant } = readDate(value);
  return isInstant ? at : wallTimeToInstant(at, zone);
}
