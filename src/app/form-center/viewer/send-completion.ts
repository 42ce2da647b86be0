/*
 * Carries a filled form through the last steps of its sending. A submission id either just
 * confirms the sending or first sends the form to its recipient, depending on the tenant's send
 * mode, while a send result is taken over as it stands. Both ways end by recording the activity
 * and leaving the viewer. Where a result is reported, a failure stops the later steps, so the form
 * stays open. The OpenForm is handed from step to step, because the session may hold another form,
 * or none, once an awaited request is answered.
 */
import { Injectable, inject } from '@angular/core';
import { environment } from '../../../environments/environment';
import { BrandService } from '../../core/config/brand-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { RoutePaths } from '../../core/constants/route-paths';
import { OutgoingPush } from '../../core/push/outgoing-push';
import { InAppForm } from '../../core/session/in-app-form';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { TextService } from '../../core/ui/text-service';
import { FormActivities } from '../form-activities';
import { formNameMarkup } from '../form-name';
import { FormSender, type SentFormInfo } from '../sending/form-sender';
import { sendRecordOf } from './send-record';
import { isSame } from './viewer-rules';
import { ViewerSession } from './viewer-session';
import type { OpenForm } from './viewer-state';
import type { SendResult } from './viewer.events';

const { appless, applessDevices, formSendModes } = AppConstants;

/** Finishes the sending of a form that staff have filled for its recipient. */
@Injectable()
export class SendCompletion {
  private readonly activities = inject(FormActivities);
  private readonly brand = inject(BrandService);
  private readonly common = inject(CommonService);
  private readonly failure = inject(Failures);
  private readonly inAppForm = inject(InAppForm);
  private readonly push = inject(OutgoingPush);
  private readonly sender = inject(FormSender);
  private readonly session = inject(ViewerSession);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);

  /**
   * In the `sqs` mode nothing is requested here and the id goes unused. In other modes
   * `sendrecpResult` must hold a non-empty text in local storage, otherwise the call does nothing.
   */
  async onSubmissionId(open: OpenForm, submissionId?: number | string): Promise<void> {
    if (this.isMode(formSendModes.sqs)) {
      if (open.formName) this.show('SUCCESS_MESSAGES.FORM_SENT_SUCCESS_SQS', open);
      this.finish(open, open.formSendMode === appless ? 'sendApplessForm' : 'sendForm');
    } else if (localStorage.getItem('sendrecpResult')) {
      const record = this.sendRecord(open, submissionId);
      const answer = await this.failure.answerOf(this.sender.sendFormToRecipients(record));
      // No answer ends the method without a message from here. An answer with another status than
      // success is shown as a failure, and then neither polling nor leaving follows.
      if (!answer || !this.report(open, answer)) return;
      this.sender.formPolling(this.withChannel(open, answer));
      this.finish(open);
    }
  }

  onSendResult(open: OpenForm, result?: SendResult): void {
    // The order matters: `report` shows a message, so it comes last, after an absent result or
    // another send mode has already ended the call silently.
    if (!result || !this.isMode(formSendModes.api) || !this.report(open, result)) return;
    const sent = this.withChannel(open, result);
    this.notifyAndRemind(sent);
    this.sender.formPolling(sent);
    this.finish(open);
  }

  /** The form is sent whatever becomes of these, and the interceptor tells of their failures. */
  private notifyAndRemind(sent: SentFormInfo): void {
    const { tenantId, tenantName, displayName } = this.shared.userData() ?? {};
    const { formSendMode, applessMode, sentId } = sent;
    const recipients = this.sender.notifiedRecipients(sent);
    // The deep link names the sent form only if the result has `send_to`; otherwise its `sentId`
    // is blank.
    const pushDeepLink = {
      state: AppConstants.deepLinkingStates.formsCenter,
      stateParams: {},
      tenantId,
      tenantName,
      formSendMode,
      sentId: sent.send_to ? sentId : '',
    };
    this.push
      .sentPushNotification({
        chatRoomOrToId: recipients,
        userId: '0',
        message: this.texts.translate('MESSAGES.NEW_FORM_NOTIFICATION'),
        pushDeepLink,
        source: {
          sourceId: String(AppConstants.sourceId.form),
          sourceCategoryId: AppConstants.sourceCategoryId.formSentNotification,
        },
      })
      .catch(() => undefined);

    // Settings may arrive as text, so the reminder time is made a whole number: '15.7' gives 15,
    // while 'abc' gives NaN and so 0.
    const setting = (key: ConfigKeys) => this.settings.getConfigValue(key);
    const otherData = {
      patientReminderTime: Math.trunc(Number(setting(ConfigKeys.patientReminderTime))) || 0,
      patientReminderTypes: setting(ConfigKeys.patientReminderTypes),
      messageReplyTimeout: setting(ConfigKeys.messageReplyTimeout),
      sentId,
      senderName: displayName,
      tenantId,
      tenantName,
      serverBaseUrl: this.brand.brandConfig()?.serverUrlCustom ?? environment.apiServer,
      apiVersion: AppConstants.apiVersions.apiV4,
      message: this.texts.translate('MESSAGES.UNREAD_FORM_REQUEST'),
      formReminderType: setting(ConfigKeys.patientReminderCheckingType),
      environment: environment.alias,
      formSendMode: formSendMode === appless ? appless : '',
      applessMode,
    };
    // The empty error handler is needed: without one, RxJS would throw the error as an uncaught
    // one.
    this.sender.reminderForForm({ recipients, otherData }).subscribe({ error: () => undefined });
  }

  private isMode(mode: string): boolean {
    return this.settings.getConfigValue(ConfigKeys.formSendMode) === mode;
  }

  private sendRecord(open: OpenForm, submissionId?: number | string) {
    const hasApplessModel = this.settings.isEnableConfig(ConfigKeys.enableApplessModel);
    return sendRecordOf(open, hasApplessModel, submissionId);
  }

  /**
   * The mode is spread in after the result, so it replaces a `formSendMode` that the result may
   * carry. It is undefined if the record has none, and `applessMode` is then blank.
   */
  private withChannel(open: OpenForm, result: SendResult): SentFormInfo {
    const { formSendMode } = this.sendRecord(open);
    return { ...result, formSendMode, applessMode: formSendMode === appless ? applessDevices : '' };
  }

  /** Tells the user, and answers whether the form was sent. */
  private report(open: OpenForm, { status }: SendResult): boolean {
    // The comparison is by text, so a number matches its written form, and a missing status counts
    // as a failure.
    const isSent = isSame(status, AppConstants.statusSuccess);
    this.show(
      isSent ? 'SUCCESS_MESSAGES.FORM_SENT_SUCCESS' : 'ERROR_MESSAGES.FORM_SENT_FAILED',
      open,
    );
    return isSent;
  }

  /**
   * The message goes out twice, to the app's own page and as a script to the in-app browser, which
   * may cover that page.
   */
  private show(key: string, { formName }: OpenForm): void {
    const params = { formName: formNameMarkup(formName) };
    this.common.showMessage(key, { params });
    // After a failure the form stays open, and on phones it lies over the app's message.
    const message = this.texts.translate(key, params);
    const from = AppConstants.inAppAddOnFromPath.toast;
    this.inAppForm.inAppBrowserExecuteAddOnScript({ message, from });
  }

  private finish(open: OpenForm, activity: 'sendForm' | 'sendApplessForm' = 'sendForm'): void {
    const { formId, formName } = open;
    const [recipientId] = this.sendRecord(open).recipients;
    const data = { formName, formId, recipientId };
    // The description's key is built from the name's key: 'sendForm' leads to 'sendFormDes'. A new
    // activity therefore needs both entries in ActivityNames.
    this.activities.track(ActivityNames[activity], ActivityNames[`${activity}Des`], data);
    // Compared by identity, as `begin` makes a new object for each opening. If the user has moved
    // on during the request, the activity is still recorded but the page they are on now is left
    // alone.
    if (this.session.open() === open) this.session.leaveFor(RoutePaths.pendingForms);
  }
}
