/*
 * Derives what the viewer needs from a form's record, without state or side effects. The
 * navigation state is first turned into an OpenForm, which settles the id, name and send mode
 * once; the other rules read that or the raw row. Rows come from several sources that name the
 * same thing differently, so much of the work is choosing the right field. Two statuses must be
 * kept apart: the row's own, which marks a draft, and that of the worklist from which the form was
 * opened.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { RoutePaths } from '../../core/constants/route-paths';
import { isPresent } from '../../core/helpers/blank';
import { isConfigTrue } from '../../core/helpers/config-flag';
import { formatCalendarDay } from '../../core/helpers/dates';
import type { DateInput } from '../../core/helpers/read-date';
import type { OpenForm, ViewData, ViewedForm, ViewerState } from './viewer-state';

const { appless, mobileapp, formDraftStatus, formPendingStatus } = AppConstants;

/**
 * Makes 34 and '34' equal. The check for presence comes first because two missing values would
 * otherwise match as the text 'undefined'.
 */
export function isSame(a: unknown, b: unknown): boolean {
  return isPresent(a) && String(a) === String(b);
}

export function openFormOf(
  { viewData, formStatus }: ViewerState,
  context: { hasApplessModel: boolean; harbrookFlag: boolean },
): OpenForm {
  const { form, facing } = viewData;
  // A `facing` means a form chosen for sending, and it outranks the status. The blank defaults
  // replace undefined only, not null.
  const [formId = '', formName = ''] = facing
    ? [form.id, form.name]
    : formStatus === formDraftStatus
      ? [form.formid, form.form_name]
      : [form.formId, form.formName];
  const formSendMode = isAppless(viewData, context.hasApplessModel) ? appless : mobileapp;
  const { harbrookFlag } = context;
  return { viewData, formStatus, form, formId, formName, formSendMode, harbrookFlag };
}

/**
 * The first rule that applies wins: the channel, if the tenant has the model, then the row's own
 * mark, then the recipient's account. The row's channel outranks that of the view data, which is
 * read only if the row's is empty.
 */
function isAppless({ form, recipient, interactionChannel }: ViewData, hasModel: boolean): boolean {
  if (hasModel && (form.interactionChannel || interactionChannel) === appless) return true;
  if (isSame(form.appless_mode, AppConstants.configTrue)) return true;
  if (!recipient) return false;
  // A caregiver is the row itself, not one of its contacts.
  if (!form.alternateSelectedId || form.alternateSelectedId === recipient.compainedId) {
    const { passwordStatus, password, mobVerificationStatus, emailVerificationStatus } = recipient;
    // Appless needs an account without a password whose phone and mail address are both verified;
    // one missing verification is enough for 'mobileapp'.
    return (
      ![passwordStatus, password].some(isConfigTrue) &&
      [mobVerificationStatus, emailVerificationStatus].every(isConfigTrue)
    );
  }
  // For '7--1' the contact with user id 7 is looked up. It must be virtual and without a password,
  // and an id that does not split into exactly two parts never counts as appless.
  const ids = form.alternateSelectedId.split('--');
  const contact = recipient.alternateContacts?.find(({ userId }) => isSame(userId, ids[0]));
  return ids.length === 2 && !isConfigTrue(contact?.password) && isConfigTrue(contact?.isVirtual);
}

/** Drafts name their people and their sending otherwise than the other rows do. */
export function isDraftRecord(form: ViewedForm): boolean {
  return form.formStatus === AppConstants.formStatusDraft;
}

export function sentIdOf(form: ViewedForm) {
  return isDraftRecord(form) ? form.sent_id : form.sentId;
}

/**
 * Gives drafts and other rows the same keys: a draft's recipient is read from `recepient_id` and
 * its sender from `from_id`.
 */
export function submittedCheckOf({ form, formId }: OpenForm) {
  const isDraft = isDraftRecord(form);
  return {
    caregiver_userid: form.caregiver_userid,
    recipient_id: isDraft ? form.recepient_id : form.recipient_id,
    formId,
    sentId: sentIdOf(form),
    form_submission_id: form.form_submission_id,
    created_on: form.created_on ?? '',
    fromId: isDraft ? form.from_id : form.fromId,
  };
}

/** `admin_archived` is 1 for a form that an administrator has archived. */
export function isCanceled({ admin_archived }: ViewedForm): boolean {
  return isSame(admin_archived, 2);
}

/** Whether the user may only read the form. */
export function formViewFrame(open: OpenForm, userId: unknown): boolean {
  const { form, formStatus, formSendMode, viewData } = open;
  const isPending = formStatus === formPendingStatus;
  const isSender = isSame(form.fromId, userId);
  const isRecipient = isSame(form.recipient_id, userId);
  // One true condition is enough to fill the form. The sender of a pending patient form needs
  // `allowEdit`, but the recipient does not. A chosen form has `facing` and may lack `fromId`;
  // nobody then counts as its sender, so it can be filled.
  const mayFill =
    (isSame(form.allowEdit, AppConstants.allowEditValue) && isPending && isSender) ||
    formStatus === formDraftStatus ||
    (isSame(form.recipient_grp_id, AppConstants.patientGroupId) && isRecipient) ||
    (!isSender && (!!viewData.facing || formSendMode === appless)) ||
    (isForPractitioner(form) && isPending && isRecipient);
  return !mayFill;
}

function isForPractitioner(form: ViewedForm): boolean {
  return isSame(form.staff_facing, AppConstants.practitionerFacingValue);
}

/** The worklist to which a submission leads. */
export function returnPathOf({ form, formStatus }: OpenForm): string {
  // Asked first, so that a draft returns to the drafts whatever worklist status came with it.
  if (isDraftRecord(form)) return RoutePaths.draftForms;
  return formStatus === formPendingStatus && !isForPractitioner(form)
    ? RoutePaths.pendingForms
    : RoutePaths.completedForms;
}

export function activityDataOf({ viewData: { recipient }, form, formId, formName }: OpenForm) {
  return {
    recipientName: recipient ? recipient.displayname : form.patientName,
    recipientId: recipient ? recipient.userid : form.patient_id,
    formName,
    formId,
  };
}

export function isUserTagSelected({ recipient }: ViewData): boolean {
  // An id such as 'tag-12' is a user tag. If both spellings are missing, the text is 'undefined'
  // and the answer is false.
  return String(recipient?.userid || recipient?.userId).startsWith('tag-');
}

/**
 * What stands over the form's page. On phones the page is without its head, which tells those who act
 * for several patients whom it is about.
 */
export function linesAbout({ viewData, form }: OpenForm, isHeadHidden = false) {
  // An `associated_user_id` of 0, '0' or undefined names no other patient, so on phones the line
  // is left out unless the row is a draft.
  const namesPatient = isDraftRecord(form) || (isHeadHidden && !!Number(form.associated_user_id));
  return [
    { label: 'GENERAL.ASSOCIATED_PATIENT', text: associatedPatientName(viewData) },
    {
      label: 'LABELS.PATIENT_NAME',
      text:
        namesPatient &&
        withBirthDate(
          form.patientDisplayName?.trim() || form.patientName,
          form.caregiver_dob || form.patientDOB,
        ),
    },
    { label: 'LABELS.COMPLETED_FORMS_RECIPIENTS', text: form.completedFormRecipients },
    { label: 'LABELS.MESSAGE', text: form.message },
  ].flatMap(({ label, text }) => (text ? [{ label, text }] : []));
}

function associatedPatientName({ recipient, associatedPatient, facing }: ViewData) {
  if (!recipient?.patientAssociation || facing === AppConstants.patientValue) return undefined;
  // A form for a practitioner has its patient apart from the recipient; in the remaining cases the
  // recipient is the patient.
  const patient = facing === AppConstants.practitioner ? associatedPatient : recipient;
  return withBirthDate(patient?.displayname, patient?.dob);
}

/** Whoever writes about a patient must see that it is not another of the same name. */
function withBirthDate(name: string | null | undefined, born: DateInput): string {
  // Gives 'Max Chen – 02/29/2020', or the one part that is known without the dash. With neither it
  // gives '', which `linesAbout` drops.
  return [name, formatCalendarDay(born)].filter(Boolean).join(' – ');
}
