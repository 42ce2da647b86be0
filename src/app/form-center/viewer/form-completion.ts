/*
 * Reacts to what the socket reports about the open form: submitted answers, a saved draft, the
 * result of sending it on. The listen method ties its subscriptions to one OpenForm and to the end
 * of the session. Activity reports, submission reports and the check after a reconnect meet in
 * onSubmitted, which places the message and redirects; a submission report for a partner's form
 * goes to onPartnerSubmitted instead. Most events first have to pass isSubmittedHere, which relies
 * on what FrameInput knows of this window.
 */
import { Injectable, inject } from '@angular/core';
import { delayWhen, filter, of, takeUntil, timer } from 'rxjs';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { SocketEvents } from '../../core/constants/socket-events';
import { PlatformInfo } from '../../core/device/platform-info';
import { InAppForm } from '../../core/session/in-app-form';
import type { ServerEvent } from '../../core/socket/socket-protocol';
import { SocketService } from '../../core/socket/socket-service';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CommonService } from '../../core/ui/common-service';
import { TextService } from '../../core/ui/text-service';
import { FormActivities } from '../form-activities';
import { formNameMarkup } from '../form-name';
import { FormPageClient } from './form-page-client';
import { FrameInput } from './frame-input';
import { InAppFormHost } from './in-app/in-app-form-host';
import { SendCompletion } from './send-completion';
import { isSentAfterFilling } from './send-record';
import { activityDataOf, isDraftRecord } from './viewer-rules';
import { ViewerSession } from './viewer-session';
import type { OpenForm } from './viewer-state';
import type { SubmittedForm } from './viewer.events';

/** A busy browser hands a frame's message over this late. */
const frameMessageMs = 1000;

/** Follows what the servers report of the open form. */
@Injectable()
export class FormCompletion {
  private readonly activities = inject(FormActivities);
  private readonly client = inject(FormPageClient);
  private readonly common = inject(CommonService);
  private readonly frameInput = inject(FrameInput);
  private readonly inAppForm = inject(InAppForm);
  private readonly inAppHost = inject(InAppFormHost);
  private readonly isPhone = inject(PlatformInfo).isNative;
  private readonly sending = inject(SendCompletion);
  private readonly session = inject(ViewerSession);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);
  private readonly texts = inject(TextService);

  listen(open: OpenForm): void {
    const on = <Name extends ServerEvent>(name: Name) =>
      this.socket.subscribeEvent(name).pipe(takeUntil(this.session.ended));
    // With an event at 0 ms and the frame's message at 300 ms, the event goes on at 1000 ms, when
    // the filter asks again; without that message it is dropped. The second takeUntil is needed
    // because delayWhen still releases a waiting event after its source has completed.
    const onOwn = <Name extends ServerEvent>(name: Name) =>
      on(name).pipe(
        // The page says that it submits before it does, but by another way than the servers' event.
        delayWhen(() => (this.isSubmittedHere() ? of(true) : timer(frameMessageMs))),
        filter(() => this.isSubmittedHere()),
        takeUntil(this.session.ended),
      );
    if (isSentAfterFilling(open)) {
      onOwn(SocketEvents.submissionId).subscribe(
        ([event]) => void this.sending.onSubmissionId(open, event?.data),
      );
      onOwn(SocketEvents.sendrecpResponse).subscribe(([event]) =>
        this.sending.onSendResult(open, event?.formData),
      );
    }
    onOwn(SocketEvents.activityTrack).subscribe(([event]) =>
      this.onActivity(open, event?.formData),
    );
    // Taken without the test of onOwn, so a window that has submitted nothing gets it too. The
    // handler tells the windows apart by their focus.
    on(SocketEvents.saveAsDraft).subscribe(() => this.onDraftSaved(open));
    onOwn(SocketEvents.submittedData).subscribe(([event]) =>
      open.harbrookFlag
        ? this.onPartnerSubmitted(event?.formData)
        : this.onSubmitted(open, event?.formData),
    );
    // In a browser a reconnect matters once the page has begun to submit. That is asked of
    // wasSubmitted, which stays true when the user types again, unlike isSubmitted.
    this.socket.socketStatusUpdated
      .pipe(
        filter(() => this.socket.status && (this.isPhone || this.frameInput.wasSubmitted())),
        takeUntil(this.session.ended),
      )
      .subscribe(() => void this.catchUp(open));
  }

  /** A report that found no connection does not come again, and the form would seem unsent. */
  private async catchUp(open: OpenForm): Promise<void> {
    // FormOpener sets this when its check found no submission before the filling began. Otherwise
    // the id found now could belong to an earlier submission, and the form would close on a user
    // who is still busy with it.
    if (!this.session.isFirstSubmission) return;
    const submissionId = await this.client.checkFormSubmitted(open, { quietly: true });
    // Both null, for no submission, and undefined, for a failed check, leave the form as it is.
    // Comparing the objects catches a form that was closed or replaced during the request.
    if (!submissionId || this.session.open() !== open) return;
    // Perhaps somebody else was first, and the page has refused this user's answers.
    const message = this.texts.translate('SUCCESS_MESSAGES.FORM_SUBMITTED');
    // Shaped like a report from the socket, with the open form's own id, so that it passes
    // isAbout.
    this.onSubmitted(open, {
      submissionId,
      form_id: open.formId,
      form_Success_message: message,
    });
  }

  /**
   * After a lost connection the server tells all windows of the user what one of them has submitted,
   * and another may show the same form for another patient. On phones there is only one.
   */
  private isSubmittedHere(): boolean {
    return this.isPhone || this.frameInput.isSubmitted();
  }

  /**
   * A report without data becomes an empty object, which has no submissionId and therefore fails
   * isAbout.
   */
  private onActivity(open: OpenForm, submitted: SubmittedForm = {}): void {
    if (!isAbout(open, submitted)) return;
    const { form, viewData, harbrookFlag } = open;
    const { submissionId, form_Success_message: message = '' } = submitted;
    this.activities.track(ActivityNames.submitForm, ActivityNames.submitFormDes, {
      ...activityDataOf(open),
      ...(!viewData.recipient && !isDraftRecord(form) && { recipientId: form.recipient_id }),
      submissionId,
    });
    // This has to happen here for a partner's form, because onSubmitted stores no message for one.
    // If the report brings no text, the message becomes empty and onSubmitted returns before its
    // redirect.
    if (harbrookFlag || this.shared.userData()?.appLessSession) {
      this.session.applessFormWorkFlowCompletedMessage.set(message);
    }
    this.onSubmitted(open, submitted);
  }

  private onSubmitted(open: OpenForm, submitted: SubmittedForm = {}): void {
    const message = submitted.form_Success_message;
    if (!message || !isAbout(open, submitted)) return;
    this.inAppForm.closeInAppSession();
    if (!open.harbrookFlag && !this.settings.isAppLessHomeLoggedIn()) {
      // A link's page says it in place of the form.
      if (this.session.isOfLink(open))
        this.session.applessFormWorkFlowCompletedMessage.set(message);
      else this.common.showMessage(message, { isFailure: false });
    }
    this.session.formRedirect(message);
  }

  /**
   * An empty report shows no message, but it is still tracked and still ends in leavePartner. An
   * action other than edit, or none, counts as a submit.
   */
  private onPartnerSubmitted(submitted: SubmittedForm = {}): void {
    const { from_id: formId, form_Success_message: message, formName, submissionId } = submitted;
    if (formId && message) this.common.showMessage(message, { isFailure: false });
    const action =
      submitted.action === AppConstants.edit ? AppConstants.editForm : AppConstants.submit;
    const data = { action, formName, formId, submissionId };
    this.activities.track(action, ActivityNames.formSubmissionDes, data);
    this.session.leavePartner();
  }

  private onDraftSaved(open: OpenForm): void {
    // The event also reaches the user's other windows, whose answers nobody has saved.
    if (document.hasFocus()) this.frameInput.markSaved();
    if (open.formStatus !== AppConstants.formPendingStatus) {
      const { formSavedAsDraft, formSavedAsDraftDes } = ActivityNames;
      this.activities.track(formSavedAsDraft, formSavedAsDraftDes, activityDataOf(open));
    }
    // Stands before the return, so that the button also comes back for a partner's form or one
    // without a name, which get no message.
    this.inAppHost.restoreDraftButton();
    if (!open.formName || open.harbrookFlag) return;
    const key = 'SUCCESS_MESSAGES.FORM_SAVED_AS_DRAFT';
    const params = { formName: formNameMarkup(open.formName) };
    this.common.showMessage(key, { params });
    // On phones the form lies over the app's message.
    const message = this.texts.translate(key, params);
    const from = AppConstants.inAppAddOnFromPath.draft;
    this.inAppForm.inAppBrowserExecuteAddOnScript({ message, from });
  }
}

/**
 * The ids may come as text or as numbers, so "12" and 12 match. A missing form_id becomes NaN,
 * which equals nothing.
 */
function isAbout({ formId }: OpenForm, { submissionId, form_id }: SubmittedForm): boolean {
  return !!submissionId && Number(form_id) === Number(formId);
}
