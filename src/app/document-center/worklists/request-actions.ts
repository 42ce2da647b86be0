/*
 * Carries out resending, canceling, archiving and restoring for a row of the worklist. Each action
 * asks the user first, then runs its mutation through one shared helper that reports failures, and
 * touches the list only when a result came back. Resending replaces the row and tells the socket
 * server; the other actions take the row out of the list.
 */
import { Injectable, inject } from '@angular/core';
import { Observable, firstValueFrom } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { SocketEvents } from '../../core/constants/socket-events';
import { CancelQuestion } from '../../core/documents/cancel-question';
import { type GraphqlAnswer, GraphqlError } from '../../core/graphql/graphql-client';
import { GraphqlService } from '../../core/graphql/graphql-service';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { SocketService } from '../../core/socket/socket-service';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { Questions } from '../../core/ui/questions';
import { isForAnother } from '../../shared-ui/data-list/document-row';
import { RequestWorklist } from './request-worklist';
import { resendSystemMessage } from './resend-payload';
import type { WorklistRow } from './worklist-kinds';

/**
 * The keys are also the action sent with the mutation, so they can't be renamed for the texts
 * alone.
 */
const archiveQuestions = {
  ARCHIVE: { message: 'MESSAGES.GOING_TO_ARCHIVE_THIS_DOC', deed: 'BUTTONS.ARCHIVE' },
  RESTORE: { message: 'MESSAGES.GOING_TO_RESTORE_THIS_DOC', deed: 'BUTTONS.RESTORE' },
};

const resendQuestion = { message: 'MESSAGES.GOING_TO_RESEND_THIS_DOC', deed: 'BUTTONS.RESEND' };

/** With its people: many get the same document, and a caregiver for each of their patients. */
function nameOf(row: WorklistRow): string {
  // A document “Consent” signed by a parent for a child is named “Consent – Parent – Child”. If
  // the signer acts for nobody else, the patient is false, the filter drops it, and “Consent –
  // Parent” remains.
  const { displayLabel, signatureByUsers: signer, document } = row;
  const patient = isForAnother(row, signer.userId) && document.associatePatient;
  return [displayLabel, signer.displayName, patient].filter(Boolean).join(' – ');
}

/** What the buttons of a worklist's rows do. */
@Injectable()
export class RequestActions {
  private readonly activities = inject(ActivityService);
  private readonly cancelQuestion = inject(CancelQuestion);
  private readonly common = inject(CommonService);
  private readonly failures = inject(Failures);
  private readonly graphql = inject(GraphqlService);
  private readonly worklist = inject(RequestWorklist);
  private readonly questions = inject(Questions);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);

  private readonly list = this.worklist.paged;

  async doResend(row: WorklistRow): Promise<void> {
    const params = { name: nameOf(row) };
    if (!(await this.questions.ask({ ...resendQuestion, params }))) return;
    const reply = await this.change<{ createdOn: number }>(
      row.id,
      this.graphql.resendSignatureDocument(Number(row.id)),
    );
    // Looked up again, since the list may have changed during the question and the request. The
    // copy is made from the row as it is now, so newer values are not overwritten by those of the
    // row that was clicked.
    const listed = this.list.find(row.id);
    if (!reply || !listed) return;
    const resent = { ...listed, createdOn: reply.createdOn };
    this.list.replace(resent);
    this.common.showToast({ message: 'SUCCESS_MESSAGES.RESEND_DOCUMENT_SUCCESS' });
    this.socket.emitEvent(
      SocketEvents.obtainSignResendPollingToServer,
      resendSystemMessage(resent),
    );
  }

  readonly doCancel = oneAtATime(async (row: WorklistRow) => {
    const { id, displayLabel, signatureStatus } = row;
    const reason = await this.cancelQuestion.cancelDocumentOrForm('DOCUMENTS', nameOf(row));
    // Compared with false strictly: an empty reason is still a confirmed cancellation.
    if (reason === false) return;
    if (!(await this.change(id, this.graphql.cancelSignatureDocumentTenant(Number(id), reason))))
      return;
    // The row goes only after the server has confirmed; the log entry below uses the values taken
    // from it at the start.
    this.list.remove(id);
    this.common.showToast({ message: 'SUCCESS_MESSAGES.CANCEL_DOCUMENT_SUCCESS' });
    const { displayName, userId } = this.shared.userData() ?? {};
    this.activities.trackActivity({
      type: ActivityNames.signatureRequest,
      name: ActivityNames.signatureCancel,
      linkageId: id,
      des: {
        data: { displayName, userId, document: displayLabel, status: signatureStatus },
        desConstant: ActivityNames.signatureCancelDes,
      },
    });
  });

  async doArchive({ id }: WorklistRow, action: keyof typeof archiveQuestions): Promise<void> {
    if (!(await this.questions.ask(archiveQuestions[action]))) return;
    // Zero is sent when the user has no cross-tenant id.
    const crossTenantId = Number(this.shared.userData()?.crossTenantId ?? 0);
    const request = this.graphql.archiveSignatureDocumentTenant(Number(id), crossTenantId, action);
    // Restoring removes the row as well, because a restored document no longer belongs in the list
    // it was restored from.
    if (await this.change(id, request)) this.list.remove(id);
  }

  /** The result of a mutation, or nothing after a failure, of which the user has been told. */
  private async change<Result>(
    id: number,
    mutation: Observable<GraphqlAnswer<unknown>>,
  ): Promise<Result | undefined> {
    try {
      const { data } = await firstValueFrom(mutation);
      // Each mutation answers under its own field name, so the first value is taken whatever its
      // key: { anyName: { createdOn: 5 } } gives { createdOn: 5 }. A null there counts as a
      // failure and is reported below.
      const [result] = Object.values(data as Record<string, Result | null>);
      if (!result) this.failures.show();
      return result ?? undefined;
    } catch (error) {
      // An answer with GraphQL errors shows the first one's message and has the row renewed,
      // without waiting for that. Anything else, such as a lost connection, leaves the row as it
      // is.
      if (error instanceof GraphqlError) {
        this.failures.show(error.errors[0]?.message);
        void this.worklist.renew(id);
      } else {
        this.failures.tell(error);
      }
      return undefined;
    }
  }
}
