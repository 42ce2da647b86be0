/*
 * Turns an open form into the payload that sends it to one recipient, and tells which forms are
 * sent after filling. The recipient comes from the sending flow if there is a `facing`, and from
 * the row's own fields otherwise. Optional parts are spread in by condition, so their keys are
 * absent, not blank, when they do not apply.
 */
import { AppConstants } from '../../core/constants/app-constants';
import type { SendFormPayload } from '../sending/form-sender';
import { isUserTagSelected } from './viewer-rules';
import type { OpenForm } from './viewer-state';

const { patientValue, practitioner } = AppConstants;

/** Whether the form goes to a recipient once the user has filled it. */
export function isSentAfterFilling({ viewData: { facing }, form }: OpenForm): boolean {
  return facing === practitioner || facing === patientValue || !!form.tag_meta;
}

export function sendRecordOf(
  { viewData, form, formId, formStatus, formSendMode }: OpenForm,
  hasApplessModel: boolean,
  formSubmissionId: number | string = 0,
): SendFormPayload {
  const { facing, recipient, associatedPatient, practitionerId } = viewData;
  const hasPractitioner = Number(form.practitioner_id) > 0;
  // A `practitioner_id` of '12' is enough without a `facing`. A missing one becomes NaN, which is
  // not above 0, so `facing` then decides.
  const isForPractitioner = hasPractitioner || (!!facing && facing !== patientValue);
  // Without a patient the chooser names the user as `recipient`, and the practitioner apart.
  const [recipientId = '', patientId] = facing
    ? [practitionerId ?? recipient?.userid, associatedPatient?.userid]
    : [hasPractitioner ? form.practitioner_id : form.recepient_id, form.patient_associated_id];
  const isDraft = formStatus === AppConstants.formDraftStatus;
  // `recipients` has exactly one entry, '' if no recipient is known; SendCompletion reads that
  // first entry.
  return {
    form_id: formId,
    recipients: [recipientId],
    tagRecipients: isUserTagSelected(viewData) || '',
    formSubmissionId,
    ...(isForPractitioner && {
      practitioner: 1,
      practitionerAssociatePatient: patientId ? [patientId] : [],
    }),
    ...((isForPractitioner || hasApplessModel) && {
      formSendMode,
      applessMode: formSendMode === AppConstants.appless ? 1 : 0,
    }),
    ...(isDraft && form.practitioner_id !== 0 && { savedDraftID: form.form_submission_id ?? 0 }),
  };
}
