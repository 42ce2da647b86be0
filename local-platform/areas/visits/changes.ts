import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { Privileges } from '../../../src/app/core/constants/privileges';
import {
  PatientStatus,
  StaffStatus,
} from '../../../src/app/core/constants/visit-schedule-constants';
import type { Platform } from '../../platform';
import type { Person } from '../../world/people';
import { occurrenceAt, readWall, type Span } from './series';
import { readVisitInfo, type VisitInfo } from './visit-info';
import {
  VisitRefused,
  attends,
  detach,
  holds,
  isCanceled,
  isOnPatientSide,
  type Visit,
} from './visits';

/** One PUT of a visit. */
export interface VisitChange {
  platform: Platform;
  user: Person;
  info: VisitInfo;
  visit: Visit;
  /** Set when only this occurrence of the series is meant. */
  occurrence?: Span;
}

/** Checks first and detaches last, so that a refusal leaves the series whole. */
type Action = (change: VisitChange) => Visit;

/** The occurrence that a body with `editType` 1 names. */
export function namedOccurrence(visit: Visit, info: VisitInfo): Span | undefined {
  if (Number(info['editType']) !== AppConstants.editType.single) return undefined;
  const found = occurrenceAt(visit, readWall(info['previousStartAt'] || info['startAt']));
  if (!found) throw new VisitRefused('The visit has no occurrence at this time.');
  return found;
}

function apply({ platform, visit, occurrence }: VisitChange, fields: Partial<Visit>): Visit {
  return Object.assign(occurrence ? detach(platform.world, visit, occurrence) : visit, fields);
}

function reply(change: VisitChange, isDecline: boolean): Visit {
  const { platform, user, visit, info } = change;
  const isStaff = visit.staffIds.includes(user.id);
  if (!isStaff && !isOnPatientSide(platform.world, visit, user)) {
    throw new VisitRefused('Only the people of a visit can confirm or decline it.');
  }
  const isOver = visit.staffStatus === StaffStatus.completed || isCanceled(visit);
  if (visit.state !== 'scheduled' || isOver) {
    throw new VisitRefused('This visit can no longer be confirmed or declined.');
  }
  const given = info[isStaff ? 'staffReasonForCancel' : 'patientReasonForCancel'];
  const reason = isDecline ? String(given ?? '').trim() : '';
  if (isDecline && !reason) throw new VisitRefused('A reason is needed to decline a visit.');
  const outcome = isDecline ? 'declined' : 'confirmed';
  return apply(
    change,
    isStaff
      ? { staffStatus: StaffStatus[outcome], staffReason: reason }
      : { patientStatus: PatientStatus[outcome], patientReason: reason },
  );
}

function update(change: VisitChange): Visit {
  const { platform, user, visit, info, occurrence } = change;
  if (!holds(user, Privileges.manageVisitSchedule) && !attends(visit, user)) {
    throw new VisitRefused('You may not change this visit.');
  }
  const fields = readVisitInfo(platform.world, info, visit);
  if (occurrence) fields.repeat = undefined;
  const { start, end } = { ...visit, ...occurrence, ...fields };
  if (end <= start) throw new VisitRefused('A visit must end after its start.');
  return apply(change, fields);
}

/** By the body's `action`. */
const actions = new Map<unknown, Action>([
  [undefined, update],
  [AppConstants.confirm, (change) => reply(change, false)],
  [AppConstants.decline, (change) => reply(change, true)],
]);

export function changeVisit(platform: Platform, user: Person, visit: Visit, info: VisitInfo) {
  const action = actions.get(info['action']);
  if (!action) throw new VisitRefused('This action is not known.');
  const changed = action({ platform, user, info, visit, occurrence: namedOccurrence(visit, info) });
  return { visitKey: changed.key, visitId: changed.id };
}
