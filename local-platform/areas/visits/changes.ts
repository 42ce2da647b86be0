/*
 * Carries out the changes to a stored visit: edit, confirm, decline, delete, review, and the start
 * or stop of the work. `run` first finds the visit or the single occurrence that is meant, copies
 * its state, and hands it to one action. The action checks against copies and then mostly writes
 * through `apply`, which detaches an occurrence, splits off a series' past or changes the record
 * in place. Afterwards `run` notes the difference, carries a series' change to its detached
 * occurrences and announces it; a deletion does these steps itself.
 */
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import {
  PatientStatus,
  StaffStatus,
  VisitScheduleConstants,
} from '../../../src/app/core/constants/visit-schedule-constants';
import type { Platform } from '../../platform';
import { textOf } from '../../server/incoming';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';
import { renewedQuestions } from '../visit-editing/answers';
import { note, noteChange, shownWall } from '../visit-editing/history';
import { announceDeletion, announceVisit } from '../visit-editing/pushes';
import {
  changedFields,
  checkChange,
  checkPatient,
  checkVisit,
  isCompleted,
  requireAllFields,
  requireEditable,
} from '../visit-editing/refusals';
import { changeOccurrences, deleteOccurrences } from './detached';
import { dateOf, occurrenceAt, readWall, type Span } from './series';
import { readVisitInfo, type VisitInfo } from './visit-info';
import {
  VisitRefused,
  detach,
  isCanceled,
  isOnPatientSide,
  keepPast,
  refuse,
  type Visit,
} from './visits';

/** One PUT of a visit. */
export interface VisitChange {
  platform: Platform;
  user: Person;
  info: VisitInfo;
  /**
   * The stored record, not a copy. With an `occurrence` it is still the whole series.
   */
  visit: Visit;
  /** Set when only this occurrence of the series is meant. */
  occurrence?: Span;
}

/** Checks first and detaches last, so that a refusal leaves the series whole. */
type Action = (change: VisitChange) => Visit;

/** The visit that is meant: by a body with `editType` 1, one occurrence of the series. */
function named(
  world: World,
  visit: Visit,
  info: VisitInfo,
): Pick<VisitChange, 'visit' | 'occurrence'> {
  if (Number(info['editType']) !== AppConstants.editType.single) return { visit };
  // The previous start comes first, because `startAt` may already hold the new time, at which the
  // series has no occurrence.
  const start = readWall(info['previousStartAt'] || info['startAt']);
  const occurrence = occurrenceAt(visit, start);
  if (occurrence) return { visit, occurrence };
  // It may have a record of its own by now. If that has moved, the sender has not seen it, unless this
  // is a repeat: the answer to the change that moved it may have been lost on its way.
  const detached = world.visits.find(
    (one) =>
      one.detachedFrom?.id === visit.id &&
      !!start &&
      one.detachedFrom.date === dateOf(start) &&
      [start, readWall(info['startAt'])].includes(one.start),
  );
  if (!detached) throw new VisitRefused('The visit has no occurrence at this time.');
  // A detached record is a visit of its own, so it goes on without an `occurrence` and is changed
  // in place.
  return { visit: detached };
}

/** A series has no past that one could answer, cancel, move, hand over or treat in another way. */
const futureFields: (keyof Visit)[] = [
  ...(['staffStatus', 'staffReason', 'patientStatus', 'patientReason'] as const),
  ...(['start', 'end', 'timeZone', 'staffIds', 'patientId'] as const),
  ...(['typeId', 'address', 'locationId', 'chairId', 'therapyTypeId', 'therapyId'] as const),
];

function apply(change: VisitChange, fields: Partial<Visit>): Visit {
  const { platform, visit, occurrence } = change;
  if (occurrence) return Object.assign(detach(platform.world, visit, occurrence), fields);
  const before = meant(change);
  // Compares values rather than the fields that were sent: a form that sends the old start along
  // with a new title doesn't split the series.
  const isOfFuture = changedFields(before, { ...before, ...fields }).some((field) =>
    futureFields.includes(field),
  );
  // Has to run before the assignment, while the series still holds the old values that its past is
  // to keep.
  if (visit.repeat && isOfFuture) keepPast(platform.world, visit);
  return Object.assign(visit, fields);
}

function reply(change: VisitChange, isDecline: boolean): Visit {
  const { platform, user, visit, info } = change;
  // Someone who is both staff and on the patient's side answers as staff.
  const isStaff = visit.staffIds.includes(user.id);
  if (!isStaff && !isOnPatientSide(platform.world, visit, user)) {
    throw new VisitRefused('Only the people of a visit can confirm or decline it.');
  }
  const isOver = visit.staffStatus === StaffStatus.completed || isCanceled(visit);
  if (visit.state !== 'scheduled' || isOver) {
    throw new VisitRefused('This visit can no longer be confirmed or declined.');
  }
  const given = info[isStaff ? 'staffReasonForCancel' : 'patientReasonForCancel'];
  // Confirming stores an empty reason and so clears the one of an earlier decline.
  const reason = isDecline ? textOf(given) : '';
  if (isDecline && !reason) throw new VisitRefused('A reason is needed to decline a visit.');
  const outcome = isDecline ? 'declined' : 'confirmed';
  return apply(
    change,
    isStaff
      ? { staffStatus: StaffStatus[outcome], staffReason: reason }
      : { patientStatus: PatientStatus[outcome], patientReason: reason },
  );
}

/** The visit, or its one occurrence as it would be detached. */
function meant({ visit, occurrence }: VisitChange): Visit {
  // Always a new object, so later assignments to the visit don't reach it. The copy is shallow,
  // though: lists such as `exceptions` are shared with the stored visit.
  return occurrence ? { ...visit, ...occurrence, repeat: undefined } : { ...visit };
}

function update(change: VisitChange): Visit {
  const { platform, user, visit, info, occurrence } = change;
  const fields = readVisitInfo(platform.world, info, visit);
  // A rule sent in the body belongs to the series; kept here, it would turn the detached
  // occurrence into a series too.
  if (occurrence) fields.repeat = undefined;
  const before = meant(change);
  // Judges a merged copy, so a refusal leaves the stored visit as it was.
  checkChange(user, before, { ...before, ...fields });
  // Only a new patient is checked. An assignee can thus save a visit whose unchanged patient comes
  // along in the body.
  if (fields.patientId && fields.patientId !== visit.patientId) {
    checkPatient(platform.world, user, fields.patientId);
  }
  // The renewed statuses come last, so they win over those in the fields.
  return apply(change, {
    ...fields,
    ...renewedQuestions(before, { ...before, ...fields }, user),
  });
}

function review(change: VisitChange): Visit {
  requireAllFields(change.user, change.visit);
  if (!isCompleted(change.visit)) refuse('Only a completed visit can be reviewed.');
  return apply(change, { state: 'reviewed' });
}

function remove(change: VisitChange): Visit {
  const { platform, user, visit, occurrence } = change;
  const { world } = platform;
  // Both checks count: the first asks for full rights and an unreviewed visit, the second for the
  // extra privilege where the visit is completed.
  requireAllFields(user, visit);
  requireEditable(user, visit);
  if (occurrence && visit.repeat) {
    // One occurrence is deleted by excluding its date, and the series itself stays in the world.
    visit.exceptions.push(dateOf(occurrence.start));
    note(world, visit, user, `deleted the visit of ${shownWall(occurrence.start)}`);
  } else {
    // Puts a new list in place, so a reference to `world.visits` taken earlier still shows the
    // deleted visit.
    world.visits = world.visits.filter((one) => one !== visit);
    deleteOccurrences(platform, visit, user);
  }
  announceDeletion(platform, user, meant(change));
  return visit;
}

function startOrStop(change: VisitChange): Visit {
  const { user, info } = change;
  const before = meant(change);
  requireEditable(user, before);
  if (before.state === 'draft' || isCanceled(before)) refuse('This visit is not scheduled.');
  // An occurrence has lost its rule in `meant`, so only a request for the series as a whole ends
  // here.
  if (before.repeat) refuse('The visits of a series are started one by one.');
  // If both times are sent, the time in counts and the time out is ignored.
  const end = info['actualTimeIn'] ? 'In' : 'Out';
  // A repeat, after an answer that was lost on its way: the first time stays.
  if (before[`time${end}`]) return change.visit;
  const stamp = {
    at: readWall(info[`actualTime${end}`]) ?? refuse('The time is not valid.'),
    latLong: String(info[`time${end}LatLong`] ?? ''),
    address: String(info[`time${end}Address`] ?? ''),
  };
  const fields = { [`time${end}`]: stamp };
  // Catches a time out that isn't later than the time in, before anything is stored.
  checkVisit({ ...before, ...fields }, before);
  return apply(change, fields);
}

/** By the body's `action`. */
const actions = new Map<unknown, Action>([
  [undefined, update],
  [AppConstants.confirm, (change) => reply(change, false)],
  [AppConstants.decline, (change) => reply(change, true)],
  [AppConstants.delete, remove],
  [VisitScheduleConstants.complete, review],
]);

function run(action: Action, request: Omit<VisitChange, 'occurrence'>) {
  const { platform, user, visit, info } = request;
  const change = { ...request, ...named(platform.world, visit, info) };
  // Must be copied before the action runs, because `apply` changes the record in place and no
  // difference would be left to note.
  const before = meant(change);
  const changed = action(change);
  if (action !== remove) {
    noteChange(platform.world, user, before, changed);
    // Only for a change to the series; for a single occurrence `before` has no rule.
    if (before.repeat) changeOccurrences(platform, before, changed, user);
    announceVisit(platform, user, changed, before);
  }
  // After a change to one occurrence this is the key of its own record, not of the series that was
  // asked for.
  return { visitKey: changed.key, visitId: changed.id };
}

export function changeVisit(platform: Platform, user: Person, visit: Visit, info: VisitInfo) {
  const action = actions.get(info['action']) ?? refuse('This action is not known.');
  return run(action, { platform, user, visit, info });
}

/**
 * Has its own way in, so an `action` in the body plays no part.
 */
export function startOrStopVisit(platform: Platform, user: Person, visit: Visit, info: VisitInfo) {
  return run(startOrStop, { platform, user, visit, info });
}
