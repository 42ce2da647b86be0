/*
 * Works out which visit fields are in error and which of those errors stop an action. `formErrors`
 * merges the checks on patient, schedule and status with a file error handed in from outside, and
 * keeps just the failing fields with their translation keys. `blockingFields` then narrows that
 * map by action and rights, and the state of a button follows from it. `firstSectionWith` leads
 * from failing fields back to the part of the page that shows them.
 */
import { PatientStatus, StaffStatus } from '../../../core/constants/visit-schedule-constants';
import { endWall, startWall } from '../../timing/span';
import { isEditSeriesMode } from './series';
import { isChairVisit, needsPatientReason, needsStaffReason } from './statuses';
import { type VisitContext, type VisitForm, repeats, totalDriveTime } from './visit-form';
import type { VisitRights } from './visit-rights';

export type VisitAction = 'save' | 'update' | 'save-as-draft' | 'review-complete';

/** The fields that can be in error, by the section that shows them, in the order of the page. */
export const sectionFields = {
  'patient-information-accordion': [
    'siteNames',
    'siteName',
    'patientName',
    'phoneNumber',
    'visitTitle',
    'visitAddress',
    'visitDetails',
    'therapyType',
    'dosageAppointment',
    'visitationType',
    'visitationTypeLocation',
    'visitChair',
  ],
  'schedule-details-accordion': [
    'multipleDates',
    'endTime',
    'endOn',
    'seriesEndDate',
    'revisedEndTime',
    'revisedEndDate',
  ],
  'schedule-status-accordion': [
    'visitAssignedTo',
    'organization',
    'staffReasonForCancel',
    'actualDate',
    'actualTimeIn',
    'actualTimeOut',
    'totalMileage',
    'totalDriveTime',
    'patientReasonForCancel',
  ],
  'additional-details-accordion': ['fileUpload', 'additionalDetails'],
} as const;

export type SectionId = keyof typeof sectionFields;
/**
 * Derived from `sectionFields`, so a new check needs its field listed in a section first.
 */
export type ErrorField = (typeof sectionFields)[SectionId][number];

/** Translation keys by field. */
export type FormErrors = Partial<Record<ErrorField, string>>;

/**
 * False or an empty string means that the field passed.
 */
type Checks = Partial<Record<ErrorField, string | false>>;

const required = 'VALIDATION_MESSAGES.REQUIRED_SPECIFIC_FIELD';
const endsTooEarly = 'VALIDATION_MESSAGES.VISIT_END_NOT_AFTER_START';
const lastDayTooEarly = 'VALIDATION_MESSAGES.SERIES_END_BEFORE_START';

const isEmpty = (text: string) => text.trim() === '';

/** These keep every action from running, and show at once. */
export const dateAndFileFields: readonly ErrorField[] = [
  ...sectionFields['schedule-details-accordion'],
  'fileUpload',
];

/**
 * A draft may still lack therapy, place and staff, but not the patient.
 */
const draftFields: readonly ErrorField[] = ['patientName', 'visitTitle', ...dateAndFileFields];

const operationalFields: readonly ErrorField[] = [
  'staffReasonForCancel',
  'actualDate',
  'actualTimeIn',
  'actualTimeOut',
  'totalMileage',
  'totalDriveTime',
  ...dateAndFileFields,
];

/** Somebody has to come, unless an organisation or a chair stands for them. */
export function isAssigneeRequired(form: VisitForm): boolean {
  // A chair visit is exempt only once its chair is chosen; until then it needs an assignee like
  // any other.
  return !form.subcontracted && !(isChairVisit(form) && form.visitChair);
}

function patientChecks(form: VisitForm, { settings }: VisitContext): Checks {
  const { enableTherapyFields } = settings;
  // The chair is reported only after its location is chosen, so an empty chair visit shows one
  // error of the two.
  return {
    siteNames: !form.siteNames.length && 'VALIDATION_MESSAGES.VISIT_SITES_REQUIRED',
    siteName: !form.siteName && required,
    patientName: !form.patientID && required,
    therapyType: enableTherapyFields && !form.therapyType && required,
    dosageAppointment: enableTherapyFields && !form.dosageAppointment && required,
    visitationType: !form.visitationType && required,
    visitationTypeLocation: isChairVisit(form) && !form.visitationTypeLocation && required,
    visitChair: isChairVisit(form) && !!form.visitationTypeLocation && !form.visitChair && required,
  };
}

function scheduleChecks(form: VisitForm, { stored }: VisitContext): Checks {
  const { revised } = form;
  // A new visit, or a stored one without recurrence, still sets its own rule; for the others
  // `endOn` isn't checked.
  const ownsRule = !stored?.form.recurrence;
  // A visit must last longer than zero, hence `<=` (11:00 to 11:00 fails), while a series may end
  // on the day it starts, hence `<`.
  return {
    multipleDates: form.showMultipleDatesSelection && !form.multipleDates.length && required,
    endTime: endWall(form) <= startWall(form) && endsTooEarly,
    endOn: ownsRule && repeats(form) && form.endOn < form.startDate && lastDayTooEarly,
    seriesEndDate:
      isEditSeriesMode(stored) && form.seriesEndDate < form.seriesStartDate && lastDayTooEarly,
    revisedEndTime: !!revised && endWall(revised) <= startWall(revised) && endsTooEarly,
    revisedEndDate: !!revised && revised.until < revised.startDate && lastDayTooEarly,
  };
}

/** Saving completes the visit, after which not everybody can correct it. */
function isCompleting(form: VisitForm, { stored }: VisitContext): boolean {
  const { completed } = StaffStatus;
  // For a new visit the stored status is undefined, so choosing completed counts as completing.
  return (
    form.staffPartnerVisitStatus === completed && stored?.form.staffPartnerVisitStatus !== completed
  );
}

/** A visit is completed without a word of how far and how long its staff drove. */
export function lacksTravel(form: VisitForm, context: VisitContext): boolean {
  if (!isCompleting(form, context) || isChairVisit(form)) return false;
  const { enableTotalMileageField: hasMileage, enableDriveTimeField: hasDriveTime } =
    context.settings;
  // One of the two entries is enough, and a value in a field that is switched off doesn't count.
  const isEntered = (hasMileage && form.totalMileage) || (hasDriveTime && totalDriveTime(form));
  return (hasMileage || hasDriveTime) && !isEntered;
}

function statusChecks(form: VisitForm, context: VisitContext): Checks {
  const { settings } = context;
  const { staffPartnerVisitStatus: staff, patientVisitStatus: patient } = form;
  const isCompleted = staff === StaffStatus.completed;
  const reason = (isCanceled: boolean) =>
    isCanceled
      ? 'VALIDATION_MESSAGES.VISIT_CANCEL_REASON_REQUIRED'
      : 'VALIDATION_MESSAGES.VISIT_DECLINE_REASON_REQUIRED';
  // An actual end must come after the actual start on the same day: 23:10 to 00:40 fails with
  // `actualDays` 0 and passes with 1. An empty end is an error only while completing, so a visit
  // already stored as completed doesn't fail for it.
  return {
    visitAssignedTo: isAssigneeRequired(form) && !form.assignees.length && required,
    organization: form.subcontracted && isEmpty(form.organization) && required,
    staffReasonForCancel:
      needsStaffReason(staff) &&
      isEmpty(form.staffReasonForCancel) &&
      reason(staff === StaffStatus.canceled),
    actualDate: isCompleted && !form.actualDate && required,
    actualTimeIn: isCompleted && !form.actualTimeIn && required,
    actualTimeOut: form.actualTimeOut
      ? form.actualDays <= 0 &&
        form.actualTimeOut <= form.actualTimeIn &&
        'VALIDATION_MESSAGES.ACTUAL_END_TIME_GREATER'
      : isCompleting(form, context) && required,
    totalMileage:
      isCompleted && settings.requireTotalMileageField && !form.totalMileage && required,
    totalDriveTime:
      isCompleted && settings.requireDriveTimeField && !totalDriveTime(form) && required,
    patientReasonForCancel:
      needsPatientReason(patient) &&
      isEmpty(form.patientReasonForCancel) &&
      reason(patient === PatientStatus.canceled),
  };
}

/** The rules of single fields that are typed in stand in the form's schema. */
export function formErrors(form: VisitForm, context: VisitContext, fileError = ''): FormErrors {
  const checks = {
    ...patientChecks(form, context),
    ...scheduleChecks(form, context),
    ...statusChecks(form, context),
    fileUpload: fileError,
  };
  // Passed checks are dropped, because `blockingFields` takes each key that is present for an
  // error.
  return Object.fromEntries(Object.entries(checks).filter(([, text]) => text));
}

/** The fields whose errors keep the action from running. */
export function blockingFields(
  action: VisitAction,
  errors: FormErrors,
  rights: VisitRights,
): ErrorField[] {
  // Keeps the order in which the checks are listed, not the order of the page.
  const failed = Object.keys(errors) as ErrorField[];
  // Comes before the look at `canEditAllFields`, so a draft is held to the same fields whoever
  // saves it.
  if (action === 'save-as-draft') return failed.filter((field) => draftFields.includes(field));
  // Who may only complete a visit can't mend the rest of it.
  if (!rights.canEditAllFields) return failed.filter((field) => operationalFields.includes(field));
  return failed;
}

export function isActionButtonDisabled(
  action: VisitAction,
  errors: FormErrors,
  rights: VisitRights,
): boolean {
  // Without the right to edit, the button stays disabled even when no field is in error.
  return !rights.shouldAllowVisitEditing || blockingFields(action, errors, rights).length > 0;
}

export function firstSectionWith(fields: readonly ErrorField[]): SectionId | undefined {
  // Walks the sections in page order, so `endTime` ahead of `patientName` in `fields` still leads
  // to the patient section.
  return (Object.keys(sectionFields) as SectionId[]).find((section) =>
    sectionFields[section].some((field) => fields.includes(field)),
  );
}
