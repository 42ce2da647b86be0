/*
 * Describes the visit's fields for reports of concurrent changes. `labels` maps a field to its
 * translation key, while `shown` turns the field's value in a given form into text, or into
 * undefined where the form holds nothing that can be displayed as it is.
 */
import { AppConstants } from '../../../core/constants/app-constants';
import { shownDate, shownTime } from '../../../core/helpers/day-and-time';
import type { FieldNames } from '../../../core/ui/concurrent-changes';
import type { VisitForm } from './visit-form';

/**
 * The fields that can't be saved without undoing what somebody else has put there. New staff has news
 * of its own, and the patient's status follows that of the staff.
 */
export const fieldNames: FieldNames<VisitForm> = {
  labels: {
    siteName: 'LABELS.VISIT_SITE',
    patientID: 'GENERAL.PATIENT',
    phoneNumber: 'LABELS.VISIT_PHONE',
    visitTitle: 'LABELS.VISIT_TITLE',
    therapyType: 'LABELS.THERAPY_TYPE',
    dosageAppointment: 'LABELS.THERAPY',
    visitationType: 'LABELS.VISIT_TYPE',
    visitAddress: 'LABELS.VISIT_ADDRESS',
    visitationTypeLocation: 'LABELS.VISITATION_TYPE_LOCATION',
    visitChair: 'LABELS.VISIT_CHAIR',
    visitDetails: 'LABELS.VISIT_DETAILS',
    billable: 'LABELS.BILLABLE',
    timeZone: 'LABELS.TIMEZONE',
    startDate: 'LABELS.SCHEDULE_START_DATE',
    startTime: 'LABELS.SCHEDULE_START_TIME',
    endDate: 'LABELS.SCHEDULE_END_DATE',
    endTime: 'LABELS.SCHEDULE_END_TIME',
    repeat: 'LABELS.VISIT_RECURRENCE',
    seriesStartDate: 'LABELS.SERIES_START_DATE',
    seriesEndDate: 'LABELS.SERIES_END_DATE',
    subcontracted: 'LABELS.SUBCONTRACTED',
    organization: 'LABELS.VISIT_ORGANIZATION',
    staffPartnerVisitStatus: 'LABELS.VISIT_STAFF_STATUS',
    actualDate: 'LABELS.ACTUAL_DATE',
    actualTimeIn: 'LABELS.ACTUAL_TIME_IN',
    actualTimeOut: 'LABELS.ACTUAL_TIME_OUT',
    totalMileage: 'LABELS.TOTAL_MILEAGE',
    driveTimeHours: 'LABELS.DRIVE_TIME_HOURS',
    driveTimeMinutes: 'LABELS.DRIVE_TIME_MINUTES',
    additionalDetails: 'LABELS.VISIT_NOTES',
    requestPatientConfirmation: 'LABELS.REQUEST_PATIENT_CONFIRMATION',
    confirmationBeforeStaffConfirm: 'LABELS.WHEN_TO_NOTIFY_PATIENT',
    sendPatientNotification: 'LABELS.SEND_PATIENT_NOTIFICATION',
    setPatientReminder: 'LABELS.SET_PATIENT_REMINDER',
  },
  // Gets the whole form rather than one value, because some text stands in another field than the
  // one asked for.
  shown: (form, field) => {
    switch (field) {
      case 'patientID':
        // The id would mean nothing to a reader, and the form already holds the name that goes
        // with it.
        return form.patientName;
      case 'staffPartnerVisitStatus':
        // A status that isn't in the table gives undefined instead of throwing.
        return AppConstants.staffVisitStatus[form[field]]?.text;
      case 'startDate':
      case 'endDate':
      case 'seriesStartDate':
      case 'seriesEndDate':
      case 'actualDate':
        return shownDate(form[field]);
      case 'startTime':
      case 'endTime':
      case 'actualTimeIn':
      case 'actualTimeOut':
        return shownTime(form[field]);
      case 'phoneNumber':
      case 'visitTitle':
      case 'visitAddress':
      case 'visitDetails':
      case 'organization':
      case 'totalMileage':
      case 'driveTimeHours':
      case 'driveTimeMinutes':
      case 'additionalDetails':
        // These are returned as they stand in the form, without formatting.
        return form[field];
      // The names of what was picked would have to be looked up first.
      default:
        // Chosen options such as `therapyType` or `visitChair` end here, and so do flags such as
        // `billable`; for them a label is all there is.
        return undefined;
    }
  },
};
