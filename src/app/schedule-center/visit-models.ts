/*
 * Builds two plain models of a visit, one to edit and one to view. Both start with copy, which
 * takes over the fields of a name list unchanged, and then add fields that are renamed, converted
 * or fixed. What is undefined is removed on the way, so a renamed field whose source is missing
 * doesn't turn up as an empty key. Neither function changes its input.
 */
import { AppConstants } from '../core/constants/app-constants';
import { isPresent } from '../core/helpers/blank';
import { isConfigTrue } from '../core/helpers/config-flag';
import { DatePattern, formatWallTime } from '../core/helpers/date-patterns';
import { formatDate } from '../core/helpers/dates';
import { wallOf } from './rules/visit-time';

// A visit in the field names of the main API. What the input lacks, the model lacks too.

type Fields = Record<string, unknown>;

/**
 * The lists below begin with a line break, so without trim their text could start with an empty
 * name. "\n  id visitType" gives ["id", "visitType"].
 */
const names = (text: string) => text.trim().split(/\s+/);

const alwaysEdited = names(`
  id visitSeriesId visitType visitTitle startDate startTime endDate endTime visitAddress comments
  currentOrders phoneNumber countryCode actualStartTime actualEndTime visitAuthDates
  locationPhoneNumber locationCountryCode EnableStaffConfirmationVisitType
  EnablePatientConfirmationVisitType`);

/**
 * Taken only with the operation "update". specificMedication is among them, so a value from the
 * form replaces the '' of the common part.
 */
const updated = names(`
  patientName visitLocation payor therapyType specificMedication nonBillable routeOfAdministration
  modeOfAdministration visitTask visitAssignedTo visitAssignedToAic file staffConfirmation
  patientConfirmation repeatSchedule repeatInterval subcontracted organization
  patientOptedNotification visitStatus until locationTimeZone startTimezone isDraft actualStartDate
  actualStartTimeVal actualEndTimeVal staff_reason_for_cancel patient_reason_for_cancel
  reasonForCancelStaffPatient editVisitId draftToUpdate draftDateChange visitTypeKey repeatDays
  repeatMonthType isDelete isComplete visitId sendPatientNotification schedulername`);

const fetched = names(`
  patientName patientId visitAuthDates staffReasonForCancel patientReasonForCancel visitTypeName
  visitLocName staffName payors therapyTypes tasks roa specificOrdersForReference`);

/**
 * Some of these appear twice in the view model, under this name and a second one: repeatDays also
 * as weekly, untilDate also as until.
 */
const viewed = names(`
  EnablePatientConfirmationVisitType EnableStaffConfirmationVisitType ReasonForCancelVisit
  actualDate actualEndTime actualStartTime assignedToUserId assignedUserName attachment comments
  countryCode currentOrders id isBillable locationCountryCode locationPhoneNumber locationTimezone
  organization_name patientArray patientId patientOptedNotifications patientReasonForCancel
  patientVisitStatusId payors phoneNumber repeaMonthType repeatDays repeatInterval repeatType
  schedulerName selectedResource send_patient_notification specificOrdersForReference staffName
  staffReasonForCancel staffVisitStatusId subContractedStatus tasks therapyTypes untilDate
  utcEndTimestamp utcStartTimestamp visitAddress visitAuthDates visitId visitLocation visitStatusId
  visitTitle visitTypeKey`);

/**
 * Only undefined counts as lacking: null, '', 0 and false stay, so a cleared field still gets
 * through.
 */
const given = (fields: Fields) =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined));
/**
 * A name that the source lacks reads as undefined and drops out: copy({ id: 5 }, ['id', 'file'])
 * gives { id: 5 }.
 */
const copy = (from: Fields, keys: string[]) =>
  given(Object.fromEntries(keys.map((key) => [key, from[key]])));
/**
 * A missing value stays undefined, which given can drop; String alone would make the text
 * "undefined" of it. An id of 2 becomes "2".
 */
const asText = (value: unknown) => (isPresent(value) ? String(value) : undefined);

/**
 * From a form's value with the operation "update", from a server record with "fetch".
 * @public
 */
export function VisitEditModel(input: Fields & { operation?: 'update' | 'fetch' }): Fields {
  const common = { ...copy(input, alwaysEdited), specificMedication: '' };
  if (input.operation === 'update') return { ...common, ...copy(input, updated) };
  // Another operation, or none, yields just the always edited fields and the blank
  // specificMedication. The operation itself is in no list and doesn't get into the model.
  if (input.operation !== 'fetch') return common;
  // This given is needed for the fields named here, since copy has cleaned only its own. Where ||
  // stands, 0, '' and null are replaced as well as a missing value, so those fields are always
  // set.
  return given({
    ...common,
    ...copy(input, fetched),
    nonBillable: input.isBillable,
    staffConfirmation: asText(input.staffVisitStatusId),
    patientConfirmation: asText(input.patientVisitStatusId),
    repeatSchedule: input.repeatInterval,
    visitAssignedTo: input.assignedToUserId,
    visitAssignedToAic: [input.assignedToUserId],
    subcontracted: input.subContractedSTatus,
    locationTimeZone: input.locationTimezone,
    editVisitId: input.visitSeriesId,
    visitId: input.visitId || 3,
    visitTypeKey: input.visitTypeKey || 3,
    visitLocation: input.visitLocation || 1,
    actualStartDate: input.actualDate,
    sendPatientNotification: input.send_patient_notification,
    file: input.fileName,
    reasonForCancelStaffPatient: input.ReasonForCancelVisit,
    organization: input.organization_name,
  });
}

/**
 * The blank texts are in the model whatever the record holds, because given leaves '' alone.
 * repeatInterval feeds several names at once: every, repeatSchedule and scheduleCadence.
 */
export function VisitViewModel(record: Fields): Fields {
  const { mdy, h1ma } = AppConstants.dateFormat;
  // The first part is the date, the second an optional time, and all parts passed must be present.
  // A record with a startDate but no startTime thus gets a startDate in the model and no
  // startTime, as the undefined is dropped.
  const shown = (pattern: DatePattern, ...parts: unknown[]) =>
    parts.every(isPresent)
      ? formatWallTime(wallOf(String(parts[0]), asText(parts[1])), pattern)
      : undefined;
  return given({
    ...copy(record, viewed),
    fileUpload: '',
    modeOfAdministration: '',
    patientName: '',
    payor: '',
    routOfAdministration: '',
    startDate: shown(mdy, record.startDate),
    endDate: shown(mdy, record.endDate),
    startTime: shown(h1ma, record.startDate, record.startTime),
    endTime: shown(h1ma, record.endDate, record.endTime),
    currentOrdersGoodThrough: record.currentOrders
      ? formatDate(Number(record.currentOrders), mdy)
      : undefined,
    every: record.repeatInterval,
    repeatSchedule: record.repeatInterval,
    scheduleCadence: record.repeatInterval,
    monthly: record.repeaMonthType,
    weekly: record.repeatDays,
    nonBillable: record.isBillable === 1,
    organization: record.organization_name,
    patientOptedInNotifications: isConfigTrue(record.patientOptedNotifications),
    patientVisitStatus: record.patientVisitStatusId,
    staffPartnerVisitStatus: record.staffVisitStatusId,
    staffID: record.assignedToUserId,
    visitAssignedTo: record.assignedUserName,
    resources: record.selectedResource,
    modeOfAdministrationIds: record.modeOfAdministration,
    routeOfAdministrationIds: record.routeOfAdministration,
    specificMedicineOrdered: record.specificOrdersForReference,
    subcontracted: isConfigTrue(record.subContractedStatus),
    therapyType: record.therapyTypes,
    timeZone: record.locationTimezone,
    until: record.untilDate,
    visitLocationName: asText(record.visitLocation),
    visitLocationType: asText(record.visitType),
    visitationType: record.visitType,
    visitTask: record.tasks,
  });
}
