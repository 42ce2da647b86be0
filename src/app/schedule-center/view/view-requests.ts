/*
 * Builds the bodies of two requests: the answer that confirms or declines a visit, and the update
 * from an edited draft. Both turn wall times into the server's format with `wireTime`, and both
 * depend on the edit type: a single occurrence is identified by the times it was shown with,
 * whereas a series is sent without them. Nothing is sent from here.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { StaffStatus } from '../../core/constants/visit-schedule-constants';
import { formatWallTime } from '../../core/helpers/date-patterns';
import { wallOf, wireTime } from '../rules/visit-time';
import { ShownVisit, firstOccurrence, repeats } from './view-rules';
import { VisitDraft, actualTimes } from './visit-draft';

const { single } = AppConstants.editType;

export interface Reply {
  action: typeof AppConstants.confirm | typeof AppConstants.decline;
  staffUser: boolean;
  /** Of a decline. */
  reason?: string;
}

/**
 * The times are there for a single occurrence only, and at most one of the two reasons is set.
 */
export interface VisitConfirmationRequest {
  action: Reply['action'];
  editType: number;
  startAt?: string;
  endAt?: string;
  staffReasonForCancel?: string;
  patientReasonForCancel?: string;
}

export function confirmationRequest(
  visit: ShownVisit,
  { action, staffUser, reason }: Reply,
  editType: number,
): VisitConfirmationRequest {
  // Spreading `false` adds nothing, so a key whose condition fails is absent rather than
  // undefined. The reason is filed under the side that declines, and one given with a confirmation
  // is dropped.
  return {
    action,
    editType,
    ...(editType === single && { startAt: wireTime(visit.start), endAt: wireTime(visit.end) }),
    ...(action === AppConstants.decline && {
      [staffUser ? 'staffReasonForCancel' : 'patientReasonForCancel']: reason,
    }),
  };
}

/** @public */
export type VisitViewUpdateRequest = ReturnType<typeof updateRequest>;

/**
 * What the user can edit comes from the draft, the rest is passed on from the stored record. For a
 * series the draft's times are shifted back to the first occurrence: if that was on 5 March at
 * 14:00, the shown one is on 19 March at 14:00 and the draft says 15:00, the shift is minus 14
 * days and `startAt` becomes 5 March, 15:00.
 */
export function updateRequest(visit: ShownVisit, draft: VisitDraft, editType: number) {
  const { record } = visit;
  const { timeIn, timeOut } = actualTimes(draft);
  // Actual times count only for a completed visit. With another staff status, or when a time is
  // NaN, an empty string is sent, even if the draft still holds a time.
  const actual = (wall: number) =>
    draft.staffStatus === StaffStatus.completed && !Number.isNaN(wall) ? wireTime(wall) : '';
  // A series is saved by its first occurrence; with the shown one's dates it would lose its past.
  // A visit that had no date has none to be moved from.
  const shift = editType === single ? 0 : firstOccurrence(record).start - visit.start || 0;
  // The series ends on its last day at the clock time of the draft's end: an until date of
  // 2024-06-30 and an end at 15:30 give "2024-06-30T15:30Z". The shift moves dates and isn't
  // needed here.
  const endTime = formatWallTime(draft.end, AppConstants.dateFormat.hhmm0);
  // The previous times come from the visit as shown, not from the draft, which may already hold
  // the new ones.
  return {
    actualTimeIn: actual(timeIn),
    actualTimeOut: actual(timeOut),
    additionalDetails: draft.additionalDetails,
    assignedTo: [record.assignedToUserId],
    countryCode: record.countryCode,
    countryIsoCode: record.countryIsoCode,
    duration: record.duration,
    editType,
    endAt: wireTime(draft.end + shift),
    isBillable: record.isBillable,
    isSubcontracted: record.subContractedStatus,
    locationTimezone: draft.locationTimeZone,
    organization: record.organizationName,
    patientConfirmation: String(draft.patientStatus),
    patientId: record.patientId,
    phoneNumber: record.phoneNumber,
    repeatDays: record.repeatDays || '',
    repeatInterval: record.repeatInterval || '',
    repeatMonthType: record.repeatMonthType || '',
    repeatType: record.repeatType,
    siteId: record.siteId,
    staffConfirmation: String(draft.staffStatus),
    startAt: wireTime(draft.start + shift),
    until: repeats(record) && record.untilDate ? wireTime(wallOf(record.untilDate, endTime)) : '',
    visitAddress: draft.visitAddress,
    visitStatus: record.visitStatusId,
    visitTitle: draft.eventVisitTitle,
    visitType: record.visitType,
    visitTypeLocation: record.visitTypeLocation,
    visitChair: record.visitChair,
    visitationDetails: draft.visitationDetails,
    staffReasonForCancel: draft.staffReasonForCancel,
    patientReasonForCancel: draft.patientReasonForCancel,
    ...(editType === single && {
      previousEndAt: wireTime(visit.end),
      previousStartAt: wireTime(visit.start),
    }),
  };
}
