/*
 * Prepares a submission for display: who may edit it, the facts above the answers, and the answers
 * that hold a value. The facts draw on two records, the form from the viewer's list and the
 * entries in the structured details, and the facing decides which names are shown. Missing entries
 * or results lead to empty texts or an empty list, not to an error.
 */
import { AppConstants } from '../../../core/constants/app-constants';
import { isPresent } from '../../../core/helpers/blank';
import { formatCalendarDay, formatDate } from '../../../core/helpers/dates';
import type { Fact } from '../../../shared-ui/fact-list/fact-list-component';
import { plainText } from '../../../core/helpers/plain-text';
import { isCanceled, isSame } from '../viewer-rules';
import type { OpenForm, ViewedForm } from '../viewer-state';

const { dateFormat, formElementTypes, practitionerFacingValue, staffFacingValue } = AppConstants;

export interface StructuredField {
  element_type?: string;
  /** Markup, like the value. */
  label?: string;
  value?: string | number | null;
  singpad_img_src?: string;
}

/** A submission as the main API tells it. */
export interface StructuredForm {
  entries?: {
    createdUser?: string;
    createdUserLastname?: string;
    facing_new?: number | string;
    patientName?: string;
    pat_dob?: string;
    mrn?: string;
    assosiatePatient?: string;
    caregiver_displayname?: string;
    admissionName?: string;
  } | null;
  patientAssociation?: string;
  structuredFormResult?: readonly (StructuredField | null)[];
}

/**
 * The editor has to be the sender of a staff form, or the recipient of another one. A canceled
 * form cannot be edited, whoever asks.
 */
export function mayEditSubmission(form: ViewedForm, userId: unknown): boolean {
  const isForStaff = isSame(form.staff_facing, AppConstants.checkWorkFlow.staffFacing);
  return (
    !isCanceled(form) &&
    isSame(form.allowEdit, AppConstants.allowEditValue) &&
    isSame(isForStaff ? form.fromId : form.recipient_id, userId)
  );
}

/** The lines above the answers. */
export function formInfoLines(
  open: OpenForm,
  { entries, patientAssociation }: StructuredForm,
  hasAdmissions: boolean,
): Fact[] {
  const { form } = open;
  const info = entries ?? {};
  const { createdUser, caregiver_displayname, admissionName } = info;
  // For a practitioner form the patient's name comes in caregiver_displayname, and it counts only
  // when patientAssociation is 'true' and the name differs from the sender's. Other forms need a
  // patientName, and a staff form whose associated patient equals its sender counts as having
  // none.
  const isForPractitioner = isSame(info.facing_new, practitionerFacingValue);
  // A form without a patient names its sender in the patient's place.
  const hasPatient = isForPractitioner
    ? patientAssociation === 'true' && caregiver_displayname !== createdUser
    : isPresent(info.patientName) &&
      !(isSame(info.facing_new, staffFacingValue) && info.assosiatePatient === createdUser);
  // Both records have to say practitioner before a filler is named.
  const hasFiller = isForPractitioner && isSame(form.staff_facing, practitionerFacingValue);
  const time = submittedAt(open);
  // The stamp counts seconds and Date takes milliseconds: 1700000000 becomes 1700000000000.
  // Without a stamp the line stays, with an empty value.
  const day = time && formatDate(new Date(Number(time) * 1000), dateFormat.mmmmdy);
  // The order here is the order of the facts returned; a line whose condition is false drops out
  // with its label.
  const lines: [isShown: boolean, label: string, value: unknown][] = [
    [true, 'LABELS.SENT_BY', createdUser],
    [
      hasPatient,
      'LABELS.PATIENT_NAME',
      isForPractitioner ? caregiver_displayname : info.patientName,
    ],
    [hasPatient && hasAdmissions && isPresent(admissionName), 'LABELS.ADMISSION', admissionName],
    [hasPatient, 'LABELS.DOB', formatCalendarDay(info.pat_dob, dateFormat.mmddyyyy)],
    [hasPatient, 'LABELS.MRN', info.mrn || '-'],
    [hasFiller, 'LABELS.FILLED_BY', [form.patientFirstname, form.patientLastname].join(' ')],
    [true, 'LABELS.FORM_NAME', textOf(form.formName)],
    [true, 'LABELS.SUBMITTED_ON', day],
  ];
  return lines
    .filter(([isShown]) => isShown)
    .map(([, label, value]) => ({ label, value: String(value ?? '') }));
}

/** The answers of a form that waited for them when its list was loaded have come in since then. */
function submittedAt({ form, formStatus }: OpenForm) {
  // Equal stamps on a form listed as pending mean that the list knows no later change, so the
  // current time is taken, in seconds like the stamps.
  const isNews =
    formStatus === AppConstants.formPendingStatus && isSame(form.updatedtimestamp, form.sent);
  return isNews ? Date.now() / 1000 : (form.updatedtimestamp ?? form.sent);
}

/** The fields that have a value. A plain answer has its text, the other kinds keep their markup. */
export function answeredFields({ structuredFormResult }: StructuredForm) {
  // Widened to unknown so that includes accepts a kind that is undefined; such a field counts as
  // plain.
  const markupKinds: unknown[] = Object.values(formElementTypes);
  return (structuredFormResult ?? [])
    .filter((field) => field !== null)
    .map(({ element_type: kind, label, value, singpad_img_src }) => {
      const isPlain = !markupKinds.includes(kind);
      // Emptiness is judged on this text, so the number 0 stays as '0', while null and undefined
      // become '' and are filtered out.
      const shown = isPlain ? textOf(value) : String(value ?? '');
      return { kind, label, isPlain, value: shown, singpad_img_src };
    })
    .filter(({ value }) => value !== '');
}

function textOf(markup: unknown): string {
  return plainText(String(markup ?? ''));
}
