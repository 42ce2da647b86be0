/*
 * Writes a stored visit as the flat record that the app reads, nearly all of it as text.
 * `visitRecord` gathers the people through the row builders of the user list, splits wall times
 * into date and time, and fills what is missing with an empty text or a zero. The result depends
 * on who asks, in the patient's name and in the caregiver shown. Clients send changes back under
 * partly different names, which `readVisitInfo` takes in.
 */
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import {
  VisitScheduleConstants,
  statusWords,
} from '../../../src/app/core/constants/visit-schedule-constants';
import type { VisitRecord } from '../../../src/app/schedule-center/visit.records';
import { nameFor } from '../../world/names';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';
import { byId, visitTypes } from './catalogue';
import { attachmentsOf } from './files';
import { dateOf, minutesOf, timeOf, type Wall } from './series';
import { clinicianRow, patientRow } from './user-list';
import { isOnPatientSide, type Visit } from './visits';

/**
 * Looked up by the visit's state, so a new state needs its entry here.
 */
const stateIds = {
  scheduled: VisitScheduleConstants.isSchedule,
  draft: VisitScheduleConstants.isDraft,
  reviewed: VisitScheduleConstants.reviewCompleted,
};

/**
 * `readVisitInfo` takes "1" for true and "0" for false, so a flag survives the way to the client
 * and back.
 */
const flag = (isOn: boolean) => (isOn ? '1' : '0');

/** The server writes a "Z" behind wall times too. */
export function wireTime(wall: Wall | undefined): string {
  // "2099-01-15T09:02" becomes "2099-01-15T09:02:00Z". `readWall` cuts that off after the minutes
  // again, so the time comes back unchanged and must not be converted by zone. No time gives an
  // empty text.
  return wall ? `${wall}:00Z` : '';
}

export function visitRecord(world: World, visit: Visit, user: Person): VisitRecord {
  const { repeat, timeIn, timeOut } = visit;
  const patient = world.person(visit.patientId);
  // Serves two fields: `assignedToUserId` holds these rows as one JSON text, which `assignees` can
  // read when a client returns it, and `assignedUserName` joins their names. Both follow the order
  // of `staffIds`.
  const staff = visit.staffIds.map((id) => clinicianRow(world, world.person(id)));
  // The record has room for one caregiver: the one who asks must find themselves there.
  const isCaregiver = user !== patient && isOnPatientSide(world, visit, user);
  // `startAt` and `endAt` are those of the first occurrence, while `eventEndAt` is the last day of
  // the series. For Wednesdays from 01-07 to 02-18, `endAt` is 01-07 and `eventEndAt` is 02-18;
  // for a single visit the two agree and `untilDate` is empty. A missing therapy is written as
  // "0", a missing site, place or chair as an empty text. The duration is in minutes, so 09:00 to
  // 10:00 gives "60".
  return {
    id: String(visit.id),
    visitKey: visit.key,
    siteId: String(visit.siteId ?? ''),
    visitStatusId: stateIds[visit.state],
    patientId: String(patient.id),
    patientName: nameFor(world, patient, user),
    patientArray: [patientRow(world, patient, isCaregiver ? user : undefined)],
    phoneNumber: visit.phoneNumber,
    countryCode: visit.countryCode,
    countryIsoCode: visit.countryIsoCode,
    visitAddress: visit.address,
    eventVisitTitle: visit.title,
    visitationDetails: visit.details,
    additionalDetails: visit.additionalDetails,
    visitType: visit.typeId,
    visitTypeName: byId(visitTypes, visit.typeId)?.name ?? '',
    visitTypeLocation: String(visit.locationId ?? ''),
    visitChair: String(visit.chairId ?? ''),
    therapyType: String(visit.therapyTypeId ?? 0),
    dosageAppointment: String(visit.therapyId ?? 0),
    locationTimeZone: visit.timeZone,
    startAt: dateOf(visit.start),
    startTime: timeOf(visit.start),
    endAt: dateOf(visit.end),
    endTime: timeOf(visit.end),
    eventStartAt: dateOf(visit.start),
    eventEndAt: repeat?.until ?? dateOf(visit.end),
    untilDate: repeat?.until ?? '',
    repeatType: repeat?.type ?? AppConstants.none,
    repeatInterval: repeat?.interval ?? 0,
    repeatDays: repeat?.days?.join(',') ?? '',
    repeatMonthType: repeat?.monthType ?? '',
    staffId: visit.staffIds.join(','),
    assignedToUserId: JSON.stringify(staff),
    assignedUserName: staff.map(({ displayname }) => displayname).join(', '),
    isBillable: flag(visit.isBillable),
    subContractedStatus: flag(visit.isSubcontracted),
    organizationName: visit.organization,
    staffVisitStatusId: String(visit.staffStatus),
    patientVisitStatusId: String(visit.patientStatus),
    staffVisitStatus: statusWords.staff[visit.staffStatus],
    patientVisitStatus: statusWords.patient[visit.patientStatus],
    staffReasonForCancel: visit.staffReason,
    patientReasonForCancel: visit.patientReason,
    requestPatientConfirmation: flag(visit.asksPatientToConfirm),
    sendPatientNotification: flag(visit.notifiesPatient),
    setPatientReminder: flag(visit.remindsPatient),
    confirmationBeforeStaffConfirm: flag(visit.patientConfirmsFirst),
    actualTimeIn: wireTime(timeIn?.at),
    actualStartTime: wireTime(timeIn?.at),
    actualEndTime: wireTime(timeOut?.at),
    timeInLatLong: timeIn?.latLong ?? '',
    timeOutLatLong: timeOut?.latLong ?? '',
    timeInAddress: timeIn?.address ?? '',
    timeOutAddress: timeOut?.address ?? '',
    totalMileage: visit.mileage,
    totalDriveTime: visit.driveTime,
    duration: String(minutesOf(visit)),
    attachment: attachmentsOf(world, visit),
  };
}
