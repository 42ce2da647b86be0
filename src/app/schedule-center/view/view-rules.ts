import { AppConstants } from '../../core/constants/app-constants';
import { PatientStatus, StaffStatus } from '../../core/constants/visit-schedule-constants';
import { formatWallTime } from '../../core/helpers/date-patterns';
import { splitList } from '../../core/helpers/lists';
import type { UserData } from '../../core/state/user-data';
import { datesOf, readRepeatRule } from '../rules/repeat-rule';
import { isCanceled, isDraft, patientStatusOf, staffStatusOf } from '../rules/visit-status';
import { nowIn, wallOf } from '../rules/visit-time';
import type { VisitRecord, VisitViewState } from '../visit.records';

/** A record, and the wall times of the one occurrence of it that the page shows. */
export interface ShownVisit {
  record: VisitRecord;
  start: number;
  end: number;
  /** Of a series that was opened without a day: the starts of its visits to come. */
  days?: readonly number[];
}

export function repeats({ repeatType }: VisitRecord): boolean {
  return !!repeatType && repeatType !== AppConstants.none;
}

export function firstOccurrence(record: VisitRecord): Omit<ShownVisit, 'record'> {
  return {
    start: wallOf(record.startAt, record.startTime),
    end: wallOf(record.endAt, record.endTime),
  };
}

function datesOfSeries(record: VisitRecord): string[] {
  const { repeatType, repeatInterval, repeatDays, repeatMonthType } = record;
  const first = formatWallTime(wallOf(record.startAt), AppConstants.dateFormat.ymd);
  const rule = readRepeatRule(repeatType, repeatInterval, repeatDays, repeatMonthType, first);
  return datesOf(
    rule,
    first,
    formatWallTime(wallOf(record.untilDate), AppConstants.dateFormat.ymd),
  );
}

/** The starts of a series' visits that aren't over, by its rule. */
export function daysToCome(record: VisitRecord, now = nowIn(record.locationTimeZone)): number[] {
  const { start, end } = firstOccurrence(record);
  return datesOfSeries(record)
    .map((date) => wallOf(date, record.startTime))
    .filter((day) => day + end - start > now);
}

/**
 * A series' record holds its first occurrence, so the calendar tells which one was tapped. A link and a
 * notification name none, and so mean the next one.
 * @param days the series' visits to come, if no day was tapped
 */
export function shownVisit(
  record: VisitRecord,
  opening?: Partial<VisitViewState>,
  days: readonly number[] = [],
): ShownVisit {
  const first = { record, ...firstOccurrence(record) };
  if (!repeats(record)) return first;
  if (opening?.startDate && opening.endDate) {
    return { record, start: wallOf(opening.startDate), end: wallOf(opening.endDate) };
  }
  const [start = first.start] = days;
  return { record, start, end: start + first.end - first.start, days };
}

const closingStaff: number[] = [StaffStatus.declined, StaffStatus.completed, StaffStatus.canceled];
const closingPatient: number[] = [PatientStatus.declined, PatientStatus.canceled];

/** What the user is to the visit, and what the page therefore offers. */
export function viewAccess(
  { record, days }: Pick<ShownVisit, 'record' | 'days'>,
  user: Pick<UserData, 'userId' | 'group'> | undefined,
  isVirtual: boolean,
) {
  const isUser = (id: unknown) => !!user && String(id) === String(user.userId);
  const [staff, patient] = [staffStatusOf(record), patientStatusOf(record)];
  const loggedStaff = splitList(record.staffId).some(isUser);
  const isOnPatientSide =
    isUser(record.patientId) || isUser(record.patientArray?.[0]?.caregiver_userid);
  const awaitsPatient =
    Number(record.requestPatientConfirmation) === 1 && patient === PatientStatus.notConfirmed;
  const showConfirmButton =
    !isDraft(record) &&
    // What is over needs no answer.
    days?.length !== 0 &&
    // The patient's answer stays open when the staff cancels.
    !isCanceled(record) &&
    ((loggedStaff && staff === StaffStatus.notConfirmed) || (isOnPatientSide && awaitsPatient));
  const visitCompleted = closingStaff.includes(staff) || closingPatient.includes(patient);
  return {
    staffUser: Number(user?.group) !== AppConstants.patientGroupId,
    loggedStaff,
    showConfirmButton,
    isDisabledField: showConfirmButton || !loggedStaff || visitCompleted || !isVirtual,
  };
}
