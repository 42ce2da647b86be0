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

/**
 * Why the slot can't be booked, in words for the visitor. Their own booking is none: its answer may
 * have been lost on the way, and then they come to book it again.
 */
function obstacleTo(world: World, visitor: Visitor, { start, end }: Span): string | undefined {
  const [from, to] = [start, end].map((wall) => instantOf(wall, world.tenant.timeZone));
  if (from <= Date.now()) return 'This time has passed. Please choose another.';
  const isTaken = world.visits.some(
    (visit) =>
      visit.booking &&
      visit.patientId !== visitor.patientId &&
      !isCanceled(visit) &&
      occurrencesWithin(visit, from, to - 1).length,
  );
  return isTaken ? 'This time has just been taken. Please choose another.' : undefined;
}

export function getSlots(world: World, visitor: Visitor, date: string | undefined) {
  const day = readWall(`${date}T00:00`);
  if (!day) throw new Refusal(400, 'This is no date.');
  const data = slotsOn(world, dateOf(day)).map((slot): BookingSlotRow => ({
    startTime: `${timeOf(slot.start)}:00`,
    endTime: `${timeOf(slot.end)}:00`,
    availability: !obstacleTo(world, visitor, slot),
  }));
  return { status: 'SUCCESS', data };
}

/** Runs `take` when the two times are those of a slot that can be booked. */
export function withFreeSlot(
  world: World,
  visitor: Visitor,
  times: unknown[],
  take?: (slot: Span) => void,
) {
  const [start, end] = times.map(readWall);
  const slot =
    start && slotsOn(world, dateOf(start)).find((one) => one.start === start && one.end === end);
  const message = slot
    ? obstacleTo(world, visitor, slot)
    : 'The clinic offers no visit at this time.';
  if (!slot || message) return { status: 'FAILED', data: { error: { message } } };
  take?.(slot);
  return { status: 'SUCCESS' };
}

export function createVisit(world: World, visitor: Visitor, fields: Record<string, unknown>) {
  const times = [fields['startTimeWithDate'], fields['endTimeWithDate']];
  return withFreeSlot(world, visitor, times, (slot) => {
    // The app sends false for a consent that it did not ask for again.
    visitor.hasConsented ||= fields['patientVisitConsent'] === true;
    const choices = {
      remindsPatient: fields['patientReminder'] === true,
      booking: { hasConsent: visitor.hasConsented },
    };
    const booked = world.visits.find(
      (visit) =>
        visit.booking &&
        visit.patientId === visitor.patientId &&
        visit.start === slot.start &&
        !isCanceled(visit),
    );
    if (booked) {
      Object.assign(booked, choices);
      return;
    }
    addVisit(world, {
      ...slot,
      ...choices,
      title: 'Booked appointment',
      timeZone: world.tenant.timeZone,
      typeId: VisitType.Facility,
      patientId: visitor.patientId,
      createdBy: visitor.patientId,
      staffIds: [],
      patientStatus: PatientStatus.confirmed,
    });
  });
}
