import { ConfigKeys } from '../../core/constants/config-keys';
import { isBlank } from '../../core/helpers/blank';
import { formatWallTime } from '../../core/helpers/date-patterns';
import { readDate } from '../../core/helpers/read-date';
import { instantToWallTime, makeWallTime, wallTimeToInstant } from '../../core/helpers/wall-time';
import type { OfferedZone } from '../../core/server-config/time-zones';
import type { UserData } from '../../core/state/user-data';

const dayMs = 86_400_000;

/** The form of nearly all times of a list, read without the slower search through every form. */
const usualDateTime = /^\d{4}-\d\d-\d\dT\d\d:\d\d(:\d\d)?Z?$/;

const dateTimeFields = [
  ...['start', 'end', 'startDate', 'endDate', 'startAt', 'endAt', 'untilDate'],
  ...['eventStartAt', 'eventEndAt', 'actualTimeIn', 'actualStartTime', 'actualEndTime'],
];

/** The "Z" of the visit server does not mean UTC, but every date function would believe it. */
function stripZ(text: string): string {
  return text.endsWith('Z') ? text.slice(0, -1) : text;
}

/** Takes the "Z" off a record's or list item's date-times. In place: a month has thousands. */
export function stripZones(record: object): void {
  const read = record as Record<string, unknown>;
  for (const field of dateTimeFields) {
    const text = read[field];
    if (typeof text === 'string') read[field] = stripZ(text);
  }
}

/** The wall time of a date-time, or of a date and a time; NaN for a blank one. */
export function wallOf(date: string | null | undefined, time?: string | null): number {
  if (date && !time && usualDateTime.test(date)) {
    const pair = (at: number) => (date.charCodeAt(at) - 48) * 10 + date.charCodeAt(at + 1) - 48;
    const second = date[16] === ':' ? pair(17) : 0;
    return makeWallTime(pair(0) * 100 + pair(2), pair(5), pair(8), pair(11), pair(14), second);
  }
  const text = stripZ(date ?? '');
  return readDate(time ? `${text.split(/[T ]/)[0]} ${time}` : text).at;
}

/** As the visit server takes it: "2024-03-05T14:30Z". */
export function wireTime(wall: number): string {
  return `${formatWallTime(wall, 'YYYY-MM-DDTHH:mm')}Z`;
}

/** Without a zone, as the calendar and the date pickers take it: "2024-03-05T14:30:00". */
export function wallText(wall: number): string {
  return Number.isNaN(wall) ? '' : new Date(wall).toISOString().slice(0, 19);
}

/** What the zone's clocks show now. */
export function nowIn(zone: string | undefined): number {
  return instantToWallTime(Date.now(), zone);
}

/** Whether the device's clocks show something else when the zone's show this time. */
export function isOfOtherClocks(wall: number, zone: string): boolean {
  return !Number.isNaN(wall) && instantToWallTime(wallTimeToInstant(wall, zone)) !== wall;
}

/** The zone of the user's own site, else that of the organisation. */
export function siteZone(user: UserData | undefined): string {
  const ofSite = isBlank(user?.mySiteinfo) ? '' : user.siteConfigs?.[ConfigKeys.timezoneName];
  return (
    ofSite ||
    user?.config?.[ConfigKeys.tenantTimezoneName] ||
    Intl.DateTimeFormat().resolvedOptions().timeZone
  );
}

/**
 * Moves many wall times into one zone. Asking for a zone's offset is slow, so it is asked once a
 * day, and for each time only around a change of the clocks. A time in an unknown zone stays.
 */
export function zoneConverter(toZone: string): (wall: number, fromZone: string) => number {
  const zones = new Map<string, Map<number, number>>();
  const offsetOn = (day: number, zone: string) => {
    const offsets = zones.get(zone) ?? new Map<number, number>();
    let offset = offsets.get(day);
    if (offset === undefined) {
      offset = instantToWallTime(day * dayMs, zone) - day * dayMs;
      zones.set(zone, offsets.set(day, offset));
    }
    return offset;
  };
  const steadyOffset = (day: number, zone: string) =>
    offsetOn(day - 1, zone) === offsetOn(day + 2, zone) ? offsetOn(day - 1, zone) : NaN;

  return (wall, fromZone) => {
    if (!fromZone || fromZone === toZone) return wall;
    const day = Math.floor(wall / dayMs);
    const shift = steadyOffset(day, toZone) - steadyOffset(day, fromZone);
    if (!Number.isNaN(shift)) return wall + shift;
    const exact = instantToWallTime(wallTimeToInstant(wall, fromZone), toZone);
    return Number.isNaN(exact) ? wall : exact;
  };
}

/** For a select. Without the zone in force, it would name one that is not. */
export function zoneOptions(offered: readonly OfferedZone[], zone: string) {
  const options = offered.map(({ city, name }) => ({ value: city, text: name }));
  const isOffered = !zone || options.some(({ value }) => value === zone);
  return isOffered ? options : [...options, { value: zone, text: zone }];
}
