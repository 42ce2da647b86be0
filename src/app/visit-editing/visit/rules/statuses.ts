/*
 * Decides which staff and patient statuses a visit offers, and what else changes when one is set.
 * checkUserStatus takes its offer from a table for new visits, or from the form's present status
 * for stored ones, and disables the rest of the options. staffStatusChange carries a staff status
 * over to the patient status, the reasons and the recorded times, and withStatusOfStaffing uses it
 * when the staffing of a new visit changes. The forms passed in stay untouched; a change comes
 * back as a copy.
 */
import { AppConstants } from '../../../core/constants/app-constants';
import {
  PatientStatus,
  StaffStatus,
  VisitType,
} from '../../../core/constants/visit-schedule-constants';
import { hasBegun, isEditSeriesMode } from './series';
import {
  type StoredVisit,
  type VisitContext,
  type VisitForm,
  isSubcontractedWithOrganization,
} from './visit-form';

export interface StatusOption {
  readonly value: number;
  readonly text: string;
  readonly disabled: boolean;
}

/** The statuses that may be chosen. */
interface Offer {
  /**
   * Values left out of a list are shown but disabled, so an empty list locks the whole select.
   */
  staff: readonly number[];
  patient: readonly number[];
}

const { unassigned, notConfirmed, confirmed, declined, completed, canceled } = StaffStatus;
const unanswered = [PatientStatus.notConfirmed];

export const needsStaffReason = (status: number) => status === declined || status === canceled;

export const needsPatientReason = (status: number) =>
  status === PatientStatus.declined || status === PatientStatus.canceled;

export const isChairVisit = (form: VisitForm) => form.visitationType === VisitType.AIC;

/** Which row of the table for new visits holds. */
function staffingOf(form: VisitForm): 'staff' | 'organization' | 'chair' | 'nobody' {
  // The order matters: assignees outrank an organization, and both outrank a chair.
  if (form.assignees.length) return 'staff';
  if (isSubcontractedWithOrganization(form)) return 'organization';
  return isChairVisit(form) && form.visitChair ? 'chair' : 'nobody';
}

/**
 * The patient can be set to confirmed only once the staff status is confirmed, and only with staff
 * or an organization on the visit.
 */
function offerForNew(form: VisitForm): Offer {
  const isConfirmed = form.staffPartnerVisitStatus === confirmed;
  const patient = isConfirmed ? [...unanswered, PatientStatus.confirmed] : unanswered;
  return {
    staff: { staff: [notConfirmed, confirmed], patient },
    organization: { staff: [unassigned, notConfirmed, confirmed], patient },
    chair: { staff: [notConfirmed, confirmed], patient: unanswered },
    nobody: { staff: [unassigned], patient: unanswered },
  }[staffingOf(form)];
}

function offerForStored(form: VisitForm, stored: StoredVisit, now: number): Offer {
  const storedStatus = stored.form.staffPartnerVisitStatus;
  // The times are those now in the form, read in the stored visit's zone, so moving the visit can
  // change what is offered.
  const isStarted = hasBegun(form, stored, now);
  const assigned = [notConfirmed, confirmed, declined, completed, canceled];
  // Who has confirmed can't decline any more, only cancel.
  const usual = assigned.filter((one) => one !== declined || storedStatus !== confirmed);
  // The status now chosen in the form selects the case; the stored one only narrows it.
  switch (form.staffPartnerVisitStatus) {
    case notConfirmed:
      return { staff: usual, patient: unanswered };
    case confirmed: {
      // The patient's completed status can't be picked by hand. It comes with the staff status in
      // patientStatusFor.
      const answers = Object.values(PatientStatus).filter((one) => one !== PatientStatus.completed);
      return { staff: usual, patient: answers };
    }
    case declined:
      return { staff: assigned, patient: [] };
    case completed:
      // A stored completion is final and locks both selects. One that was just chosen can still be
      // taken back.
      return { staff: storedStatus === completed ? [] : usual, patient: [] };
    case canceled:
      // A canceled visit can be turned into a completed one only after its start.
      return { staff: usual.filter((one) => one !== completed || isStarted), patient: unanswered };
  }
  // Only a status without a case above gets here, such as unassigned.
  if (isSubcontractedWithOrganization(form)) {
    return { staff: [unassigned, notConfirmed, confirmed], patient: unanswered };
  }
  if (isChairVisit(form) && !form.assignees.length) {
    return { staff: [unassigned, ...assigned], patient: [] };
  }
  // Once the visit has begun, not even unassigned is left to choose.
  return { staff: isStarted ? [] : [unassigned], patient: [] };
}

/** Whether saving declines or cancels all visits of a series. */
export function callsOffSeries(form: VisitForm, { stored }: VisitContext): boolean {
  const isCalledOff = ({
    staffPartnerVisitStatus: staff,
    patientVisitStatus: patient,
  }: VisitForm) => needsStaffReason(staff) || needsPatientReason(patient);
  // Only the step into declined or canceled counts, by staff or patient. A series that was loaded
  // called off gives false, even if it is saved again.
  return isEditSeriesMode(stored) && isCalledOff(form) && !isCalledOff(stored.form);
}

/** The options of the two status selects. */
export function checkUserStatus(form: VisitForm, { stored, now }: VisitContext) {
  const offer = stored ? offerForStored(form, stored, now) : offerForNew(form);
  const status = form.staffPartnerVisitStatus;
  const wasConfirmed = stored?.form.staffPartnerVisitStatus === confirmed;
  // Here unassigned is removed and not just disabled. A visit stored as confirmed goes on hiding
  // it when the form is set to not confirmed or canceled.
  const hidesUnassigned =
    !!stored &&
    (status === confirmed || (wasConfirmed && (status === notConfirmed || status === canceled)));
  // A series is never completed as a whole.
  const staff = offer.staff.filter((one) => one !== completed || !isEditSeriesMode(stored));
  // The tables are shared constants, so each entry is copied before its disabled flag is set.
  const options = (table: readonly StatusOption[], enabled: readonly number[]): StatusOption[] =>
    table.map((entry) => ({ ...entry, disabled: !enabled.includes(entry.value) }));
  return {
    staffPartnerVisitStatusData: options(AppConstants.staffVisitStatus, staff).filter(
      ({ value }) => value !== unassigned || !hidesUnassigned,
    ),
    patientVisitStatusData: options(AppConstants.patientVisitStatus, offer.patient),
  };
}

/** The patient status that goes with the form's staff status. */
function patientStatusFor(form: VisitForm, stored: StoredVisit | undefined): number {
  const { staffPartnerVisitStatus: status, patientVisitStatus: current } = form;
  // On a new visit the patient's answer lasts only as long as the staff status is confirmed.
  if (!stored) return status === confirmed ? current : PatientStatus.notConfirmed;
  const { staffPartnerVisitStatus: storedStatus, patientVisitStatus: before } = stored.form;
  switch (status) {
    case notConfirmed:
      return PatientStatus.notConfirmed;
    case confirmed: {
      // If the staff had confirmed before, the patient's stored answer comes back. It also
      // replaces a completed that was only set along with the staff status: from not confirmed to
      // completed and then to confirmed ends at the stored answer.
      const wasAnswered = storedStatus === confirmed || storedStatus === completed;
      return wasAnswered || current === PatientStatus.completed ? before : current;
    }
    // That the staff calls a visit off is no answer of the patient's.
    case declined:
    case canceled:
      return before;
    case completed:
      return PatientStatus.completed;
    default:
      return isSubcontractedWithOrganization(form) ? PatientStatus.notConfirmed : current;
  }
}

/** Sets the staff status together with all that follows from it. */
export function staffStatusChange(
  form: VisitForm,
  status: number,
  { stored }: VisitContext,
): VisitForm {
  const next = { ...form, staffPartnerVisitStatus: status };
  // Choosing the same status again keeps the reason already typed.
  if (status !== form.staffPartnerVisitStatus) next.staffReasonForCancel = '';
  if (status === confirmed && form.requestPatientConfirmation) {
    next.confirmationBeforeStaffConfirm = '0';
  }
  // Without a time in, the date and time out belong to a completion that has been given up.
  if (status !== completed && !form.actualTimeIn) next.actualDate = next.actualTimeOut = '';
  // This needs `next`, not `form`, because patientStatusFor reads the new staff status from it.
  next.patientVisitStatus = patientStatusFor(next, stored);
  if (next.patientVisitStatus !== form.patientVisitStatus) {
    // Returning to the stored patient status brings its stored reason back; a different one starts
    // with an empty reason.
    const isStored = next.patientVisitStatus === stored?.form.patientVisitStatus;
    next.patientReasonForCancel = isStored ? stored.form.patientReasonForCancel : '';
  }
  return next;
}

/**
 * The reason is emptied even if the status stays the same.
 */
export function patientStatusChange(form: VisitForm, status: number): VisitForm {
  return { ...form, patientVisitStatus: status, patientReasonForCancel: '' };
}

/** A new visit's status follows who looks after it: a chair needs nobody's confirmation. */
export function withStatusOfStaffing(
  form: VisitForm,
  before: VisitForm,
  context: VisitContext,
): VisitForm {
  const staffing = staffingOf(form);
  if (context.stored) return form;
  // Rows of the table are compared, not people: swapping one assignee for another is no new
  // staffing.
  const isNew = staffing !== staffingOf(before);
  // A chair visit that is still unassigned is confirmed too, even if the chair was there before.
  if (staffing === 'chair' && (isNew || form.staffPartnerVisitStatus === unassigned)) {
    return staffStatusChange(form, confirmed, context);
  }
  return isNew && staffing === 'nobody' ? staffStatusChange(form, unassigned, context) : form;
}
