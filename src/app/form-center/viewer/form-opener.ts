/*
 * Brings a form onto the screen, either as a page to fill in or as its submitted answers. The
 * start method chooses the checks, and its requests run through step, which handles the busy
 * state, the retry and forms that were left meanwhile. In a browser the page sits in frames, and
 * the owner of the frame has to report through pageLoad and pageHeard, or a timer declares the
 * page failed. On a phone InAppFormHost shows the page and calls back. The end of the session
 * empties the shown state.
 */
import { Injectable, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter } from 'rxjs';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { PlatformInfo } from '../../core/device/platform-info';
import { BusyOverlay, injectBusyWork } from '../../core/state/busy-overlay';
import { SharedService } from '../../core/state/shared-service';
import { FormActivities } from '../form-activities';
import { FormChecks } from '../sending/form-checks';
import type { StructuredForm } from './details/form-details';
import { type EmbedPage, formEmbedUrl } from './embed-address';
import { FormPageClient } from './form-page-client';
import { FrameInput } from './frame-input';
import { InAppFormHost } from './in-app/in-app-form-host';
import { activityDataOf, formViewFrame, isCanceled } from './viewer-rules';
import { ViewerSession } from './viewer-session';
import type { OpenForm } from './viewer-state';

const { countTypes, formPendingStatus } = AppConstants;

/** A loaded page may take this long to lay itself out and say so. */
const settleMs = 1500;
/**
 * Counts from showing the frame to its load event, after which settleMs takes over. A silent page
 * that loads after 4 s fails at 5.5 s; one that does not load fails at 30 s.
 */
const loadTimeoutMs = 30_000;

/**
 * The id grows with each showing, so a repeated formUrl still makes a different frame. The page is
 * kept because clear builds a new address from it.
 */
interface Frame {
  id: number;
  page: EmbedPage;
  formUrl: string;
  isFormViewFrame: boolean;
}

/** Runs the checks that come before a form, then shows its page or its submitted answers. */
@Injectable()
export class FormOpener {
  private readonly activities = inject(FormActivities);
  private readonly checks = inject(FormChecks);
  private readonly client = inject(FormPageClient);
  private readonly frameInput = inject(FrameInput);
  private readonly inAppHost = inject(InAppFormHost);
  private readonly mobileView = inject(PlatformInfo).isNative;
  private readonly overlay = inject(BusyOverlay);
  private readonly session = inject(ViewerSession);
  private readonly shared = inject(SharedService);
  private readonly wait = injectBusyWork();

  private timer?: ReturnType<typeof setTimeout>;
  /**
   * A page may speak before its load event. Without this flag pageLoad would then start the settle
   * timer, and a working page with nothing more to say would count as failed.
   */
  private isPageHeard = false;
  private lastFrameId = 0;

  /** The one frame of the web, or none. */
  readonly frames = signal<readonly Frame[]>([]);
  readonly formDetails = signal<StructuredForm | undefined>(undefined);
  /** Set while a step has failed: runs it again. */
  readonly retry = signal<(() => void) | undefined>(undefined);

  constructor() {
    this.session.ended.subscribe(() => {
      // Left running, the timer would offer a retry for a form that is no longer open.
      clearTimeout(this.timer);
      this.wait.end();
      this.frames.set([]);
      this.formDetails.set(undefined);
      this.retry.set(undefined);
    });
    this.shared.messageFormCountUpdated
      .pipe(
        filter(({ countType, isPolling }) => countType === countTypes.forms && isPolling),
        takeUntilDestroyed(),
      )
      .subscribe(() => void this.showIfSubmitted());
  }

  /**
   * There are three ways in: a practitioner's own view goes straight to the page, a partner's form
   * or one with a recipient has to pass checkNewFill, and any other is first looked up for a
   * submission.
   */
  async start(open: OpenForm): Promise<void> {
    const { facing, recipient } = open.viewData;
    if (!open.harbrookFlag && facing === AppConstants.practitioner) return this.viewFormByUrl(open);
    const again = () => this.start(open);
    if (open.harbrookFlag || recipient) {
      // A false status has to become undefined, which step takes for a failure. As false it would
      // count as an answer, and no retry would be offered.
      const mayOpen = async () => (await this.checkNewFill(open)).status || undefined;
      if (await this.step(open, mayOpen, again, { asksUser: true })) await this.viewFormByUrl(open);
      return;
    }
    // The result is null when nothing was submitted, undefined after a failure or when the form
    // was left, and otherwise an id. A mere test for falsy values would open the page after a
    // failed check.
    const submissionId = await this.step(open, () => this.client.checkFormSubmitted(open), again);
    this.session.isFirstSubmission = submissionId === null;
    if (submissionId === null && isCanceled(open.form)) this.hideLoader();
    else if (submissionId === null) await this.viewFormByUrl(open);
    else if (submissionId !== undefined) await this.viewFormDetails(open, submissionId);
  }

  async viewFormByUrl(open: OpenForm): Promise<void> {
    const again = () => this.viewFormByUrl(open);
    const page = await this.step(open, () => this.client.embedPage(open), again);
    if (!page) return;
    const isFormViewFrame = formViewFrame(open, this.shared.userData()?.userId);
    if (!this.mobileView) {
      this.formDetails.set(undefined);
      this.showFrame({ page, isFormViewFrame, formUrl: formEmbedUrl(page) });
      return;
    }
    // No timer runs for the phone. A failure there repeats the whole of viewFormByUrl, which also
    // asks for a new ticket.
    this.inAppHost.open(open, page, isFormViewFrame, {
      loaded: () => this.hideLoader(),
      failed: () => this.fail(again),
    });
  }

  /**
   * Reuses the stored page and its ticket, so no request is made. Without a frame, as on a phone,
   * nothing happens.
   */
  clear(): void {
    const [frame] = this.frames();
    if (frame) this.showFrame({ ...frame, formUrl: formEmbedUrl(frame.page, true) });
  }

  pageLoad(): void {
    if (!this.isPageHeard) this.awaitPage(settleMs);
  }

  /**
   * This also takes back a failure: a page that speaks after the timer has run out removes the
   * retry.
   */
  pageHeard(): void {
    this.isPageHeard = true;
    this.retry.set(undefined);
    this.hideLoader();
  }

  /** Whoever reads a form that waits for others sees their answers once they have come. */
  private async showIfSubmitted(): Promise<void> {
    const open = this.session.open();
    const [frame] = this.frames();
    if (!frame?.isFormViewFrame || open?.formStatus !== formPendingStatus) return;
    const submissionId = await this.client.checkFormSubmitted(open, { quietly: true });
    // Clearing, a retry or the end of the session may have replaced the frame during the request,
    // so the object itself is compared.
    if (!submissionId || this.frames()[0] !== frame) return;
    this.frames.set([]);
    await this.viewFormDetails(open, submissionId);
  }

  /**
   * A partner's form takes the patient's name and the admission from the linked items. Otherwise
   * the recipient supplies the patient, and an empty patientId gives way to the userid.
   */
  private checkNewFill(open: OpenForm) {
    const { form, formId, formName } = open;
    const activityData = activityDataOf(open);
    if (open.harbrookFlag) {
      const partner = this.shared.automaticLinkedItems();
      const patientName = partner?.patient?.displayName;
      const admissionId = partner?.['admissionId'] as string | undefined;
      const request = { formId, formName, patientId: form.patientId, patientName, admissionId };
      return this.checks.checkDraftForm(request, activityData);
    }
    const { recipient } = open.viewData;
    const { selectAssociatedPatient, selectAssociatedPatientDes } = ActivityNames;
    this.activities.track(selectAssociatedPatient, selectAssociatedPatientDes, activityData);
    const request = {
      formId,
      formName,
      patientId: recipient?.patientId || recipient?.userid,
      patientName: recipient?.displayname,
      combinedId: recipient?.compainedId,
      patientAssociation: recipient?.patientAssociation,
      admissionId: form.admissionId ?? undefined,
    };
    return this.checks.checkAllowEditForm(request, activityData);
  }

  /**
   * A retry enters here again, so the activity is tracked once per attempt.
   */
  private async viewFormDetails(open: OpenForm, submissionId: number | string): Promise<void> {
    const { form, formId } = open;
    this.activities.track(ActivityNames.viewFormReport, ActivityNames.viewFormReportDes, {
      viewedUser: form.fromName,
      formName: form.formName,
      formId,
      filledBy: form.patientName,
      id: form.recipient_id,
    });
    const details = await this.step(
      open,
      () => this.client.structuredFormData(open, submissionId),
      () => this.viewFormDetails(open, submissionId),
    );
    if (!details) return;
    this.formDetails.set(details);
    this.hideLoader();
  }

  /** The answer; nothing after a failure, or when the form was left meanwhile. */
  private async step<T>(
    open: OpenForm,
    ask: () => Promise<T | undefined>,
    again: () => Promise<void>,
    { asksUser = false } = {},
  ): Promise<T | undefined> {
    this.retry.set(undefined);
    // It would lie over the question.
    if (!asksUser) this.wait.begin();
    // Nothing catches a rejection here, so ask has to report a failure as undefined.
    const answer = await ask();
    // Comes before the failure test, so that a late failure puts no retry on the form opened next.
    // After a real answer the busy state stays on until a later step calls hideLoader.
    if (this.session.open() !== open) return undefined;
    if (answer === undefined) this.fail(again);
    return answer;
  }

  private showFrame(frame: Omit<Frame, 'id'>): void {
    this.retry.set(undefined);
    this.wait.begin();
    this.isPageHeard = false;
    this.frameInput.reset();
    // A frame that comes from clear or a retry still carries its old id; the new one follows the
    // spread and wins.
    this.frames.set([{ ...frame, id: ++this.lastFrameId }]);
    this.awaitPage(loadTimeoutMs);
  }

  /** A frame hides the status of its page, so only silence tells that it has failed. */
  private awaitPage(timeoutMs: number): void {
    clearTimeout(this.timer);
    const [frame] = this.frames();
    if (frame) this.timer = setTimeout(() => this.fail(() => this.showFrame(frame)), timeoutMs);
  }

  private fail(again: () => unknown): void {
    this.hideLoader();
    this.retry.set(() => void again());
  }

  /**
   * Stopping the timer matters as much as the overlay, since a page already heard would otherwise
   * fail when its time runs out.
   */
  private hideLoader(): void {
    clearTimeout(this.timer);
    this.wait.end();
    this.overlay.endStart('partner');
  }
}
