/*
 * Turns a visit record into the labelled rows of its page, grouped into the cards visit, schedule,
 * recurrence and status. A row is made as a list of one, or as an empty list when it has no value,
 * so the cards can be put together with flat and hold no blank rows. The context takes out further
 * rows while the visit is edited or when a patient looks at it.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { isConfigTrue } from '../../core/helpers/config-flag';
import { DatePattern, formatWallTime } from '../../core/helpers/date-patterns';
import { setCountryCode } from '../../core/helpers/dial-code';
import { splitList } from '../../core/helpers/lists';
import { formatDriveTime } from '../rules/visit-labels';
import { patientStatusOf, staffStatusOf } from '../rules/visit-status';
import { wallOf } from '../rules/visit-time';
import type { VisitRecord } from '../visit.records';
import { ShownVisit, firstOccurrence, repeats } from './view-rules';
import type { VisitNames } from './viewed-visit-loader';

export interface VisitFact {
  /** Of the value's element. */
  id: string;
  /**
   * A translation key, not the text itself; the page translates it.
   */
  label: string;
  /**
   * Already in its final wording, since the page shows it untranslated.
   */
  value: string;
  /** A tap on the value shows this place on a map. */
  address?: string;
  latLong?: string;
}

export interface FactContext {
  names: VisitNames;
  zoneName: string;
  showsMileage: boolean;
  showsDriveTime: boolean;
  /** The form shows what can be changed. */
  isEditing: boolean;
  /** To patients and those who look after them: without what only staff understand. */
  isForPatient: boolean;
  /**
   * Takes undefined too, so a status or day without a table entry can be passed on as it is.
   */
  translate: (key: string | undefined) => string;
}

const { mdy, h2ma } = AppConstants.dateFormat;

/** Empty for a missing date or time. */
export const shown = (wall: number, pattern: DatePattern) =>
  Number.isNaN(wall) ? '' : formatWallTime(wall, pattern);
/** In large text the time goes on in the next line, as a whole. */
export const dateAndTime = (wall: number) =>
  `${shown(wall, mdy)}\u00a0 ${shown(wall, h2ma).replace(' ', '\u00a0')}`.trim();
/**
 * A bare false would make fact drop the row, so flags go in as words.
 */
const yesOrNo = (flag: unknown) => (isConfigTrue(flag) ? AppConstants.yes : AppConstants.no);

/**
 * Null, undefined, '', 0, false and NaN give no row, while the text "0" gives one. Callers build
 * on this: a condition joined by && passes false to leave its row out. The page uses the id for
 * the element and as the key of its loop, so it must differ from those of the other rows.
 */
function fact(id: string, label: string, value: unknown, more?: Partial<VisitFact>): VisitFact[] {
  return value ? [{ id, label, value: String(value), ...more }] : [];
}

export function isHomeVisit({ visitTypeName }: VisitRecord): boolean {
  return visitTypeName === AppConstants.home;
}

/** The page's rows, card by card. Rows without a value are left out. */
export function visitFacts(visit: ShownVisit, context: FactContext) {
  const { record } = visit;
  const { names, isEditing, isForPatient, translate } = context;
  // Takes its rows out while editing. It flattens one level, from the lists that fact returns to
  // plain rows, and the flat at the end of a card does the same for the neighbours.
  const fixed = (...facts: VisitFact[][]) => (isEditing ? [] : facts.flat());
  const address = record.visitAddress?.trim();
  // A country code alone makes no row. If setCountryCode gives an empty text, trim takes away the
  // blank before the number.
  const phone =
    record.phoneNumber && `${setCountryCode(record.countryCode)} ${record.phoneNumber}`.trim();
  // An unknown status finds no entry, and ?. turns that into undefined for translate.
  const staffStatus = translate(AppConstants.staffVisitStatus[staffStatusOf(record)]?.text);
  const patientStatus = translate(AppConstants.patientVisitStatus[patientStatusOf(record)]?.text);
  // The coordinates ride on the row of the time: without a time the row is gone, and the place
  // with it.
  const actualTime = (id: string, label: string, dateTime: string, latLong: string) =>
    fact(id, label, shown(wallOf(dateTime), h2ma), { latLong });
  // Either false or the recorded value; a numeric 0 is dropped by fact like a missing mileage.
  const mileage = !isForPatient && context.showsMileage && record.totalMileage;
  const driveTime =
    !isForPatient && context.showsDriveTime && formatDriveTime(record.totalDriveTime);

  return {
    visit: [
      fact('patient-name', 'LABELS.PATIENT_NAME', record.patientName),
      fact('visit-type', 'LABELS.VISIT_TYPE', record.visitTypeName),
      fact('mobile-number', 'LABELS.VISIT_PHONE', phone),
      fact('therapy-type', 'LABELS.THERAPY_TYPE', names.therapyTypeName),
      fact('dosage-appointment', 'LABELS.THERAPY', names.therapyName),
      fact('visit-type-location', 'LABELS.VISITATION_TYPE_LOCATION', names.locationName),
      fact('visit-chair', 'LABELS.VISIT_CHAIR', names.chairName),
      fact('visit-address-link', 'LABELS.VISIT_ADDRESS', address, { address }),
      fact('assigned-to', 'LABELS.VISIT_ASSIGNED_TO', record.assignedUserName),
      fixed(fact('visit-details', 'LABELS.VISIT_DETAILS', record.visitationDetails)),
    ].flat(),
    schedule: [
      fixed(
        fact('view-start-date', 'LABELS.START_DATE', dateAndTime(visit.start)),
        fact('view-end-date', 'LABELS.END_DATE', dateAndTime(visit.end)),
        fact('location-timezone', 'LABELS.TIMEZONE', context.zoneName),
        fact('view-actual-date', 'LABELS.ACTUAL_DATE', shown(wallOf(record.actualTimeIn), mdy)),
      ),
      actualTime('time-in', 'LABELS.ACTUAL_TIME_IN', record.actualStartTime, record.timeInLatLong),
      actualTime('time-out', 'LABELS.ACTUAL_TIME_OUT', record.actualEndTime, record.timeOutLatLong),
      fact('total-mileage', 'LABELS.TOTAL_MILEAGE', mileage),
      fact('total-drive-time', 'LABELS.TOTAL_DRIVE_TIME', driveTime),
    ].flat(),
    recurrence: repeats(record) ? recurrenceFacts(record, translate) : [],
    status: [
      fixed(
        fact(
          'staff-confirmation',
          isForPatient ? 'LABELS.CARE_TEAM_ANSWER' : 'LABELS.STAFF_PARTNER_VISIT_STATUS',
          staffStatus,
        ),
        fact('staff-cancel-reason', 'LABELS.STAFF_REASON', record.staffReasonForCancel),
        fact(
          'patient-confirmation',
          isForPatient ? 'LABELS.YOUR_ANSWER' : 'LABELS.PATIENT_VISIT_STATUS',
          patientStatus,
        ),
        fact('patient-cancel-reason', 'LABELS.PATIENT_REASON', record.patientReasonForCancel),
      ),
      ...(isForPatient ? [] : administrativeFacts(record)),
      fixed(fact('additional-details', 'LABELS.ADDITIONAL_DETAILS', record.additionalDetails)),
    ].flat(),
  };
}

/**
 * Returns one list per row, so visitFacts spreads the result into the card; otherwise the card's
 * flat would leave lists among the rows.
 */
function administrativeFacts(record: VisitRecord): VisitFact[][] {
  return [
    fact('billable', 'LABELS.BILLABLE', yesOrNo(record.isBillable)),
    fact('subcontracted', 'LABELS.SUBCONTRACTED', yesOrNo(record.subContractedStatus)),
    fact('organization', 'LABELS.ORGANIZATION', record.organizationName),
    fact(
      'patient-notification',
      'LABELS.SEND_PATIENT_NOTIFICATION',
      yesOrNo(record.sendPatientNotification),
    ),
  ];
}

/**
 * Start and end are those that firstOccurrence takes from the record, whereas the schedule card
 * has them from the shown visit. visitFacts calls this only if repeats holds for the record.
 */
function recurrenceFacts(record: VisitRecord, translate: FactContext['translate']): VisitFact[] {
  const nameIn = (table: readonly { value: string; name: string }[], value: string) =>
    translate(table.find((entry) => entry.value === value)?.name);
  const { start, end } = firstOccurrence(record);
  const { repeatType } = record;
  // Worked out for other repeat types too, but the lbl-weekly row takes it only for the weekly
  // one. The days keep the order of splitList: if two of them translate to Mon and Wed, the row
  // reads "Mon, Wed".
  const weekly = splitList(record.repeatDays)
    .map((day) => nameIn(AppConstants.weeklySchedule, day))
    .join(', ');
  const monthType = nameIn(AppConstants.monthlySchedule, record.repeatMonthType);
  const pattern = 'LABELS.REPEAT_PATTERN';
  return [
    fact('recurrence-start', 'LABELS.START_DATE', dateAndTime(start)),
    fact('recurrence-end', 'LABELS.END_DATE', dateAndTime(end)),
    fact('lbl-repeatType', pattern, nameIn(AppConstants.repeatSchedules, repeatType)),
    fact('lbl-repeat-interval', 'LABELS.REPEAT_EVERY', record.repeatInterval),
    fact('lbl-weekly', pattern, repeatType === AppConstants.weekly && weekly),
    fact('lbl-monthly', pattern, repeatType === AppConstants.monthly && monthType),
    fact('lbl-endon', 'LABELS.END_ON', shown(wallOf(record.untilDate), mdy)),
  ].flat();
}
