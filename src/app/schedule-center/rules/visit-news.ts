/*
 * Compares two states of one visit and words what has changed in its staff, its answers and its
 * overall status. Each possible message is a row of a table with its condition, key and
 * parameters; the rows that hold are translated in table order.
 */
import { PatientStatus, StaffStatus } from '../../core/constants/visit-schedule-constants';
import { haveSameMembers, splitList } from '../../core/helpers/lists';
import type { TextParams } from '../../core/ui/text-service';
import type { VisitRecord } from '../visit.records';
import { isDraft, isReviewCompleted, patientStatusOf, staffStatusOf } from './visit-status';

export type Translate = (key: string, params?: TextParams) => string;

/** What others have done to a visit as a whole since it was loaded: whoever saves it reads that first. */
export function visitNews(before: VisitRecord, now: VisitRecord, translate: Translate): string[] {
  // Only a change into a state counts. A visit that was declined before and still is gives no
  // news, nor does one that leaves a state.
  const becomes = (is: (visit: VisitRecord) => boolean) => is(now) && !is(before);
  const hasStaff = (status: number) => becomes((visit) => staffStatusOf(visit) === status);
  const hasPatient = (status: number) => becomes((visit) => patientStatusOf(visit) === status);
  const names = splitList(now.assignedUserName);
  // Undefined when nobody is named, which decides between "given to" and "lost its staff" below.
  const [name] = names;
  // Judged by ids, whereas the message shows names, so a mere renaming is no reassignment.
  const isReassigned = !haveSameMembers(splitList(before.staffId), splitList(now.staffId));
  const isDeclined = hasStaff(StaffStatus.declined);
  const isCanceled = hasStaff(StaffStatus.canceled);
  const forPatient = { name: now.patientName };
  const isDeclinedByPatient = hasPatient(PatientStatus.declined);
  const isCanceledByPatient = hasPatient(PatientStatus.canceled);
  const { staffReasonForCancel, patientReasonForCancel } = now;
  // The order is what the user reads: a reason follows the decline or cancellation that it
  // explains, and is left out when blank. Several rows may hold at once, as when a visit is
  // reassigned and declined.
  const news: [boolean, string, TextParams?][] = [
    [isReassigned && !!name, 'MESSAGES.VISIT_WAS_GIVEN_TO', { name: names.join(', ') }],
    [isReassigned && !name, 'MESSAGES.VISIT_LOST_ITS_STAFF'],
    // All who are assigned share one answer, and the record doesn't tell whose it is.
    [isDeclined && names.length === 1, 'MESSAGES.VISIT_WAS_DECLINED_BY', { name }],
    [isDeclined && names.length !== 1, 'MESSAGES.VISIT_WAS_DECLINED'],
    [isCanceled, 'MESSAGES.VISIT_WAS_CANCELED'],
    [
      (isDeclined || isCanceled) && !!staffReasonForCancel,
      'MESSAGES.VISIT_REASON',
      { reason: staffReasonForCancel },
    ],
    [isDeclinedByPatient, 'MESSAGES.VISIT_WAS_DECLINED_FOR', forPatient],
    [isCanceledByPatient, 'MESSAGES.VISIT_WAS_CANCELED_FOR', forPatient],
    [
      (isDeclinedByPatient || isCanceledByPatient) && !!patientReasonForCancel,
      'MESSAGES.VISIT_REASON',
      { reason: patientReasonForCancel },
    ],
    [hasStaff(StaffStatus.completed), 'MESSAGES.VISIT_WAS_COMPLETED'],
    [becomes(isReviewCompleted), 'MESSAGES.VISIT_WAS_REVIEWED'],
    [becomes(isDraft), 'MESSAGES.VISIT_BECAME_DRAFT'],
  ];
  // An empty list vanishes in `flatMap`, so rows that don't hold leave no gap.
  return news.flatMap(([isNews, text, params]) => (isNews ? translate(text, params) : []));
}
