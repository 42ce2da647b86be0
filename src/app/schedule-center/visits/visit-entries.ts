import { convertToUtc } from '../../core/helpers/zones';
import type { DateClick, DatesSet } from '../calendar/calendar.records';
import { wallOf, wallText, zoneConverter } from '../rules/visit-time';
import { instantToWallTime } from '../../core/helpers/wall-time';
import type { OfferedZone } from '../../core/server-config/time-zones';
import type { OccurrenceFacts, VisitCalendarEvent, VisitListItem } from '../visit.records';

export function toCalendarEvents(
  items: readonly VisitListItem[],
  timeZone: string,
): VisitCalendarEvent[] {
  const convert = zoneConverter(timeZone);
  return items.map((item) => {
    const staff = Array.isArray(item.visitStaffData) ? item.visitStaffData : [];
    const names = staff.map(({ displayName }) => displayName).filter(Boolean);
    // The build turns a spread or a rest into a slow helper, which a month of visits would feel.
    return Object.assign({}, item as OccurrenceFacts, {
      id: `${item.id}_${item.startDate}_${item.endDate}`,
      eventId: item.id,
      start: wallText(convert(wallOf(item.start), item.locationTimeZone)),
      end: wallText(convert(wallOf(item.end), item.locationTimeZone)),
      timeZone,
      borderColor: item.textColor,
      visitTitle: item.eventVisitTitle,
      clinicianNames: staff.length > 0 ? names.join(', ') : item.staffName,
    });
  });
}

/** The shown days of the zone as the list query takes them, which is in UTC. */
export function boundsOf(days: Omit<DatesSet['param'], 'view'>, zone: string) {
  return {
    startDate: convertToUtc(days.startIntervalTime, '00:00:00', zone),
    endDate: convertToUtc(days.endIntervalTime, '23:59:59', zone),
  };
}

/** A tapped hour of one zone's calendar as the clocks of the other zone show it. */
export function slotInZone(slot: DateClick['dateTimeParam'], fromZone: string, toZone: string) {
  if (!slot.time) return slot;
  const wall = zoneConverter(toZone)(wallOf(slot.date, slot.time), fromZone);
  const [date, time] = wallText(wall).split('T');
  return { date, time: time.slice(0, 5) };
}

/** The first offered zone whose clocks agree with the device's right now. */
export function zoneLikeDevice(zones: readonly OfferedZone[]): string | undefined {
  const now = Date.now();
  return zones.find(({ city }) => city && instantToWallTime(now, city) === instantToWallTime(now))
    ?.city;
}
