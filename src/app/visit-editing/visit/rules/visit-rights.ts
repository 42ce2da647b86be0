/*
 * Decides what the user may do with a visit, from permissions, from the time that has passed and
 * from the state of the stored record. `visitRights` comes first, and its result goes into both
 * `fieldLocks` and `offeredActions`. The locks add to it how far the visit or series is over, and
 * the actions add the record's status and its actual times. Nothing is kept between calls, so the
 * results must be worked out again when the time or the visit changes.
 */
import {
  type VisitPermissionContext,
  canEditAllFields,
  canEditOperationalFields,
  isCanceled,
  isCompleted,
  isDraft,
  isReviewCompleted,
  shouldShowModifyButton,
} from '../../../schedule-center';
import {
  hasBegun,
  hasEnded,
  isEditRecursiveRevised,
  isEditSeriesMode,
  isSeriesCompleted,
} from './series';
import type { VisitContext, VisitForm } from './visit-form';

export interface VisitRights {
  readonly shouldAllowVisitEditing: boolean;
  readonly canEditAllFields: boolean;
  /** The staff status, start and stop, actual times, mileage, drive time and completion. */
  readonly canEditOperationalFields: boolean;
  /** Somebody who schedules only for themselves. */
  readonly isAssignedToDisabledByPermission: boolean;
}

export function visitRights(
  context: VisitPermissionContext,
  mayEditCompleted: boolean,
): VisitRights {
  const { visitData, allowRole, createModifyOwn } = context;
  // Without `visitData` the visit is new, and there is no record whose state could forbid
  // anything.
  const mayEdit = visitData
    ? shouldShowModifyButton(context, mayEditCompleted)
    : allowRole || createModifyOwn;
  return {
    shouldAllowVisitEditing: mayEdit,
    canEditAllFields: mayEdit && canEditAllFields(context),
    canEditOperationalFields: mayEdit && canEditOperationalFields(context),
    isAssignedToDisabledByPermission: !allowRole && createModifyOwn,
  };
}

/** How far time has gone past what is being edited. */
export function pastOf(context: VisitContext) {
  const { stored, now } = context;
  const isSeries = isEditSeriesMode(stored);
  return {
    isVisitInPastEvent: !isSeries && isOver(context),
    isVisitInPastSeries: isSeries && isSeriesCompleted(stored, now),
    isVisitInProgressSeries: isEditRecursiveRevised(context),
  };
}

/**
 * Looks at the stored form, not the edited one, so typing an earlier date doesn't lock the fields.
 * A new visit is never over.
 */
function isOver({ stored, now }: VisitContext): boolean {
  return !!stored && hasEnded(stored.form, stored, now);
}

/** True is locked. `details` stands for every field that has no entry of its own. */
export function fieldLocks(rights: VisitRights, context: VisitContext) {
  const { isVisitInPastEvent, isVisitInPastSeries, isVisitInProgressSeries } = pastOf(context);
  const details = !rights.canEditAllFields;
  const isPast = isVisitInPastEvent || isVisitInPastSeries;
  // A single visit that is over keeps its times open, while its dates and zone are locked. A
  // running series is the other way round: dates and times are locked, zone and end date stay
  // open.
  return {
    details,
    operational: !rights.canEditOperationalFields,
    assignees: details || rights.isAssignedToDisabledByPermission,
    dates: details || isPast || isVisitInProgressSeries,
    times: details || isVisitInPastSeries || isVisitInProgressSeries,
    timeZone: details || isPast,
    seriesEndDate: details || isPast,
  };
}

/** Which buttons the page has. */
export function offeredActions(form: VisitForm, rights: VisitRights, context: VisitContext) {
  const { stored, now } = context;
  const record = stored?.record ?? {};
  const isUnsent = !stored || isDraft(record);
  const isOpenWork =
    !isUnsent &&
    rights.canEditOperationalFields &&
    !isEditSeriesMode(context.stored) &&
    !isCanceled(record) &&
    !isCompleted(record);
  const isStarted = !!stored?.form.actualTimeIn;
  // Start and stop go by the stored times, but completing goes by the time-out in the edited form.
  // With a stored time-in of 09:05 and no time-out, stop is offered, and complete joins it once a
  // time-out is entered.
  return {
    viewHistory: !!stored,
    start: isOpenWork && !isStarted,
    stop: isOpenWork && isStarted && !stored.form.actualTimeOut,
    reviewComplete: isCompleted(record) && !isReviewCompleted(record) && rights.canEditAllFields,
    delete: !!stored && (rights.canEditAllFields || isReviewCompleted(record)),
    send: isUnsent,
    // Nobody may be able to add the time out afterwards.
    complete: isOpenWork && (isStarted ? !!form.actualTimeOut : hasBegun(form, stored, now)),
    update: !isUnsent,
  };
}
