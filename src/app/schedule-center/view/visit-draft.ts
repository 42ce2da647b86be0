import { AppConstants } from '../../core/constants/app-constants';
import { PatientStatus, StaffStatus } from '../../core/constants/visit-schedule-constants';
import { add, startOf } from '../../core/helpers/date-math';
import { formatWallTime } from '../../core/helpers/date-patterns';
import { patientStatusOf, staffStatusOf } from '../rules/visit-status';
import { nowIn, wallOf } from '../rules/visit-time';
import type { VisitRecord } from '../visit.records';
import { type ShownVisit, repeats } from './view-rules';

const { ymd, hhmm0 } = AppConstants.dateFormat;

/** What the assigned nurse can change from a link. */
export interface VisitDraft {
  eventVisitTitle: string;
  visitAddress: string;
  visitationDetails: string;
  additionalDetails: string;
  locationTimeZone: string;
  /** Wall times. */
  start: number;
  end: number;
  isRescheduled: boolean;
  staffStatus: number;
  patientStatus: number;
  /** The patient statuses that can be chosen. */
  patientOptions: readonly number[];
  staffReasonForCancel: string;
  patientReasonForCancel: string;
  /** YYYY-MM-DD and twice HH:mm, or empty. */
  actualStartDate: string;
  actualStartTime: string;
  actualEndTime: string;
}

export function draftOf({ record, start, end }: ShownVisit): VisitDraft {
  const part = (text: string, pattern: typeof ymd | typeof hhmm0) =>
    text ? formatWallTime(wallOf(text), pattern) : '';
  return {
    eventVisitTitle: record.eventVisitTitle ?? '',
    visitAddress: record.visitAddress ?? '',
    visitationDetails: record.visitationDetails ?? '',
    additionalDetails: record.additionalDetails ?? '',
    locationTimeZone: record.locationTimeZone ?? '',
    start,
    end,
    isRescheduled: false,
    staffStatus: staffStatusOf(record),
    patientStatus: patientStatusOf(record),
    patientOptions: Object.values(PatientStatus),
    staffReasonForCancel: record.staffReasonForCancel ?? '',
    patientReasonForCancel: record.patientReasonForCancel ?? '',
    actualStartDate: part(record.actualTimeIn, ymd),
    actualStartTime: part(record.actualStartTime, hhmm0),
    actualEndTime: part(record.actualEndTime, hhmm0),
  };
}

/** Midnight, where there was no time yet. */
const onDate = (wall: number, date: string) => wallOf(date) + (wall - startOf(wall, 'day') || 0);
const atTime = (wall: number, time: string) => wallOf(formatWallTime(wall, ymd), time);
const moved = (draft: VisitDraft, start: number, end: number) => ({
  ...draft,
  ...{ start, end, isRescheduled: true },
});

/** It keeps its length; one that ends too early gets an hour. */
function movedTo(draft: VisitDraft, start: number): VisitDraft {
  const length = draft.end - draft.start;
  return moved(draft, start, length > 0 ? start + length : add(start, 1, 'hours'));
}

export function setStartDate(draft: VisitDraft, date: string): VisitDraft {
  return movedTo(draft, onDate(draft.start, date));
}

export function setEndDate(draft: VisitDraft, date: string): VisitDraft {
  return moved(draft, draft.start, onDate(draft.end, date));
}

export function setStartTime(draft: VisitDraft, time: string): VisitDraft {
  return movedTo(draft, atTime(draft.start, time));
}

export function setEndTime(draft: VisitDraft, time: string): VisitDraft {
  return moved(draft, draft.start, atTime(draft.end, time));
}

export function staffStatusChange(
  draft: VisitDraft,
  staffStatus: number,
  record: VisitRecord,
): VisitDraft {
  const { notConfirmed, completed } = PatientStatus;
  const patientStatus = patientStatusOf(record);
  const consequences: Record<number, Partial<VisitDraft>> = {
    [StaffStatus.completed]: { patientOptions: [], patientStatus: completed, actualStartDate: '' },
    [StaffStatus.confirmed]: {
      patientOptions: Object.values(PatientStatus).filter(
        (option) => option !== completed || draft.patientOptions.includes(completed),
      ),
      patientStatus,
    },
    [StaffStatus.canceled]: { patientOptions: [notConfirmed], patientStatus },
    [StaffStatus.notConfirmed]: {
      patientOptions: [notConfirmed],
      ...(draft.staffStatus === StaffStatus.completed && {
        patientStatus,
        ...{ actualStartDate: '', actualStartTime: '', actualEndTime: '' },
      }),
    },
  };
  return {
    ...draft,
    staffStatus,
    ...consequences[staffStatus],
    ...(staffStatus !== StaffStatus.canceled && { staffReasonForCancel: '' }),
  };
}

/** The staff statuses that the select lists, and which of them are greyed out. */
export function staffOptions(draft: VisitDraft, record: VisitRecord) {
  const { unassigned, notConfirmed, confirmed, declined, completed } = StaffStatus;
  const stored = staffStatusOf(record);
  const listsUnassigned = stored === unassigned || stored === notConfirmed || stored === declined;
  const isAgreed = stored === confirmed && patientStatusOf(record) === PatientStatus.confirmed;
  const isTooEarly =
    (isAgreed || draft.isRescheduled) && !(draft.end < nowIn(draft.locationTimeZone));
  // The visits of a series are completed one by one, and a link names none of them.
  const isOffered = !isTooEarly && !repeats(record);
  return AppConstants.staffVisitStatus
    .filter(({ value }) => value !== unassigned || listsUnassigned)
    .map(({ value, text }) => ({
      value,
      text,
      disabled: value === unassigned || value === declined || (value === completed && !isOffered),
    }));
}

export function actualTimes({ actualStartDate, actualStartTime, actualEndTime }: VisitDraft) {
  const at = (time: string) => (actualStartDate && time ? wallOf(actualStartDate, time) : NaN);
  return { timeIn: at(actualStartTime), timeOut: at(actualEndTime) };
}

/** What keeps the draft from being saved, besides the rules of single fields in the form's schema. */
export function faultsOf(draft: VisitDraft) {
  const { timeIn, timeOut } = actualTimes(draft);
  const isCompleted = draft.staffStatus === StaffStatus.completed;
  return {
    end: !(draft.start < draft.end),
    actual: isCompleted && !(draft.start <= timeIn && timeIn < timeOut),
    staffReason: draft.staffStatus === StaffStatus.canceled && !draft.staffReasonForCancel.trim(),
    patientReason:
      draft.patientStatus === PatientStatus.canceled && !draft.patientReasonForCancel.trim(),
  };
}
