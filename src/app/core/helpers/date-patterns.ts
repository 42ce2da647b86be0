import type { dateConstants } from '../constants/date-constants';
import { twoDigits } from './two-digits';
import { instantToWallTime, makeWallTime } from './wall-time';

// Reads and writes wall times in patterns such as "MM/DD/YYYY hh:mm A". Text in [brackets] and every
// character that is no token stands for itself.

type NamedPatterns = typeof dateConstants.dateFormat;

/**
 * A closed list, because other dialects look alike and mean something else: "dd" is a weekday here,
 * so "MM/dd/yyyy" would give "03/Th/yyyy". Add a pattern when you need one.
 */
export type DatePattern =
  | NamedPatterns[keyof NamedPatterns]
  | 'YYYY'
  | 'YYYY/MM/DD'
  | 'YYYY-MM-DD HH:mm'
  | 'YYYY-MM-DDTHH:mm'
  | 'YYYY-MM-DDTHH:mm:ss[Z]'
  | 'YYYY-MM-DDTHH:mm:ss.SSS[Z]'
  | 'MM/DD'
  | 'MM/DD HH:mm'
  | 'MM/DD/YY hh:mm A'
  | 'MM/DD/YYYY HH:mm:ss'
  | 'MM/DD/YYYY hh:mm:ss'
  | 'DD/MM/YYYY'
  | 'DD/MM/YYYY hh:mm A'
  | 'D'
  | 'DD MMM'
  | 'MMM D'
  | 'MMM DD'
  | 'MMM D YY'
  | 'MMM DD YYYY hh:mm A'
  | 'MMMM YYYY'
  | 'ddd'
  | 'dddd'
  | 'ddd, MMM D'
  | 'dddd, MMMM D'
  | 'dddd, MMMM D, YYYY'
  | 'dddd, MMMM Do YYYY'
  | 'H:mm'
  | 'HH:mm:ss'
  | 'h A'
  | 'h:mm a';

export const INVALID_DATE = 'Invalid date';

const MONTHS =
  'January February March April May June July August September October November December'.split(
    ' ',
  );
const WEEKDAYS = 'Sunday Monday Tuesday Wednesday Thursday Friday Saturday'.split(' ');

const TOKENS =
  /\[([^\]]*)\]|YYYY|YY|MMMM|MMM|MM|M|DD|Do|D|dddd|ddd|dd|HH|H|hh|h|mm|m|ss|s|SSS|A|a/g;

export function ordinal(day: number): string {
  const isTeen = day > 10 && day < 14;
  return day + ((!isTeen && ['th', 'st', 'nd', 'rd'][day % 10]) || 'th');
}

const fullYear = (date: Date) => String(date.getUTCFullYear()).padStart(4, '0');
const halfDayHour = (date: Date) => date.getUTCHours() % 12 || 12;

const WRITERS: Record<string, (date: Date) => string | number> = {
  YYYY: fullYear,
  YY: (date) => fullYear(date).slice(-2),
  MMMM: (date) => MONTHS[date.getUTCMonth()],
  MMM: (date) => MONTHS[date.getUTCMonth()].slice(0, 3),
  MM: (date) => twoDigits(date.getUTCMonth() + 1),
  M: (date) => date.getUTCMonth() + 1,
  DD: (date) => twoDigits(date.getUTCDate()),
  Do: (date) => ordinal(date.getUTCDate()),
  D: (date) => date.getUTCDate(),
  dddd: (date) => WEEKDAYS[date.getUTCDay()],
  ddd: (date) => WEEKDAYS[date.getUTCDay()].slice(0, 3),
  dd: (date) => WEEKDAYS[date.getUTCDay()].slice(0, 2),
  HH: (date) => twoDigits(date.getUTCHours()),
  H: (date) => date.getUTCHours(),
  hh: (date) => twoDigits(halfDayHour(date)),
  h: halfDayHour,
  mm: (date) => twoDigits(date.getUTCMinutes()),
  m: (date) => date.getUTCMinutes(),
  ss: (date) => twoDigits(date.getUTCSeconds()),
  s: (date) => date.getUTCSeconds(),
  SSS: (date) => String(date.getUTCMilliseconds()).padStart(3, '0'),
  A: (date) => (date.getUTCHours() < 12 ? 'AM' : 'PM'),
  a: (date) => (date.getUTCHours() < 12 ? 'am' : 'pm'),
};

export function formatWallTime(wall: number, pattern: DatePattern): string {
  if (Number.isNaN(wall)) return INVALID_DATE;
  const date = new Date(wall);
  return pattern.replace(
    TOKENS,
    (token, literal?: string) => literal ?? String(WRITERS[token](date)),
  );
}

interface DateFields {
  year?: number;
  month?: number;
  day?: number;
  hour?: number;
  minute?: number;
  second?: number;
  millisecond?: number;
  afternoon?: boolean;
}

const NUMBER_FIELDS: Record<string, keyof Omit<DateFields, 'afternoon'>> = {
  Y: 'year',
  M: 'month',
  D: 'day',
  H: 'hour',
  h: 'hour',
  m: 'minute',
  s: 'second',
  S: 'millisecond',
};

/** The number of the month that the word names, in full or shortened ("Sept"); else 0. */
export function readMonthName(word: string): number {
  return word.length < 3 ? 0 : MONTHS.findIndex((name) => beginsWith(name, word)) + 1;
}

export function isWeekdayName(word: string): boolean {
  return word.length > 1 && WEEKDAYS.some((name) => beginsWith(name, word));
}

function beginsWith(name: string, word: string): boolean {
  return name.toLowerCase().startsWith(word.toLowerCase());
}

/** Notes what the token stands for and gives the text that it took; nothing when it doesn't fit. */
function readToken(token: string, text: string, fields: DateFields): string | undefined {
  if (token === 'A' || token === 'a') {
    const half = /^[ap]\.?m/i.exec(text)?.[0];
    if (half) fields.afternoon = /^p/i.test(half);
    return half;
  }
  const word = /^[a-z]*/i.exec(text)?.[0] ?? '';
  if (token.startsWith('MMM')) {
    fields.month = readMonthName(word);
    return fields.month ? word : undefined;
  }
  if (token.startsWith('d')) return isWeekdayName(word) ? word : undefined;
  const longest = token === 'YYYY' || token === 'SSS' ? token.length : 2;
  const digits = new RegExp(`^\\d{1,${longest}}`).exec(text)?.[0];
  if (!digits) return undefined;
  const field = NUMBER_FIELDS[token[0]];
  const value = Number(digits);
  const isShortYear = field === 'year' && digits.length < 3;
  fields[field] = isShortYear ? value + (value > 68 ? 1900 : 2000) : value;
  return token === 'Do' ? /^\d+(st|nd|rd|th)?/i.exec(text)?.[0] : digits;
}

/** Punctuation and blanks, or the "T" between a date and its time. */
const SEPARATORS = /^(?:T(?=\d)|[^a-z\d]*)/i;

/**
 * The wall time that the text gives in the pattern, or NaN. It is forgiving about separators and a
 * missing end ("9:05" for "HH:mm:ss"); a time without a date is today's. Text that the pattern has
 * no place for is refused: it may be the "PM" that changes everything.
 */
export function readWallTime(text: string, pattern: DatePattern): number {
  const fields: DateFields = {};
  let rest = text.trim();
  for (const [token, literal] of pattern.matchAll(TOKENS)) {
    rest = rest.replace(SEPARATORS, '');
    if (!rest) break;
    const taken = literal ?? readToken(token, rest, fields);
    if (taken === undefined || !rest.startsWith(taken)) return NaN;
    rest = rest.slice(taken.length);
  }
  if (rest.replace(SEPARATORS, '') || Object.keys(fields).length === 0) return NaN;
  const now = new Date(instantToWallTime(Date.now()));
  const { year, month, day, hour = 0, minute, second, millisecond, afternoon } = fields;
  const thisMonth = year === undefined ? now.getUTCMonth() + 1 : 1;
  const thisDay = year === undefined && month === undefined ? now.getUTCDate() : 1;
  return makeWallTime(
    year ?? now.getUTCFullYear(),
    month ?? thisMonth,
    day ?? thisDay,
    afternoon === undefined || hour > 12 ? hour : (hour % 12) + (afternoon ? 12 : 0),
    minute,
    second,
    millisecond,
  );
}
