/*
 * Runs one press of the chooser's button from start to end. It may ask for the channel, then takes
 * the steps that sendSteps plans one by one, and the first that answers false ends the run with
 * the chooser still open. The way out is either to close the chooser with the form for staff to
 * fill in, or to send the form, one request for each admission, and go on to the pending forms.
 * The selection belongs to the caller: the flow changes it only by the callbacks in Send.
 */
import { Service, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ActivityNames } from '../../../core/constants/activity-names';
import { AppConstants } from '../../../core/constants/app-constants';
import { ConfigKeys } from '../../../core/constants/config-keys';
import { RoutePaths } from '../../../core/constants/route-paths';
import { logError } from '../../../core/http/log-error';
import { isUnanswered } from '../../../core/http/request-failure';
import { SharedService } from '../../../core/state/shared-service';
import { TenantSettings } from '../../../core/state/tenant-settings';
import { CommonService } from '../../../core/ui/common-service';
import { Failures } from '../../../core/ui/failures';
import { FormActivities } from '../../form-activities';
import { formNameMarkup } from '../../form-name';
import { FormSender, type SendFormAnswer } from '../form-sender';
import type { ChosenForm, FormViewData } from '../form-view-data';
import type { ChooserRequest } from './chooser-request';
import { asRecipient } from './recipient-entries';
import type { Chosen } from './recipient-selection';
import { type SendStep, isSingleRecipient, sendFormPayload, sendSteps } from './send-plan';
import { SendQuestions } from './send-questions';

const { practitioner, trueAsString } = AppConstants;

/** One press of the chooser's Send or Next. */
export interface Send extends ChooserRequest {
  form: ChosenForm;
  /** Never empty. */
  chosen: readonly Chosen[];
  /** Closes the chooser; with a result, staff go on to fill the form. */
  close(result?: FormViewData): Promise<unknown>;
  clearAll(): void;
  remove(id: string): void;
}

/** Takes the chooser's selection through its questions to the recipients, or to the viewer. */
@Service()
export class SendFlow {
  private readonly activities = inject(FormActivities);
  private readonly common = inject(CommonService);
  private readonly failures = inject(Failures);
  private readonly questions = inject(SendQuestions);
  private readonly sender = inject(FormSender);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);

  async sendFormRecipients(send: Send): Promise<void> {
    const [{ entry, contact }, ...others] = send.chosen;
    // There is one channel for a press, so it is asked for a single recipient only, and only if
    // links are in use and that person has both an account and mail or text messages.
    const asksChannel =
      others.length === 0 && this.sendsLinks() && (contact ?? entry).hasBothChannels;
    const channel = asksChannel ? await this.questions.askChannel() : undefined;
    if (asksChannel && !channel) return;

    this.trackChoice(send);
    const steps = sendSteps({
      facing: send.formFacing,
      ids: idsOf(send),
      isStaffFill: send.form.staffFill === trueAsString,
      usesSftp: this.settings.isEnableConfig(ConfigKeys.enableSftp),
    });
    for (const step of steps) {
      // Awaited in turn, because a later step must not start before the earlier one has agreed.
      if (!(await this.take(step, send, channel))) return;
    }
  }

  private take(step: SendStep, send: Send, channel?: string): Promise<boolean> {
    switch (step) {
      case 'confirmSingle':
        return this.questions.confirmSending('MESSAGES.SINGLE_RECIPIENT', send);
      case 'confirmMultiple':
        return this.questions.confirmSending('MESSAGES.MULTIPLE_RECIPIENTS', send);
      case 'confirmUnfilled':
        return this.questions.confirmSending('MESSAGES.YOUR_PART_IS_EMPTY', send);
      case 'checkIntegration':
        // For a caregiver or a contact, patientId is the patient, not the person who gets the
        // form.
        return this.questions.checkIntegrationStatus({
          patient_id: send.chosen[0].entry.patientId,
          form_id: send.form.id,
          admissionId: this.admissionOf(send),
        });
      case 'staffFill':
        return this.handToStaff(send, channel);
      case 'send':
        return this.sendForm(send);
    }
  }

  private async handToStaff(send: Send, interactionChannel?: string): Promise<boolean> {
    const [{ entry, contact }] = send.chosen;
    const { formFacing: facing, form } = send;
    const { id, name, populatePreviousSubmission, confirmActionPrefill } = form;
    const filled = {
      ...{ id, name, populatePreviousSubmission, confirmActionPrefill },
      staffFilling: form.staffFill,
      admissionId: this.admissionOf(send),
    };
    // A single recipient is no tag.
    const row = entry.row!;

    // The patient and the copy recipients were settled in the first step, so nothing is asked
    // again.
    if (facing === practitioner) {
      await send.close({
        form: filled,
        recipient: row,
        associatedPatient: send.selectedAssociatedPatient,
        facing,
        interactionChannel,
        copyOfRecipient: send.copyOfRecipient,
      });
      return true;
    }
    // A caregiver's row turns to the patient: userId 12 with caregiver_userid 61 becomes userid 61
    // and compainedId "12--61".
    const recipient = asRecipient(row);
    const copyOfRecipient = await this.questions.openCompletedDocumentRecipientsModal(
      form,
      recipient,
      filled.admissionId,
    );
    // An undefined answer also unticks everyone, and the chooser stays open for a new choice.
    if (copyOfRecipient === undefined) {
      send.clearAll();
      return false;
    }
    const { externalFileExchange } = form;
    // In alternateSelectedId a contact's id, such as "34--61", comes before the caregiver's
    // compainedId; both name the person who acts and then the patient.
    await send.close({
      form: {
        ...filled,
        externalFileExchange,
        alternateSelectedId: contact?.id ?? recipient.compainedId,
      },
      recipient,
      facing,
      interactionChannel,
      copyOfRecipient,
    });
    return true;
  }

  private async sendForm(send: Send): Promise<boolean> {
    this.trackSending(send);
    const tell = (outcome: string) =>
      this.common.showMessage(outcome, { params: { form: formNameMarkup(send.form.name) } });
    // One request after the other, not together: a failure then leaves the later parts unsent and
    // still ticked.
    for (const part of this.byAdmission(send)) {
      const answer = await this.requestSending(part);
      // The user has signed out, and the next one must not read of the form; or it may have been sent.
      if (answer === undefined) return false;
      if (!answer || String(answer.success) !== trueAsString) {
        tell('ERROR_MESSAGES.FORM_SENDING_FAILED');
        return false;
      }
      this.sender.formPolling(answer);
      // Should the next part fail, a second try must not reach these again.
      part.chosen.forEach(({ id }) => send.remove(id));
    }
    // Reached only after the last part. No result is passed, so whoever opened the chooser gets
    // nothing to open in the viewer.
    await send.close();
    this.common.redirectToPage(RoutePaths.pendingForms);
    tell('SUCCESS_MESSAGES.FORM_HAS_BEEN_SENT_SUCCESSFULLY');
    return true;
  }

  /** Null after a failure; nothing when the form may have been sent all the same. */
  private requestSending(send: Send): Promise<SendFormAnswer | null | undefined> {
    // What comes in is one part from byAdmission, so the admission of its first recipient holds
    // for all of its ids.
    const payload = sendFormPayload({
      formId: send.form.id,
      facing: send.formFacing,
      ids: idsOf(send),
      patientId: send.selectedAssociatedPatient?.userid,
      admissionId: this.admissionOf(send),
      copyOfRecipient: send.copyOfRecipient,
      userSiteIds: this.shared.userData()?.mySites?.map(({ id }) => id) ?? [],
      sendsLinks: this.sendsLinks(),
      socketClientId: this.shared.socketClientId(),
    });
    // At a sign-out the request completes without a value, on which firstValueFrom would reject
    // with an EmptyError; the default turns that into undefined.
    return firstValueFrom(this.sender.sendFormToRecipients(payload), {
      defaultValue: undefined,
    }).catch((error: unknown) => {
      logError(error);
      // A refusal gives null, and sendForm shows the message. Without an answer the form may have
      // arrived, so the message is shown here, and undefined keeps sendForm from adding that it
      // failed.
      if (!isUnanswered(error)) return null;
      this.failures.tell(error);
      return undefined;
    });
  }

  /** Before any confirmation. */
  private trackChoice(send: Send): void {
    const ids = idsOf(send);
    if (send.formFacing !== practitioner) {
      // Several recipients are recorded by trackSending instead, which in turn leaves out the
      // single one.
      if (!isSingleRecipient(ids)) return;
      const data = { ...activityDataOf(send), recipientId: ids };
      return this.activities.track(ActivityNames.sendForm, ActivityNames.sendFormDes, data);
    }
    if (!send.associatedPatient && ids.length > 1) return;
    const person = send.selectedAssociatedPatient ?? send.chosen[0].entry.row;
    const data = { ...activityDataOf(send), recipientName: person?.displayname };
    this.activities.track(ActivityNames.selectRecipient, ActivityNames.selectRecipientDes, data);
  }

  /** After the last confirmation. */
  private trackSending(send: Send): void {
    const isSingle = isSingleRecipient(idsOf(send));
    const data = activityDataOf(send);
    if (send.formFacing === practitioner) {
      const des = isSingle ? ActivityNames.sendFormDes : ActivityNames.sendFormMultipleUsersDes;
      this.activities.track(ActivityNames.sendForm, des, data);
    } else if (!isSingle) {
      this.activities.track(ActivityNames.sendApplessForm, ActivityNames.sendApplessFormDes, data);
    }
  }

  /**
   * Only the first recipient's admission counts, so a selection with several must go through
   * byAdmission first. The request's own is used when that recipient has none.
   */
  private admissionOf({ chosen: [{ admission }], admissionId }: Send) {
    if (!this.settings.isMultiAdmissionsEnabled) return undefined;
    return admission?.admissionId ?? admissionId;
  }

  /** A request has room for one admission, and each patient has their own. */
  private byAdmission(send: Send): Send[] {
    const admissionOf = (one: Chosen) => this.admissionOf({ ...send, chosen: [one] });
    // A Set keeps the order of first appearance: admissions a, b, a give the parts a (first and
    // third recipient) and b (second). With multi admissions off, all have undefined and make one
    // part.
    return [...new Set(send.chosen.map(admissionOf))].map((admission) => ({
      ...send,
      chosen: send.chosen.filter((one) => admissionOf(one) === admission),
    }));
  }

  private sendsLinks(): boolean {
    return this.settings.isEnableConfig(ConfigKeys.enableApplessModel);
  }
}

function idsOf({ chosen }: Send): string[] {
  return chosen.map(({ id }) => id);
}

function activityDataOf(send: Send) {
  // Ids "12" and "34--61" become "(12),(34--61)".
  const recipientId = idsOf(send)
    .map((id) => `(${id})`)
    .join(',');
  return { formName: send.form.name, formId: send.form.id, recipientId };
}
