/*
 * Decides what state a visit is in, whether it comes with status ids or just with words. Staff and
 * patient status go through one shared lookup that turns either form into a number, and completion
 * is judged on those numbers for both sides together. Cancellation, finished review and draft look
 * at the raw fields instead.
 */
import { VisitScheduleStatus } from '../../core/constants/enumerations';
import {
  PatientStatus,
  StaffStatus,
  VisitScheduleConstants,
  statusWords,
} from '../../core/constants/visit-schedule-constants';
import { isPresent } from '../../core/helpers/blank';
import type { Id } from '../../core/helpers/ids';

/** A record carries ids and words, a calendar entry only the words. */
export interface VisitStatuses {
  staffVisitStatusId?: Id | null;
  patientVisitStatusId?: Id | null;
  staffVisitStatus?: string;
  patientVisitStatus?: string;
  visitStatusId?: Id;
  visitStatus?: string;
}

/**
 * A present id wins and the word is then not looked at. Without one, the word's place in the table
 * is the status, so the order of `statusWords` matters: the third word gives 2, and a missing or
 * unknown one gives -1.
 */
function entryOf(id: Id | null | undefined, word: string | undefined, words: readonly string[]) {
  return isPresent(id) ? Number(id) : words.indexOf(word ?? '');
}

/** One of `StaffStatus`, or -1. */
export function staffStatusOf(visit: VisitStatuses): number {
  return entryOf(visit.staffVisitStatusId, visit.staffVisitStatus, statusWords.staff);
}

/** One of `PatientStatus`, or -1. */
export function patientStatusOf(visit: VisitStatuses): number {
  return entryOf(visit.patientVisitStatusId, visit.patientVisitStatus, statusWords.patient);
}

export function isCompleted(visit: VisitStatuses): boolean {
  return (
    staffStatusOf(visit) === StaffStatus.completed &&
    patientStatusOf(visit) === PatientStatus.completed
  );
}

/**
 * One canceled side is enough, and a word counts even where ids are present too.
 */
export function isCanceled(visit: VisitStatuses): boolean {
  // The server's id for "canceled" is the same on both sides, unlike the places in our tables.
  const ids = [visit.staffVisitStatusId, visit.patientVisitStatusId].map(Number);
  const words = [visit.staffVisitStatus, visit.patientVisitStatus];
  return (
    ids.includes(StaffStatus.canceled) || words.includes(statusWords.staff[StaffStatus.canceled])
  );
}

/**
 * The id goes through `String`, so 7 and "7" compare alike.
 */
export function isReviewCompleted({ visitStatusId, visitStatus }: VisitStatuses): boolean {
  return (
    String(visitStatusId) === VisitScheduleConstants.reviewCompleted ||
    visitStatus === VisitScheduleStatus.REVIEW_COMPLETED
  );
}

export function isDraft({ visitStatusId }: VisitStatuses): boolean {
  return String(visitStatusId) === VisitScheduleConstants.isDraft;
}
