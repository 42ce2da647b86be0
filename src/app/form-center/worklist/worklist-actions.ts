/*
 * Cancels, archives, restores or deletes a form from its worklist row. Each public method asks the
 * user first, then sends the request, and resolves to true only if the server's answer counts as
 * success, so the caller can drop the row on true and keep it on false. Archive and restore share
 * `move`, which is driven by the `moves` table; cancelling has its own request, answer format and
 * activity log. Requests go through `Failures.answerOf`, and an undefined result gets no further
 * message here.
 */
import { Service, inject } from '@angular/core';
import { ActivityNames } from '../../core/constants/activity-names';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { CancelQuestion } from '../../core/documents/cancel-question';
import { isPresent } from '../../core/helpers/blank';
import { isConfigTrue } from '../../core/helpers/config-flag';
import type { Id } from '../../core/helpers/ids';
import { HttpService } from '../../core/http/http-service';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { Questions } from '../../core/ui/questions';
import { TextService } from '../../core/ui/text-service';
import { FormActivities } from '../form-activities';
import { formNameMarkup, formWithPatient } from '../form-name';
import type { FormWorklistItem } from './form-worklist-item';

export interface FormCancelRequest {
  form_id: Id;
  form_name: string;
  sent_id: Id;
  recipient_id: Id;
  id: Id;
  form_submission_id?: Id | null;
  cancel_reason?: string;
}

interface CancelAnswer {
  response?: { success?: unknown; message?: string; data?: Partial<FormCancelRequest> }[];
}

/**
 * The question, the endpoint and the extra body fields must fit each other, so a move is passed on
 * as one entry. `as const` keeps the keys and texts as literal types.
 */
const moves = {
  archive: {
    endpoint: ApiEndpoints.deleteSentForm,
    question: { message: 'MESSAGES.GOING_TO_ARCHIVE_THIS_FORM', deed: 'BUTTONS.ARCHIVE' },
    fields: {},
  },
  restore: {
    endpoint: ApiEndpoints.restoreSentForm,
    question: { message: 'MESSAGES.GOING_TO_RESTORE_THIS_FORM', deed: 'BUTTONS.RESTORE' },
    fields: { archiveing: 1 },
  },
} as const;

/** What takes a form off its worklist. Each action asks first, and answers whether the form has gone. */
@Service()
export class WorklistActions {
  private readonly activities = inject(FormActivities);
  private readonly cancelQuestion = inject(CancelQuestion);
  private readonly common = inject(CommonService);
  private readonly failure = inject(Failures);
  private readonly http = inject(HttpService);
  private readonly questions = inject(Questions);
  private readonly texts = inject(TextService);

  async doCancel(row: FormWorklistItem, formType: string): Promise<boolean> {
    // The part before the first hyphen, in capitals: 'abc-def' would give 'ABC', and a type
    // without a hyphen is taken whole.
    const tab = formType.split('-')[0].toUpperCase();
    const name = formWithPatient(row);
    const reason = await this.cancelQuestion.cancelDocumentOrForm('FORMS', name, tab);
    // Compared with false, not tested for truth: an empty reason is still a confirmed
    // cancellation.
    return reason !== false && this.processCancellation(row, reason);
  }

  async doArchive(row: FormWorklistItem): Promise<boolean> {
    if (!(await this.move(row, moves.archive))) return false;
    const archived = this.texts.translate('SUCCESS_MESSAGES.SUCCESSFULLY_ARCHIVED_ITEM');
    this.common.showMessage(`${archived} - ${formNameMarkup(row.formName)}`, { isFailure: false });
    return true;
  }

  /**
   * Shows no message of its own on success, unlike `doArchive`.
   */
  doRestore(row: FormWorklistItem): Promise<boolean> {
    return this.move(row, moves.restore);
  }

  async doDeleteDraft(row: FormWorklistItem): Promise<boolean> {
    const isSure = await this.questions.ask({
      message: 'MESSAGES.GOING_TO_CANCEL_THIS_DRAFT',
      params: { name: formWithPatient(row) },
      deed: 'BUTTONS.DELETE',
    });
    if (!isSure) return false;
    // The whole row is posted. The fields after the spread replace the row's, so
    // `caregiver_userid` goes out as null even when the row has one.
    const answer = await this.post(ApiEndpoints.deleteDraftForm, {
      ...row,
      createdUserName: row.fromUsername,
      caregiver_userid: null,
      archiveing: 1,
    });
    // Being present is enough here; unlike in `move`, no status is read. An answer that is there
    // but blank, such as null, gets the general failure message.
    if (isPresent(answer)) return true;
    if (answer !== undefined) this.failure.show();
    return false;
  }

  private async processCancellation(row: FormWorklistItem, reason: string): Promise<boolean> {
    // An empty `reason` is falsy and spreads to nothing, so `cancel_reason` is then left out of
    // the request.
    const request: FormCancelRequest = {
      form_id: row.formId,
      form_name: row.form_name,
      sent_id: row.sentId,
      recipient_id: row.recipient_id,
      id: row.id,
      form_submission_id: row.form_submission_id,
      ...(reason && { cancel_reason: reason }),
    };
    const answer = await this.failure.answerOf(
      this.http.doPut<CancelAnswer>({ endpoint: ApiEndpoints.cancelForm, payload: [request] }),
    );
    if (!answer) return false;

    // The payload is a list with one request, so only the first result matters. Without one,
    // `result` is undefined and the cancellation counts as failed.
    const [result] = answer.response ?? [];
    const isCancelled = isConfigTrue(result?.success);
    // Fields that the server sends back win over those of the request, which fill in whatever it
    // leaves out. The log and the message therefore have values even when `data` is missing.
    const { form_name, form_id, sent_id, recipient_id } = { ...request, ...result?.data };
    // Logged for success and refusal alike, before the method branches. A request without an
    // answer has returned above and is not logged.
    this.activities.track(
      ActivityNames.cancelPendingForm,
      isCancelled ? ActivityNames.cancelPendingFormDes : ActivityNames.cancelPendingFormFailDes,
      { formName: form_name, formId: form_id, sentId: sent_id, recipientId: recipient_id },
      ActivityNames.structuredForms,
    );
    if (!isCancelled) {
      this.failure.show(result?.message);
      return false;
    }
    this.common.showMessage('SUCCESS_MESSAGES.FORM_HAS_BEEN_CANCELLED_SUCCESSFULLY', {
      params: { form: formNameMarkup(form_name) },
    });
    return true;
  }

  private async move(
    row: FormWorklistItem,
    { endpoint, question, fields }: (typeof moves)[keyof typeof moves],
  ): Promise<boolean> {
    if (!(await this.questions.ask(question))) return false;
    const answer = await this.post(endpoint, { ...row, ...fields });
    // Converted first, so a status that comes as a string matches too.
    if (Number(answer?.status) === AppConstants.successStatus) return true;
    // An answer with another status is a refusal, shown with the server's own text if it gave one.
    if (answer !== undefined) this.failure.show(answer.error);
    return false;
  }

  private post(endpoint: string, payload: object) {
    return this.failure.answerOf(
      this.http.doPost<{ status?: Id; error?: string }>({ endpoint, payload, contentType: 'form' }),
    );
  }
}
