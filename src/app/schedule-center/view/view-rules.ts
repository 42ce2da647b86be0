import { AppConstants } from '../../core/constants/app-constants';
import { PatientStatus, StaffStatus } from '../../core/constants/visit-schedule-constants';
import { splitList } from '../../core/helpers/lists';
import type { UserData } from '../../core/state/user-data';
import { isCanceled, isDraft, patientStatusOf, staffStatusOf } from '../rules/visit-status';
import { wallOf } from '../rules/visit-time';
import type { VisitRecord, VisitViewState } from '../visit.records';

/** A record, and the wall times of the one occurrence of it that the page shows. */
export interface ShownVisit {
  record: VisitRecord;
  start: number;
  end: number;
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

/** A series' record holds its first occurrence, so the calendar tells which one was tapped. */
export function shownVisit(record: VisitRecord, opening?: Partial<VisitViewState>): ShownVisit {
  return repeats(record) && opening?.startDate && opening.endDate
    ? { record, start: wallOf(opening.startDate), end: wallOf(opening.endDate) }
    : { record, ...firstOccurrence(record) };
}

const closingStaff: number[] = [StaffStatus.declined, StaffStatus.completed, StaffStatus.canceled];
const closingPatient: number[] = [PatientStatus.declined, PatientStatus.canceled];

/** What the user is to the visit, and what the page therefore offers. */
export function viewAccess(
  record: VisitRecord,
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
