/*
 * Takes one request from the tap on Next to the upload, with one run at a time. The page's own
 * checks come first, then, for a document with a chart owner, the server's integration check, and
 * last the upload. Every run gets its own abort signal, which is handed down to each step, so that
 * stopping reaches the request under way. When the integration check fails, the run ends and a
 * question offers to upload regardless, which starts a new run without the checks.
 */
import { Injectable, inject, signal } from '@angular/core';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { IntegrationAction } from '../../core/constants/enumerations';
import type { Id } from '../../core/helpers/ids';
import { HttpService } from '../../core/http/http-service';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CommonService } from '../../core/ui/common-service';
import { Questions } from '../../core/ui/questions';
import { TextService } from '../../core/ui/text-service';
import { FileIntake } from '../files/file-intake';
import { problemOfSending } from '../files/file-rules';
import { ChosenPeople } from '../select-document/chosen-people';
import { HeldDocument } from '../select-document/held-document';
import { PeopleChoosers } from '../select-document/people-choosers';
import { chartOwner, isUnverified } from '../select-document/person-rules';
import { RequestDraft } from '../select-document/request-draft';
import { DocumentUpload } from './document-upload';
import { UploadFailure } from './upload-failure';
import { whileStaying } from './while-staying';

/**
 * Describes both a successful answer and the error that a failed check throws, so every part is
 * optional and is read with care.
 */
interface IntegrationStatus {
  success?: boolean;
  status?: { message?: string };
}

/** What the Next button does: the page's checks, the server's, and then the upload. */
@Injectable()
export class RequestUpload {
  private readonly choosers = inject(PeopleChoosers);
  private readonly common = inject(CommonService);
  private readonly draft = inject(RequestDraft);
  private readonly failure = inject(UploadFailure);
  private readonly held = inject(HeldDocument);
  private readonly http = inject(HttpService);
  private readonly overlay = inject(BusyOverlay);
  private readonly people = inject(ChosenPeople);
  private readonly problems = inject(FileIntake);
  private readonly questions = inject(Questions);
  private readonly tenant = inject(TenantSettings);
  private readonly texts = inject(TextService);
  private readonly uploads = inject(DocumentUpload);

  /**
   * Set for the whole of a run, and the guard that keeps a second tap from starting another.
   */
  private readonly sending = signal(false);
  readonly isSending = this.sending.asReadonly();
  /** Ends when the sender goes back: nothing may be sent, and no page opened, after that. */
  private stay = new AbortController();

  next(): Promise<void> {
    return this.whileSending(async (stay) => {
      if (!this.passesChecks()) return;
      this.warnOfUnverifiedLink();
      const patient = chartOwner(this.people.data());
      if (!patient) await this.uploads.documentUpload(stay);
      else if (patient.userid) await this.checkIntegrationAndUpload(patient.userid, stay);
    });
  }

  /** Without any check. */
  upload(integration?: IntegrationStatus): Promise<void> {
    // The status is passed on to the upload, whether it came from an accepted objection or is left
    // out.
    return this.whileSending((stay) => this.uploads.documentUpload(stay, integration));
  }

  /** Gives up what is being checked or sent, and says whether anything was. */
  stop(): boolean {
    // Aborting first doesn't spoil the answer: the flag is cleared in a later microtask, so it
    // still tells whether a run was in progress.
    this.stay.abort();
    return this.sending();
  }

  private async whileSending(work: (stay: AbortSignal) => Promise<void>): Promise<void> {
    // A run that was stopped but has not settled yet still counts, so a new one is turned away
    // until then.
    if (this.sending()) return;
    this.sending.set(true);
    // An aborted signal stays aborted, so each run needs a fresh controller.
    this.stay = new AbortController();
    await work(this.stay.signal).finally(() => this.sending.set(false));
  }

  private passesChecks(): boolean {
    // Some phones leave the name field focused when a button is tapped.
    if (!this.held.checkValidInputDocumentName()) return false;
    // Asked before the file is judged, not inside the condition below, where a refused file would
    // cut the evaluation short and this check would not run.
    const isIncomplete = this.choosers.lacksSomething();
    return !this.problems.refuses(problemOfSending(this.held.galleryFile())) && !isIncomplete;
  }

  /**
   * Only a warning: the sending goes on whether or not the message is shown.
   */
  private warnOfUnverifiedLink(): void {
    const { recipient } = this.people.data();
    const isChecked =
      this.draft.enableApplessMode &&
      this.tenant.isEnableConfig(ConfigKeys.enableVerificationOfCellAndMobile) &&
      this.people.interactionMethod() === AppConstants.magicLink;
    if (isChecked && recipient && isUnverified(recipient)) {
      this.common.showMessage('VALIDATION_MESSAGES.MAGICLINK_VALIDATION');
    }
  }

  private async checkIntegrationAndUpload(patientId: Id, stay: AbortSignal): Promise<void> {
    const check = this.http.doPost<IntegrationStatus | null>({
      endpoint: ApiEndpoints.checkDocIntegrationStatus,
      extraParams: {
        patient_id: patientId,
        documentTypeId: this.draft.documentType.id,
        action: IntegrationAction.DOCUMENT_SUBMIT,
        admissionId: this.people.admissionId(),
      },
      contentType: 'form',
      payload: '',
      loader: false,
      skipErrorHandling: true,
    });
    // Three outcomes must stay apart, hence the wrapping object. No reply at all means the overlay
    // ended without the answer, a reply with an undefined status means the page was left, and a
    // null status is an empty answer from the server. Only the second ends silently.
    let reply: { status?: IntegrationStatus | null } | undefined;
    try {
      const work = whileStaying(check, stay).then((status) => ({ status }));
      reply = await this.overlay.during(work);
    } catch (error) {
      // Not waited for: the busy overlay would lie over the question.
      void this.askToContinue(error as IntegrationStatus | undefined);
      return;
    }
    // The page was left. Who only didn't wait reads that nothing was sent.
    if (reply && reply.status === undefined) return;
    // A missing reply, an empty answer and a status without success all end with the general
    // failure text.
    if (reply?.status?.success) await this.uploads.documentUpload(stay, reply.status);
    else this.common.showMessage(this.failure.markupOf());
  }

  private async askToContinue(objection: IntegrationStatus | undefined): Promise<void> {
    // This is already escaped markup, so it can stand inside the message's tags; an error without
    // a message of its own gives the general text.
    const problem = this.failure.markupOf(objection?.status?.message);
    const advice = this.texts.translate('MESSAGES.YOU_CAN_CONTINUE_ANYWAY');
    const goesOn = await this.questions.ask({
      message: `<b>${problem}</b><br><br>${advice}`,
      deed: 'BUTTONS.CONTINUE_ANYWAY',
      refusal: 'BUTTONS.GO_BACK',
    });
    // Works only because the caller did not wait for the question: its run has ended and cleared
    // the flag, otherwise this new run would be turned away.
    if (goesOn) await this.upload(objection);
  }
}
