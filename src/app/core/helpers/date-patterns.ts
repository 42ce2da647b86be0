import { instantToWallTime, makeWallTime, wallTimeToInstant } from './wall-time';

// Reads and writes wall times in patterns such as "MM/DD/YYYY hh:mm A". Text in [brackets] and every
// character that is no token stands for itself.

export const INVALID_DATE = 'Invalid date';

const MONTHS =
  'January February March April May June July August September October November December'.split(
    ' ',
  );
const WEEKDAYS = 'Sunday Monday Tuesday Wednesday Thursday Friday Saturday'.split(' ');

const TOKENS =
  /\[([^\]]*)\]|YYYY|YY|MMMM|MMM|MM|M|DD|Do|D|dddd|ddd|dd|HH|H|hh|h|mm|m|ss|s|SSS|A|a|ZZ|Z/g;

const two = (value: number) => String(value).padStart(2, '0');

function ordinal(day: number): string {
  const isTeen = day > 10 && day < 14;
  return day + ((!isTeen && ['th', 'st', 'nd', 'rd'][day % 10]) || 'th');
}

function offsetText(wall: number, zone: string | undefined, separator: string): string {
  const minutes = Math.round((wall - wallTimeToInstant(wall, zone)) / 60_000);
  const size = Math.abs(minutes);
  return (minutes < 0 ? '-' : '+') + two(Math.floor(size / 60)) + separator + two(size % 60);
}

/** The zone (the device's when none is given) matters only to patterns that show an offset. */
export function formatWallTime(wall: number, pattern: string, zone?: string): string {
  if (Number.isNaN(wall)) return INVALID_DATE;
  const date = new Date(wall);
  const month = date.getUTCMonth();
  const day = date.getUTCDate();
  const hour = date.getUTCHours();
  const weekday = WEEKDAYS[date.getUTCDay()];
  const year = String(date.getUTCFullYear()).padStart(4, '0');
  const write: Record<string, () => string | number> = {
    YYYY: () => year,
    YY: () => year.slice(-2),
    MMMM: () => MONTHS[month],
    MMM: () => MONTHS[month].slice(0, 3),
    MM: () => two(month + 1),
    M: () => month + 1,
    DD: () => two(day),
    Do: () => ordinal(day),
    D: () => day,
    dddd: () => weekday,
    ddd: () => weekday.slice(0, 3),
    dd: () => weekday.slice(0, 2),
    HH: () => two(hour),
    H: () => hour,
    hh: () => two(hour % 12 || 12),
    h: () => hour % 12 || 12,
    mm: () => two(date.getUTCMinutes()),
    m: () => date.getUTCMinutes(),
    ss: () => two(date.getUTCSeconds()),
    s: () => date.getUTCSeconds(),
    SSS: () => String(date.getUTCMilliseconds()).padStart(3, '0'),
    A: () => (hour < 12 ? 'AM' : 'PM'),
    a: () => (hour < 12 ? 'am' : 'pm'),
    Z: () => offsetText(wall, zone, ':'),
    ZZ: () => offsetText(wall, zone, ''),
  };
  return pattern.replace(TOKENS, (token, literal?: string) => literal ?? String(write[token]()));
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

function readToken(token: string, rest: string, fields: DateFields): string {
  const take = (part: RegExp, use: (found: string) => void): string => {
    const match = part.exec(rest);
    if (!match) return rest;
    use(match[0]);
    return rest.slice(match.index + match[0].length);
  };
  if (token === 'A' || token === 'a') {
    return take(/[ap]\.?m\.?/i, (found) => (fields.afternoon = /^p/i.test(found)));
  }
  if (token === 'MMM' || token === 'MMMM') {
    return take(/[a-z]{3,}/i, (found) => {
      const start = found.slice(0, 3).toLowerCase();
      fields.month = MONTHS.findIndex((name) => name.toLowerCase().startsWith(start)) + 1;
    });
  }
  const field = NUMBER_FIELDS[token[0]];
  // Weekday names and offsets add nothing to the wall time.
  if (!field) return rest;
  const digits = token === 'YYYY' ? /\d{1,4}/ : token === 'SSS' ? /\d{1,3}/ : /\d\d?/;
  return take(digits, (found) => {
    const value = Number(found);
    const isShortYear = field === 'year' && found.length < 3;
    fields[field] = isShortYear ? value + (value > 68 ? 1900 : 2000) : value;
  });
}

/**
 * The wall time that the text gives in the pattern, or NaN. It is forgiving about separators and a
 * missing end ("9:05" for "HH:mm:ss"); a time without a date is today's.
 */
export function readWallTime(text: string, pattern: string): number {
  const fields: DateFields = {};
  let rest = text;
  for (const [token, literal] of pattern.matchAll(TOKENS)) {
    if (literal === undefined) rest = readToken(token, rest, fields);
  }
  if (Object.keys(fields).length === 0) return NaN;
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
