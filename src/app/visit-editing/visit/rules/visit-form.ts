import { AppConstants } from '../../../core/constants/app-constants';
import { PatientStatus, StaffStatus } from '../../../core/constants/visit-schedule-constants';
import { haveSameMembers } from '../../../core/helpers/lists';
import { type RepeatRule, type VisitRecord, noRepeat } from '../../../schedule-center';
import { type Moment, type Span, spanFrom } from '../../timing/span';

/** A record that was picked. After loading, its name comes later than its id. */
export interface Choice {
  readonly id: string;
  readonly name: string;
}

export interface Assignee extends Choice {
  /** Of a partner. */
  readonly organization?: string;
}

/** Dates are YYYY-MM-DD and times HH:mm, on the clocks of `timeZone`; "" is none. */
export interface VisitForm extends Span {
  /** The sites in which patients and locations are searched. */
  siteNames: readonly number[];
  /** The visit's site; 0 is none. */
  siteName: number;
  patientID: string;
  patientName: string;
  /** Where the patient's deliveries go, which a home visit takes as its address. */
  patientAddress: string;
  countryId: string;
  countryIsoCode: string;
  phoneNumber: string;
  visitAddress: string;
  visitTitle: string;
  visitDetails: string;
  billable: boolean;
  visitationType: string;
  visitationTypeLocation: Choice | null;
  visitChair: Choice | null;
  therapyType: Choice | null;
  dosageAppointment: Choice | null;
  /** The therapy's duration, else the default. */
  durationMin: number;
  hasTherapyDuration: boolean;

  timeZone: string;
  showMultipleDatesSelection: boolean;
  multipleDates: readonly string[];
  recurrence: boolean;
  repeat: RepeatRule;
  endOn: string;
  seriesStartDate: string;
  seriesEndDate: string;
  showRevisedTimeUpdate: boolean;
  /** The series that takes over when a running one is split; none while it isn't. */
  revised: RevisedSeries | null;

  assignees: readonly Assignee[];
  subcontracted: boolean;
  organization: string;
  staffPartnerVisitStatus: number;
  staffReasonForCancel: string;
  patientVisitStatus: number;
  patientReasonForCancel: string;
  actualDate: string;
  actualTimeIn: string;
  actualTimeOut: string;
  /** How many days after `actualDate` the time-out lies. */
  actualDays: number;
  totalMileage: string;
  driveTimeHours: string;
  driveTimeMinutes: string;

  additionalDetails: string;
  requestPatientConfirmation: boolean;
  confirmationBeforeStaffConfirm: '0' | '1';
  sendPatientNotification: boolean;
  setPatientReminder: boolean;
}

/** Its first occurrence, and the last date on which one may start. */
export interface RevisedSeries extends Span {
  /** The day that was picked, on or before the first visit. */
  readonly from?: string;
  /** The first visit as it was then. Weekdays that are ticked later may bring it forward. */
  readonly firstThen?: string;
  /** Where its weeks and months begin, if it doesn't go on counting those of the old series. */
  readonly countedFrom?: string;
  /** The user has picked the last day of the old half. */
  readonly isOldEndPicked?: boolean;
  readonly until: string;
}

export interface StoredVisit {
  readonly record: VisitRecord;
  /** The form as it was loaded, with the times of the occurrence that was opened. */
  readonly form: VisitForm;
  /** One occurrence or the whole series. */
  readonly editType: number;
  readonly opened: OpenedOccurrence;
}

/** The occurrence that was tapped on the calendar, in the visit's own zone. */
export interface OpenedOccurrence {
  readonly startDate: string;
  readonly endDate: string;
}

export interface VisitSettings {
  readonly enableTherapyFields: boolean;
  readonly enableTotalMileageField: boolean;
  readonly enableDriveTimeField: boolean;
  readonly requireTotalMileageField: boolean;
  readonly requireDriveTimeField: boolean;
}

/** What the rules know beside the form. */
export interface VisitContext {
  /** None for a new visit. */
  readonly stored?: StoredVisit;
  readonly settings: VisitSettings;
  /** An instant. */
  readonly now: number;
}

export const defaultDurationMin = 30;

export function newVisitForm(start: Moment, fields: Partial<VisitForm> = {}): VisitForm {
  return {
    ...spanFrom(start.date, start.time, defaultDurationMin),
    siteNames: [],
    siteName: 0,
    patientID: '',
    patientName: '',
    patientAddress: '',
    countryId: AppConstants.defaultCountryId,
    countryIsoCode: '',
    phoneNumber: '',
    visitAddress: '',
    visitTitle: '',
    visitDetails: '',
    billable: true,
    visitationType: '',
    visitationTypeLocation: null,
    visitChair: null,
    therapyType: null,
    dosageAppointment: null,
    durationMin: defaultDurationMin,
    hasTherapyDuration: false,
    timeZone: '',
    showMultipleDatesSelection: false,
    multipleDates: [],
    recurrence: false,
    repeat: noRepeat,
    endOn: '',
    seriesStartDate: '',
    seriesEndDate: '',
    showRevisedTimeUpdate: false,
    revised: null,
    assignees: [],
    subcontracted: false,
    organization: '',
    staffPartnerVisitStatus: StaffStatus.unassigned,
    staffReasonForCancel: '',
    patientVisitStatus: PatientStatus.notConfirmed,
    patientReasonForCancel: '',
    actualDate: '',
    actualTimeIn: '',
    actualTimeOut: '',
    actualDays: 0,
    totalMileage: '',
    driveTimeHours: '',
    driveTimeMinutes: '',
    additionalDetails: '',
    requestPatientConfirmation: false,
    confirmationBeforeStaffConfirm: '0',
    sendPatientNotification: false,
    setPatientReminder: false,
    ...fields,
  };
}

export function staffIdsOf({ assignees }: VisitForm): string[] {
  return assignees.map(({ id }) => id);
}

export function visitAssignedTo({ assignees }: VisitForm): string {
  return assignees.map(({ name }) => name).join(', ');
}

export function areStaffIdsEqual(one: VisitForm, other: VisitForm): boolean {
  return haveSameMembers(staffIdsOf(one), staffIdsOf(other));
}

export function isSubcontractedWithOrganization(form: VisitForm): boolean {
  return form.subcontracted && form.organization.trim() !== '';
}

export function repeats({ recurrence, repeat }: VisitForm): boolean {
  return recurrence && repeat.cadence !== AppConstants.none;
}

/** HH:mm, or "" until both parts are chosen. */
export function totalDriveTime({ driveTimeHours, driveTimeMinutes }: VisitForm): string {
  const parts = [driveTimeHours, driveTimeMinutes];
  return parts.includes('') ? '' : parts.map((part) => part.padStart(2, '0')).join(':');
}
