/*
 * Asks the server in two steps whether a form is already pending or kept as a draft, and lets the
 * user choose between going there and starting anew. The pending check comes first and continues
 * with the draft check unless it failed or the user did not choose to go on. Both share one
 * dialog, whose three results matter: true opens the worklist, false continues, and undefined
 * stops without going anywhere. Callers may proceed only when the status is true.
 */
import { Service, inject } from '@angular/core';
import { map } from 'rxjs';
import { ActivityNames } from '../../core/constants/activity-names';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { RoutePaths } from '../../core/constants/route-paths';
import { isPresent } from '../../core/helpers/blank';
import { isConfigTrue } from '../../core/helpers/config-flag';
import { escapeHtml } from '../../core/helpers/escape-html';
import type { Id } from '../../core/helpers/ids';
import { HttpService } from '../../core/http/http-service';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { Questions } from '../../core/ui/questions';
import { TextService } from '../../core/ui/text-service';
import { type ActivityData, FormActivities } from '../form-activities';
import { formNameMarkup } from '../form-name';
import type { WorklistState } from '../worklist/worklist-tabs';

export interface FormCheckRequest {
  formId: Id;
  /** The patient, or the user who fills a form that has none. */
  patientId?: Id;
  /** Of a caregiver or contact and the patient; drafts are kept under it. */
  combinedId?: string;
  formName?: string;
  /** Empty when the form is not for a patient. */
  patientName?: string;
  /**
   * Affects only the wording of the draft question. The pending question goes by patientName
   * instead.
   */
  patientAssociation?: boolean;
  admissionId?: Id;
}

/** False when the check failed or the user went to a worklist instead. */
export interface FormCheck {
  status: boolean;
}

/**
 * Both fields are optional because an empty answer is replaced by an empty object.
 */
interface AllowEditAnswer {
  ALLOWEDIT?: unknown;
  FROMID?: Id;
}

/** The form may be older than what the list shows by itself. */
const unfiltered: WorklistState = { showsAll: true };

/** Keeps staff from starting a form anew that they have pending or as a draft already. */
@Service()
export class FormChecks {
  private readonly activities = inject(FormActivities);
  private readonly common = inject(CommonService);
  private readonly failure = inject(Failures);
  private readonly http = inject(HttpService);
  private readonly questions = inject(Questions);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);

  /** Goes on with the draft check. */
  async checkAllowEditForm(
    request: FormCheckRequest,
    activityData: ActivityData,
  ): Promise<FormCheck> {
    const { formId, patientId, admissionId } = request;
    const answer = await this.failure.answerOf(
      this.http
        .doPost<AllowEditAnswer | null>({
          endpoint: ApiEndpoints.checkAllowEditForm,
          payload: { formid: formId, patientid: patientId, admissionId },
        })
        // An empty answer means that nothing is pending.
        .pipe(map((found) => found || {})),
    );
    // The form counts only if this user sent it. Ids may arrive as text, so '34' and 34 both
    // become 34 and match. A missing id becomes NaN, which equals nothing, so without user data no
    // form is taken for the user's own.
    const isOwnPending =
      isConfigTrue(answer?.ALLOWEDIT) &&
      Number(answer?.FROMID) === Number(this.shared.userData()?.userId);
    // A missing answer here means failure, since an empty one was turned into an object above. The
    // order matters: the question is put only for the user's own pending form, and a true result
    // ends the check before drafts are looked up.
    if (!answer || (isOwnPending && (await this.goesToPending(request, activityData)))) {
      return { status: false };
    }
    return this.checkDraftForm(request, activityData);
  }

  /**
   * Also usable by itself, without the pending check. An empty combinedId falls back to patientId,
   * so a form without a caregiver or contact is looked up under the patient.
   */
  async checkDraftForm(request: FormCheckRequest, activityData: ActivityData): Promise<FormCheck> {
    const { formId, patientId, combinedId, admissionId } = request;
    const answer = await this.failure.answerOf(
      this.http.doPost<{ nodrafts?: unknown }>({
        endpoint: ApiEndpoints.checkDraftForm,
        payload: { formid: formId, patientid: combinedId || patientId, admissionId },
      }),
    );
    if (!answer) return { status: false };
    // Automatically linked items let the form go on without a question, even if the server reports
    // a draft.
    if (isConfigTrue(answer.nodrafts) || isPresent(this.shared.automaticLinkedItems())) {
      return { status: true };
    }

    const message = request.patientAssociation
      ? 'MESSAGES.DRAFT_FORM_EXISTS_PATIENT'
      : 'MESSAGES.DRAFT_EXISTS_FOR_USER';
    const leaves = await this.offerWorklist(message, 'BUTTONS.GO_TO_DRAFTS', request);
    // Closing the question is neither choice: nothing is tracked, no page opens and the form does
    // not start.
    if (leaves === undefined) return { status: false };
    // The name serves as key for both the activity and its description. Choosing to continue, for
    // instance, reads patientFormAlreadyDraftContinue and patientFormAlreadyDraftContinueDes from
    // ActivityNames.
    const name = leaves ? 'patientFormAlreadyDraft' : 'patientFormAlreadyDraftContinue';
    this.activities.track(ActivityNames[name], ActivityNames[`${name}Des`], activityData);
    if (leaves) this.common.redirectToPage(RoutePaths.draftForms, unfiltered);
    return { status: !leaves };
  }

  /** Also when nobody has chosen to go on. */
  private async goesToPending(request: FormCheckRequest, data: ActivityData): Promise<boolean> {
    // The literal types are needed so that the keys put together below, with Continue and Des
    // added, still type-check against ActivityNames.
    const [message, pending] = request.patientName
      ? (['MESSAGES.PENDING_FORM_EXISTS_PATIENT', 'formAlreadyPending'] as const)
      : (['MESSAGES.PENDING_FORM_EXISTS', 'patientFormAlreadyPending'] as const);
    const leaves = await this.offerWorklist(message, 'BUTTONS.GO_TO_PENDING', request);
    // True makes the caller stop with a false status, so a closed question does not lead on to the
    // draft check.
    if (leaves === undefined) return true;
    const name = leaves ? pending : (`${pending}Continue` as const);
    this.activities.track(ActivityNames[name], ActivityNames[`${name}Des`], data);
    if (leaves) this.common.redirectToPage(RoutePaths.pendingForms, unfiltered);
    return leaves;
  }

  /**
   * Resolves to true for the worklist, false for continuing and undefined when the question closes
   * without an answer. Callers must compare with undefined before they test for truth, or closing
   * would count as continuing.
   */
  private offerWorklist(
    message: string,
    goThere: string,
    { formName = '', patientName = '' }: FormCheckRequest,
  ): Promise<boolean | undefined> {
    // The message is built with markup around the form's name, so the patient's name is escaped to
    // appear as plain text. Missing names become empty texts.
    return this.questions.ask({
      message: this.texts.translate(message, {
        formName: formNameMarkup(formName),
        patientName: escapeHtml(patientName),
      }),
      choices: [
        { text: 'BUTTONS.CONTINUE', answer: false, cssClass: 'alert-cancel' },
        { text: goThere, answer: true },
      ],
    });
  }
}
