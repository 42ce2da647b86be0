// What the visit server refuses to store, and whom it refuses.
import { Privileges } from '../../../src/app/core/constants/privileges';
import { StaffStatus } from '../../../src/app/core/constants/visit-schedule-constants';
import { visitClock } from '../../world/clock';
import { readablePatient } from '../../world/patient-access';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';
import { dateOf, instantOf, occurrences } from '../visits/series';
import { attends, holds, isCanceled, refuse, type Visit } from '../visits/visits';

export const isCompleted = (visit: Visit) => visit.staffStatus === StaffStatus.completed;

export function mayEditAllFields(user: Person, { staffIds }: Pick<Visit, 'staffIds'>): boolean {
  return (
    holds(user, Privileges.manageVisitSchedule) ||
    (holds(user, Privileges.allowStaffToScheduleForThemselves) && staffIds.includes(user.id))
  );
}

export function requireAllFields(user: Person, visit: Visit): void {
  if (visit.state === 'reviewed') refuse('A reviewed visit can no longer be changed.');
  if (!mayEditAllFields(user, visit)) refuse('You may not change this visit.');
}

/** The user may edit the visit as it stands, though maybe only its operational fields. */
export function requireEditable(user: Person, visit: Visit): void {
  const isOpenWork = visit.state === 'scheduled' && !isCanceled(visit) && !isCompleted(visit);
  if (!isOpenWork || !attends(visit, user)) requireAllFields(user, visit);
  if (isCompleted(visit) && !holds(user, Privileges.allowEditCompletedVisits)) {
    refuse('You may not change a completed visit.');
  }
}

/** Only a scheduler gives work to others. */
export function checkAssignees(user: Person, staffIds: number[], before = [user.id]): void {
  const isSame = [...staffIds].sort().join() === [...before].sort().join();
  if (!isSame && !holds(user, Privileges.manageVisitSchedule)) {
    refuse('You may plan visits only for yourself.');
  }
}

/** A visit shows its patient's address and birth date to whoever planned it. */
export function checkPatient(world: World, user: Person, patientId: number | undefined): void {
  if (!readablePatient(world, user, patientId)) refuse('The patient was not found.');
}

/** The patient status follows the staff status, so whoever sets the one sends the other. */
const operationalFields: (keyof Visit)[] = [
  ...(['staffStatus', 'staffReason', 'patientStatus', 'patientReason'] as const),
  ...(['timeIn', 'timeOut', 'mileage', 'driveTime'] as const),
  // Clients fill in a default where none is stored; it says nothing without a new number.
  ...(['countryCode', 'countryIsoCode'] as const),
];

/** The visit view lets an assignee correct these. */
const assigneeFields: (keyof Visit)[] = [
  ...(['title', 'details', 'additionalDetails', 'address'] as const),
  ...(['start', 'end', 'timeZone'] as const),
];

export function changedFields(before: Visit, after: Visit): (keyof Visit)[] {
  // A rule is the same when it gives the same days, however it is written.
  const valueOf = (visit: Visit, field: keyof Visit) => {
    if (field === 'repeat') return occurrences({ ...before, repeat: visit.repeat });
    return field === 'staffIds' ? [...visit.staffIds].sort() : visit[field];
  };
  const fields = Object.keys({ ...before, ...after }) as (keyof Visit)[];
  return fields.filter(
    (field) => JSON.stringify(valueOf(before, field)) !== JSON.stringify(valueOf(after, field)),
  );
}

export function checkChange(user: Person, before: Visit, after: Visit): void {
  requireEditable(user, before);
  checkAssignees(user, after.staffIds, before.staffIds);
  if (!mayEditAllFields(user, before)) {
    const allowed = [...operationalFields, ...(before.staffIds.length ? assigneeFields : [])];
    if (changedFields(before, after).some((field) => !allowed.includes(field))) {
      refuse('You may only record how this visit went.');
    }
  }
  checkVisit(after, before);
}

export function checkVisit(visit: Visit, before?: Visit): void {
  const { start, end, repeat, timeIn, timeOut } = visit;
  if (!visit.title.trim()) refuse('A visit needs a title.');
  if (end <= start) refuse('A visit must end after its start.');
  if (repeat && repeat.until < dateOf(start)) refuse("A series can't end before its first day.");
  if (timeOut && (!timeIn || timeOut.at <= timeIn.at)) {
    refuse('The time out must be later than the time in.');
  }
  if (isCompleted(visit) && !(before && isCompleted(before))) {
    if (repeat) refuse('The visits of a series are completed one by one.');
    const hasBegun = before?.timeIn || instantOf(start, visit.timeZone) <= visitClock();
    if (!hasBegun) refuse("A visit that hasn't begun can't be completed.");
  }
  if (visit.state === 'draft') return;
  if (!visit.typeId) refuse('A visit needs a type.');
  const isStaffed =
    visit.staffIds.length || visit.chairId || (visit.isSubcontracted && visit.organization);
  if (!isStaffed) refuse('A visit needs staff, a chair or an organization.');
}
