import { isBlank } from '../../core/helpers/blank';
import type { Id } from '../../core/helpers/ids';
import type { VisitStaff } from '../visit.records';
import { VisitStatuses, isCanceled, isCompleted, isReviewCompleted } from './visit-status';

export interface VisitPermissionContext {
  /** May schedule and edit any visit. */
  allowRole: boolean;
  /** May create and modify own visits. */
  createModifyOwn: boolean;
  /** The record on the edit page. */
  visitData?: VisitStatuses & { visitChair?: Id | null };
  /** The calendar entry in the details popover. */
  visitDetails?: VisitStatuses & { visitStaffData?: readonly VisitStaff[]; chairName?: string };
  staffIds?: readonly string[];
  currentUserId?: Id;
}

type Context = VisitPermissionContext;

function isUserAssignedToVisit({ currentUserId, staffIds, visitDetails }: Context): boolean {
  if (isBlank(currentUserId)) return false;
  if (staffIds?.length) return staffIds.includes(String(currentUserId));
  return !!visitDetails?.visitStaffData?.some(
    ({ userId }) => Number(userId) === Number(currentUserId),
  );
}

function isResourceAssignedToVisit({ visitData, visitDetails }: Context): boolean {
  return String(visitData?.visitChair || visitDetails?.chairName || '').trim() !== '';
}

function hasStaffAssignedToVisit({ staffIds, visitDetails }: Context): boolean {
  return !!staffIds?.length || !!visitDetails?.visitStaffData?.length;
}

function isVisitCanceled({ visitData, visitDetails }: Context): boolean {
  return isCanceled(visitData ?? visitDetails ?? {});
}

/** A chair without staff is looked after by whoever is there. */
function checkOperationalPermission(context: Context): boolean {
  if (isVisitCanceled(context)) return false;
  return (
    isUserAssignedToVisit(context) ||
    (!hasStaffAssignedToVisit(context) && isResourceAssignedToVisit(context))
  );
}

export function canEditAllFields(context: Context): boolean {
  return context.allowRole || (context.createModifyOwn && isUserAssignedToVisit(context));
}

/** Start and stop, actual times, mileage, drive time and completion. */
export function canEditOperationalFields(context: Context): boolean {
  return canEditAllFields(context) || checkOperationalPermission(context);
}

function hasAnyAccessToVisit(context: Context): boolean {
  return isUserAssignedToVisit(context) || isResourceAssignedToVisit(context) || context.allowRole;
}

/** Whether the user may open an existing visit for editing at all. */
export function shouldShowModifyButton(context: Context, mayEditCompleted: boolean): boolean {
  const visit = context.visitData ?? context.visitDetails ?? {};
  if (isReviewCompleted(visit)) return false;
  if (isCompleted(visit)) return mayEditCompleted && canEditAllFields(context);
  if (isVisitCanceled(context)) return canEditAllFields(context);
  return hasAnyAccessToVisit(context) && canEditOperationalFields(context);
}
