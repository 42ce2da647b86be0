/*
 * Turns the form into the payload that is sent when a visit is saved. Dates and times are joined,
 * switches become 1 or 0, and picked records shrink to their ids. The schedule comes in beside the
 * form, so the caller decides which span and rule are written; the form's own start, end and
 * repeat rule aren't read here. The settings and the staff status decide which of the optional
 * keys exist at all.
 */
import { AppConstants } from '../../../core/constants/app-constants';
import {
  StaffStatus,
  VisitScheduleConstants,
} from '../../../core/constants/visit-schedule-constants';
import { toIsoDateTime } from '../../../core/helpers/dates';
import { nationalNumber } from '../../../shared-ui/field/phone-digits';
import { type RepeatRule, noRepeat } from '../../../schedule-center';
import { type Span, addDays } from '../../timing/span';
import { needsPatientReason, needsStaffReason } from './statuses';
import { type VisitForm, type VisitSettings, staffIdsOf, totalDriveTime } from './visit-form';

/** When a visit takes place: once, or by a rule from `span` on until a date. */
export interface Schedule {
  readonly span: Span;
  readonly repeat?: RepeatRule;
  /**
   * Has an effect just with a `repeat` whose cadence isn't none.
   */
  readonly until?: string;
}

/**
 * Derived from the function, so a key that is added to the payload appears here by itself. Keys
 * that are spread in on a condition are optional.
 */
export type VisitInfo = ReturnType<typeof visitDataController>;

const flag = (isOn: boolean) => (isOn ? 1 : 0);

export function wireSpan({ startDate, startTime, endDate, endTime }: Span) {
  return { startAt: toIsoDateTime(startDate, startTime), endAt: toIsoDateTime(endDate, endTime) };
}

/**
 * A weekly rule fills `repeatDays` and leaves `repeatMonthType` empty, a monthly one does the
 * reverse, and any other cadence leaves both empty.
 */
function wireSchedule({ span, repeat = noRepeat, until = '' }: Schedule) {
  const { cadence } = repeat;
  const isSeries = cadence !== AppConstants.none;
  // The last date is sent with the end time of the span: a series whose visits end at 10:30 runs
  // until 10:30 on that date.
  return {
    ...wireSpan(span),
    until: isSeries && until ? toIsoDateTime(until, span.endTime) : '',
    repeatInterval: isSeries ? repeat.interval : 0,
    repeatType: cadence,
    repeatDays: cadence === AppConstants.weekly ? repeat.weekdays.join(',') : '',
    repeatMonthType: cadence === AppConstants.monthly ? repeat.monthly : '',
  };
}

/** The save payload. Locked fields are sent too; a field that is switched off is left out. */
export function visitDataController(
  form: VisitForm,
  schedule: Schedule,
  settings: VisitSettings,
  isDraft: boolean,
) {
  // The statuses also decide about the reasons: one that was typed before the status changed is
  // sent as "" as soon as the new status needs none.
  const { staffPartnerVisitStatus: staff, patientVisitStatus: patient, actualDate } = form;
  const isCompleted = staff === StaffStatus.completed;
  // An empty value and an absent key differ here. Without an `actualDate` neither actual time is
  // in the payload, while with one an unset time goes out as "". With `actualDays` 1, a time-out
  // of 00:30 is put on the day after `actualDate`. A site of 0 is sent as "".
  return {
    siteId: form.siteName || '',
    patientId: form.patientID,
    countryCode: form.countryId.replace('+', ''),
    countryIsoCode: form.countryIsoCode,
    phoneNumber: nationalNumber(form.phoneNumber, form.countryId),
    visitAddress: form.visitAddress,
    visitTitle: form.visitTitle,
    visitationDetails: form.visitDetails,
    isBillable: flag(form.billable),
    assignedTo: staffIdsOf(form),
    isSubcontracted: flag(form.subcontracted) as number | boolean,
    organization: form.subcontracted ? form.organization : '',
    staffConfirmation: String(staff),
    patientConfirmation: String(patient),
    additionalDetails: form.additionalDetails,
    ...wireSchedule(schedule),
    locationTimezone: form.timeZone,
    visitStatus: isDraft ? VisitScheduleConstants.isDraft : VisitScheduleConstants.isSchedule,
    duration: '',
    visitType: form.visitationType,
    visitTypeLocation: form.visitationTypeLocation?.id ?? '',
    visitChair: form.visitChair?.id ?? '',
    ...(settings.enableTherapyFields && {
      therapyType: form.therapyType?.id ?? '',
      dosageAppointment: form.dosageAppointment?.id ?? '',
    }),
    requestPatientConfirmation: flag(form.requestPatientConfirmation),
    confirmationBeforeStaffConfirm: Number(form.confirmationBeforeStaffConfirm),
    sendPatientNotification: flag(form.sendPatientNotification),
    setPatientReminder: flag(form.setPatientReminder),
    staffReasonForCancel: needsStaffReason(staff) ? form.staffReasonForCancel : '',
    patientReasonForCancel: needsPatientReason(patient) ? form.patientReasonForCancel : '',
    ...(actualDate !== '' && {
      actualTimeIn: form.actualTimeIn && toIsoDateTime(actualDate, form.actualTimeIn),
      actualTimeOut:
        form.actualTimeOut &&
        toIsoDateTime(addDays(actualDate, form.actualDays), form.actualTimeOut),
    }),
    ...(isCompleted && settings.enableTotalMileageField && { totalMileage: form.totalMileage }),
    ...(isCompleted && settings.enableDriveTimeField && { totalDriveTime: totalDriveTime(form) }),
  };
}
