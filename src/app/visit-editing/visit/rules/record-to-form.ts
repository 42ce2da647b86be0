/*
 * Builds the visit form from a stored record, the occurrence opened in the calendar and the edit
 * type. The schedule is settled first, because its start date and time seed newVisitForm; the
 * other stored values are then laid over that new form. Missing text becomes an empty string, and
 * missing choices become null or an empty id. Dates pass through wall-clock helpers, so a visit's
 * hours are carried as written instead of being moved to the device's zone.
 */
import { environment } from '../../../../environments/environment';
import { AppConstants } from '../../../core/constants/app-constants';
import { isTrueValue } from '../../../core/helpers/blank';
import { isConfigTrue } from '../../../core/helpers/config-flag';
import type { Id } from '../../../core/helpers/ids';
import { parseJsonDeep } from '../../../core/helpers/json';
import { splitList } from '../../../core/helpers/lists';
import {
  type VisitAssignee,
  type VisitRecord,
  assignedToUsers,
  patientNameDisplay,
  readRepeatRule,
  wallOf,
} from '../../../schedule-center';
import { type Moment, daysBetween, momentOf, spanBetween, spanOn } from '../../timing/span';
import {
  type Assignee,
  type Choice,
  type OpenedOccurrence,
  type VisitForm,
  newVisitForm,
} from './visit-form';

/** The stored values and nothing else: no rule of a change runs here. */
export function recordToForm(
  record: VisitRecord,
  opened: OpenedOccurrence,
  editType: number,
): VisitForm {
  // Only the first patient is read. Without one the name stays empty and the address falls back on
  // the record's visitAddress.
  const [patient] = record.patientArray ?? [];
  // A missing or non-numeric site becomes 0, which also leaves siteNames empty.
  const site = Number(record.siteId) || 0;
  const schedule = scheduleOf(record, opened, editType);
  // A stored "1:5" ends up as "01" and "05", while an absent part stays empty and is not padded to
  // "00".
  const [driveTimeHours = '', driveTimeMinutes = ''] = record.totalDriveTime?.split(':') ?? [];
  return newVisitForm(
    { date: schedule.startDate, time: schedule.startTime },
    {
      ...schedule,
      ...actualTimesOf(record),
      siteName: site,
      siteNames: site ? [site] : [],
      patientID: String(record.patientId),
      patientName: patient ? patientNameDisplay(patient) : '',
      patientAddress: patient?.shippingAddress || record.visitAddress || '',
      countryId: record.countryCode
        ? `+${record.countryCode.replace('+', '')}`
        : AppConstants.defaultCountryId,
      countryIsoCode: record.countryIsoCode || environment.defaultCountryFlag,
      phoneNumber: record.phoneNumber ?? '',
      visitAddress: record.visitAddress ?? '',
      visitTitle: record.eventVisitTitle ?? '',
      visitDetails: record.visitationDetails ?? '',
      billable: isTrueValue(record.isBillable),
      visitationType: choiceOf(record.visitType)?.id ?? '',
      visitationTypeLocation: choiceOf(record.visitTypeLocation),
      visitChair: choiceOf(record.visitChair),
      therapyType: choiceOf(record.therapyType),
      dosageAppointment: choiceOf(record.dosageAppointment),
      assignees: assigneesOf(record),
      subcontracted: isTrueValue(record.subContractedStatus),
      organization: record.organizationName ?? '',
      staffPartnerVisitStatus: Number(record.staffVisitStatusId) || 0,
      staffReasonForCancel: record.staffReasonForCancel ?? '',
      patientVisitStatus: Number(record.patientVisitStatusId) || 0,
      patientReasonForCancel: record.patientReasonForCancel ?? '',
      totalMileage: /^\d+/.exec(String(record.totalMileage ?? '').trim())?.[0] ?? '',
      driveTimeHours: driveTimeHours && driveTimeHours.padStart(2, '0'),
      driveTimeMinutes: driveTimeMinutes && driveTimeMinutes.padStart(2, '0'),
      additionalDetails: record.additionalDetails ?? '',
      requestPatientConfirmation: isConfigTrue(record.requestPatientConfirmation),
      confirmationBeforeStaffConfirm: isTrueValue(record.confirmationBeforeStaffConfirm)
        ? '1'
        : '0',
      sendPatientNotification: isConfigTrue(record.sendPatientNotification),
      setPatientReminder: isConfigTrue(record.setPatientReminder),
    },
  );
}

function scheduleOf(record: VisitRecord, opened: OpenedOccurrence, editType: number) {
  const { repeatType, repeatInterval, repeatDays, repeatMonthType } = record;
  // An unreadable date gives an empty string here, not an invalid date.
  const seriesStartDate = readMoment(record.eventStartAt || record.startAt).date;
  const repeat = readRepeatRule(
    repeatType,
    repeatInterval,
    repeatDays,
    repeatMonthType,
    seriesStartDate,
  );
  // Taken from the parsed rule, not from repeatType, so whatever readRepeatRule reduces to none is
  // treated as a single visit.
  const recurrence = repeat.cadence !== AppConstants.none;
  // The calendar may be older than the record. Only a series needs it, to tell which day is meant.
  const tapped = spanBetween(wallOf(opened.startDate), wallOf(opened.endDate));
  const stored = spanBetween(
    wallOf(record.startAt, record.startTime),
    wallOf(record.endAt, record.endTime),
  );
  const isSeries = editType === AppConstants.editType.series;
  // A single visit takes its stored span. A series takes the tapped day with the stored hours, and
  // one occurrence takes the tapped span whole, since the record's own dates belong to the series.
  const span = !recurrence ? stored : isSeries ? spanOn(tapped.startDate, stored) : tapped;
  const until = recurrence ? readMoment(record.untilDate || record.eventEndAt).date : '';
  // The span's startDate can be a later occurrence, so the first day of the series travels
  // separately as seriesStartDate.
  return {
    ...span,
    timeZone: record.locationTimeZone,
    recurrence,
    repeat,
    endOn: until,
    seriesStartDate,
    seriesEndDate: until,
  };
}

/**
 * The day comes from actualTimeIn, but the clock times come from actualStartTime and
 * actualEndTime. In at 23:00 on 3 March and out at 00:20 on 4 March gives actualDays 1; if either
 * date is missing it is 0.
 */
function actualTimesOf(record: VisitRecord) {
  const { date } = readMoment(record.actualTimeIn);
  const stop = readMoment(record.actualEndTime);
  return {
    actualDate: date,
    actualTimeIn: readMoment(record.actualStartTime).time,
    actualTimeOut: stop.time,
    actualDays: date && stop.date ? daysBetween(date, stop.date) : 0,
  };
}

/**
 * The ids come from staffId, or from assignedToUsers when that list is empty; the parsed rows
 * merely add names and organizations.
 */
function assigneesOf(record: VisitRecord): Assignee[] {
  const parsed = parseJsonDeep<VisitAssignee[]>(record.assignedToUserId);
  const rows = Array.isArray(parsed) ? parsed : [];
  const names = splitList(record.assignedUserName);
  const listed = splitList(record.staffId);
  return (listed.length ? listed : assignedToUsers(record)).map((id, place) => {
    // Compared as numbers, so "38" matches 38 whichever key holds it.
    const row = rows.find(({ userid, userId }) => Number(userid ?? userId) === Number(id));
    // The fallback name is found by position, so assignedUserName has to be in the same order as
    // the ids.
    const name = row?.userDisplayName || row?.displayname || names[place] || '';
    return { id, name, organization: row?.organization };
  });
}

/**
 * Null, empty, 0 and "0" all mean no choice. The name is left empty because the record supplies
 * just the id.
 */
function choiceOf(id: Id | null | undefined): Choice | null {
  return id && String(id) !== '0' ? { id: String(id), name: '' } : null;
}

/**
 * wallOf gives NaN for text it cannot read, and that is caught before momentOf sees it.
 */
function readMoment(text: string | null | undefined): Moment {
  const wall = wallOf(text);
  return Number.isNaN(wall) ? { date: '', time: '' } : momentOf(wall);
}
