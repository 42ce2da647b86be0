import type { BookingSlotRow } from '../../../src/app/appointment-booking/booking.records';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { PatientStatus, VisitType } from '../../../src/app/core/constants/visit-schedule-constants';
import { Refusal } from '../../server/route';
import type { World } from '../../world/world';
import {
  addMinutes,
  dateOf,
  instantOf,
  occurrencesWithin,
  readWall,
  timeOf,
  type Span,
} from '../visits/series';
import { addVisit, isCanceled } from '../visits/visits';
import type { Visitor } from './visitors';

declare module '../visits/visits' {
  interface Visit {
    /** Of a visit that the patient booked without an account. Only those take up a slot. */
    booking?: { hasConsent: boolean };
  }
}

const slotMinutes = 30;

export function requireZone({ tenant }: World, zone: unknown): void {
  if (zone !== tenant.timeZone) throw new Refusal(400, "This is not the clinic's time zone.");
}

/** The half hours of a working day. */
function slotsOn({ tenant: { config } }: World, date: string): Span[] {
  const weekday = String(new Date(date).getUTCDay());
  if (!config[ConfigKeys.branchWorkingDays].includes(weekday)) return [];
  const [opens, closes] = [ConfigKeys.branchStartTime, ConfigKeys.branchEndTime].map((key) => {
    const [hours, minutes] = config[key].split(':').map(Number);
    return hours * 60 + minutes;
  });
  return Array.from({ length: Math.floor((closes - opens) / slotMinutes) }, (_, place) => {
    const start = addMinutes(`${date}T00:00`, opens + place * slotMinutes);
    return { start, end: addMinutes(start, slotMinutes) };
  });
}

/** Why the slot can't be booked, in words for the visitor. */
function obstacleTo(world: World, { start, end }: Span): string | undefined {
  const [from, to] = [start, end].map((wall) => instantOf(wall, world.tenant.timeZone));
  if (from <= Date.now()) return 'This time has passed. Please choose another.';
  const isTaken = world.visits.some(
    (visit) => visit.booking && !isCanceled(visit) && occurrencesWithin(visit, from, to - 1).length,
  );
  return isTaken ? 'This time has just been taken. Please choose another.' : undefined;
}

export function getSlots(world: World, date: string | undefined) {
  const day = readWall(`${date}T00:00`);
  if (!day) throw new Refusal(400, 'This is no date.');
  const data = slotsOn(world, dateOf(day)).map((slot): BookingSlotRow => ({
    startTime: `${timeOf(slot.start)}:00`,
    endTime: `${timeOf(slot.end)}:00`,
    availability: !obstacleTo(world, slot),
  }));
  return { status: 'SUCCESS', data };
}

/** Runs `take` when the two times are those of a slot that can be booked. */
export function withFreeSlot(world: World, times: unknown[], take?: (slot: Span) => void) {
  const [start, end] = times.map(readWall);
  const slot =
    start && slotsOn(world, dateOf(start)).find((one) => one.start === start && one.end === end);
  const message = slot ? obstacleTo(world, slot) : 'The clinic offers no visit at this time.';
  if (!slot || message) return { status: 'FAILED', data: { error: { message } } };
  take?.(slot);
  return { status: 'SUCCESS' };
}

export function createVisit(world: World, visitor: Visitor, fields: Record<string, unknown>) {
  const times = [fields['startTimeWithDate'], fields['endTimeWithDate']];
  const isBooked = world.visits.some(
    (visit) =>
      visit.booking &&
      visit.patientId === visitor.patientId &&
      visit.start === readWall(times[0]) &&
      !isCanceled(visit),
  );
  // The answer to her first try may have been lost on its way.
  if (isBooked) return { status: 'SUCCESS' };
  return withFreeSlot(world, times, (slot) => {
    // The app sends false for a consent that it did not ask for again.
    visitor.hasConsented ||= fields['patientVisitConsent'] === true;
    addVisit(world, {
      ...slot,
      title: 'Booked appointment',
      timeZone: world.tenant.timeZone,
      typeId: VisitType.Facility,
      patientId: visitor.patientId,
      createdBy: visitor.patientId,
      staffIds: [],
      patientStatus: PatientStatus.confirmed,
      remindsPatient: fields['patientReminder'] === true,
      booking: { hasConsent: visitor.hasConsented },
    });
  });
}
