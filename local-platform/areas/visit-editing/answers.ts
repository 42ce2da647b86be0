import {
  PatientStatus,
  StaffStatus,
} from '../../../src/app/core/constants/visit-schedule-constants';
import { visitClock } from '../../world/clock';
import type { Person } from '../../world/people';
import { instantOf } from '../visits/series';
import type { Visit } from '../visits/visits';

const staffAnswers: number[] = [StaffStatus.confirmed, StaffStatus.declined];
const patientAnswers: number[] = [PatientStatus.confirmed, PatientStatus.declined];

function isAtSameTime(one: Visit, other: Visit): boolean {
  const instants = ({ start, end, timeZone }: Visit) =>
    [start, end].map((wall) => instantOf(wall, timeZone)).join();
  return instants(one) === instants(other);
}

export function hasBegun({ start, timeZone, timeIn }: Visit): boolean {
  return !!timeIn || instantOf(start, timeZone) <= visitClock();
}

/**
 * An answer holds for the time that was asked about, and for those who gave it. These fields of
 * `after` ask again; a status that changed along with the time is the scheduler's word, and stays.
 */
export function renewedQuestions(before: Visit, after: Visit, user: Person): Partial<Visit> {
  if (!after.repeat && hasBegun(after)) return {};
  const hasMoved = !isAtSameTime(before, after);
  const asksStaff = after.staffIds.some(
    (id) => id !== user.id && (hasMoved || !before.staffIds.includes(id)),
  );
  const asksPatient = hasMoved || before.patientId !== after.patientId;
  const { staffStatus, patientStatus } = after;
  const isOldStaffAnswer = staffStatus === before.staffStatus && staffAnswers.includes(staffStatus);
  const isOldPatientAnswer =
    patientStatus === before.patientStatus && patientAnswers.includes(patientStatus);
  const askStaff = { staffStatus: StaffStatus.notConfirmed, staffReason: '' };
  const askPatient = { patientStatus: PatientStatus.notConfirmed, patientReason: '' };
  return {
    ...(asksStaff && isOldStaffAnswer && askStaff),
    ...(asksPatient && isOldPatientAnswer && askPatient),
  };
}
