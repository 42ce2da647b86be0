/*
 * Keeps the history of a visit as finished sentences. `noteChange` compares two states of a visit,
 * has each changed field put into words, and hands the result to `note`, which adds the time and
 * the person. Other deeds can be passed to `note` directly.
 */
import { statusWords } from '../../../src/app/core/constants/visit-schedule-constants';
import type { Person } from '../../world/people';
import { displayName } from '../../world/user-record';
import type { World } from '../../world/world';
import { dateOf, timeOf, wallAt, type Wall } from '../visits/series';
import type { Visit } from '../visits/visits';
import { changedFields } from './refusals';

declare module '../visits/visits' {
  interface Visit {
    /** Oldest first. A detached occurrence begins with that of its series. */
    history?: string[];
  }
}

export function shownWall(wall: Wall): string {
  const [year, month, day] = dateOf(wall).split('-');
  const [hour, minute] = timeOf(wall).split(':');
  // Hour 00 gives 0 % 12 = 0 and so shows as 12 AM; 13:05 shows as 1:05 PM. A wall without a time
  // shows its date alone.
  const time = hour ? ` ${Number(hour) % 12 || 12}:${minute} ${hour < '12' ? 'AM' : 'PM'}` : '';
  return `${month}/${day}/${year}${time}`;
}

export function historyOf(world: World, visit: Visit): string[] {
  // Visits that were there from the start, or that a patient booked, have no entry of their own.
  return visit.history ?? [`${displayName(world.person(visit.createdBy))} created the visit.`];
}

export function note(world: World, visit: Visit, user: Person, deed: string): void {
  const at = shownWall(wallAt(Date.now(), visit.timeZone));
  // The list is replaced, not extended, so a copy of the visit made earlier keeps its own. The
  // first note on a visit without a history also stores the sentence about its creation.
  visit.history = [...historyOf(world, visit), `${at}: ${displayName(user)} ${deed}.`];
}

/**
 * Undefined means that the field has nothing to tell, and `noteChange` drops it.
 */
function deedOf(world: World, field: keyof Visit, visit: Visit): string | undefined {
  const nameOf = (id: number) => displayName(world.person(id));
  const because = (reason: string) => reason && ` (${reason})`;
  const { state, repeat, timeIn, timeOut, staffIds } = visit;
  switch (field) {
    case 'state':
      return { draft: 'made it a draft', scheduled: 'scheduled it', reviewed: 'reviewed it' }[
        state
      ];
    // These three share one sentence, so a visit whose start and end both moved gets it once,
    // after `noteChange` has removed duplicates.
    case 'start':
    case 'end':
    case 'timeZone':
      return `moved it to ${shownWall(visit.start)} - ${shownWall(visit.end)} (${visit.timeZone})`;
    case 'repeat':
      return repeat ? `let it repeat ${repeat.type} until ${shownWall(repeat.until)}` : undefined;
    case 'patientId':
      return `changed the patient to ${nameOf(visit.patientId)}`;
    case 'staffIds':
      return `assigned it to ${staffIds.map(nameOf).join(', ') || 'nobody'}`;
    case 'title':
      return `renamed it to "${visit.title}"`;
    case 'staffStatus':
      return `set the staff status to ${statusWords.staff[visit.staffStatus]}${because(visit.staffReason)}`;
    case 'patientStatus':
      return `set the patient status to ${statusWords.patient[visit.patientStatus]}${because(visit.patientReason)}`;
    case 'timeIn':
      // A time in that was taken away leaves no entry.
      return timeIn && `recorded the time in: ${shownWall(timeIn.at)}`;
    case 'timeOut':
      return timeOut && `recorded the time out: ${shownWall(timeOut.at)}`;
    case 'mileage':
    case 'driveTime':
      return 'recorded the way there';
    case 'files':
      return 'changed its files';
    case 'address':
    case 'phoneNumber':
    case 'siteId':
    case 'typeId':
    case 'locationId':
    case 'chairId':
    case 'therapyTypeId':
    case 'therapyId':
    case 'details':
    case 'additionalDetails':
    case 'isBillable':
    case 'isSubcontracted':
    case 'organization':
      return 'changed its details';
    default:
      return undefined;
  }
}

export function noteChange(world: World, user: Person, before: Visit, after: Visit): void {
  const deeds = changedFields(before, after).flatMap((field) => deedOf(world, field, after) ?? []);
  // Different deeds of one change share an entry, parted by semicolons. Without any deed the
  // history stays untouched.
  if (deeds.length) note(world, after, user, [...new Set(deeds)].join('; '));
}
