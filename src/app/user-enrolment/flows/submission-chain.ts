/*
 * Takes an invitation through its requests one after another and turns the last answer into
 * messages, a socket event and a flag for the form. submit runs the steps and stops at the first
 * that yields nothing; sendData wraps it and is the place where the outcome is told. Requests pass
 * through Failures.answerOf, which gives undefined on failure, except the storing step, which
 * swallows its own errors. Nothing is kept between two submissions, so all that a step needs comes
 * from the invitation, the settings or the reply before it.
 */
import { Service, inject } from '@angular/core';
import { Observable, catchError, firstValueFrom, of } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { ConfigValues } from '../../core/config/config-values';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { SocketEvents } from '../../core/constants/socket-events';
import { storageKeys } from '../../core/constants/storage-keys';
import { DeviceInfoService } from '../../core/device/device-info-service';
import { PlatformInfo } from '../../core/device/platform-info';
import { isSameId } from '../../core/helpers/ids';
import { pick } from '../../core/helpers/pick';
import { capitalize } from '../../core/helpers/text';
import { SocketService } from '../../core/socket/socket-service';
import { Failures } from '../../core/ui/failures';
import { TextService } from '../../core/ui/text-service';
import { ContactLinkClient } from '../clients/contact-link-client';
import { EnrolmentClient } from '../clients/enrolment-client';
import type { EnrolmentNews } from '../enrolment.events';
import type { EnrollReply, InviteTab, MiddlewareReply } from '../enrolment.records';
import { EnrolmentDialogs } from './enrolment-dialogs';
import { EnrolmentSettings } from './enrolment-settings';
import { Invitation, UserMessage } from './invitation';
import { Outcome, isFull, outcomeActivity, outcomeOf } from './outcome';

/** What was done before the chain, where a user had to be deleted first. */
export interface ChainStart {
  /**
   * When given, the lookup of referral codes is skipped.
   */
  referralCode?: string;
  /** Is told together with the outcome. */
  warning?: UserMessage;
}

/** Referral code, enrolment, middleware, store: each step starts with the reply of the last. */
@Service()
export class SubmissionChain {
  private readonly enrolments = inject(EnrolmentClient);
  private readonly links = inject(ContactLinkClient);
  private readonly settings = inject(EnrolmentSettings);
  private readonly dialogs = inject(EnrolmentDialogs);
  private readonly failures = inject(Failures);
  private readonly activities = inject(ActivityService);
  private readonly socket = inject(SocketService);
  private readonly texts = inject(TextService);
  private readonly device = inject(DeviceInfoService);
  private readonly platform = inject(PlatformInfo);

  /** The user's personal code, else the clinic's. Without either the user is told. */
  async getDefaultReferralTokens(tab: InviteTab): Promise<string | undefined> {
    const reply = await this.failures.answerOf(this.enrolments.getReferralCodes());
    if (!reply) return undefined;
    const params = { appName: this.settings.appName() };
    if (reply.status?.statusMessage !== AppConstants.success) {
      this.dialogs.tell({ key: 'MESSAGES.TENANT_DETAILS_NOT_CREATED', params });
      return undefined;
    }
    const { personalCodes, tenantDefault } = reply.referralCodes ?? {};
    // With || an empty personal code also gives way to the clinic's. A user with a personal code
    // for staff only gets that one for staff, and the clinic's for patients.
    const code = personalCodes?.[tab]?.referralCode || tenantDefault?.[tab]?.referralCode;
    if (code) return code;
    this.dialogs.tell({ key: 'MESSAGES.DEFAULT_OR_PERSONAL_REFERRAL_CODE_NOT_AVAILABALE', params });
    return undefined;
  }

  /** True when the form is done with. */
  async sendData(invitation: Invitation, start: ChainStart = {}): Promise<boolean> {
    // Recorded before anything is sent, so an attempt that fails later still leaves a trace.
    if (invitation.currentInviteTab !== 'partner') this.trackSubmission(invitation);
    const outcome = await this.submit(invitation, start.referralCode);
    // Either may be absent. After a deletion failed and the web hook failed too, the outcome is
    // undefined and the warning is told alone.
    const messages = [start.warning, outcome?.message].filter((message) => !!message);
    if (messages.length > 0) this.dialogs.tell(...messages);
    if (outcome?.isAnnounced) {
      this.socket.emitEvent(SocketEvents.enrollmentUserLogin, {
        data: this.texts.translate('GENERAL.ENROLLMENT_USER_INVITE'),
        tenantId: this.settings.user()?.tenantId,
      } satisfies EnrolmentNews);
    }
    // No outcome means that a step broke off, so the form stays open for another try.
    return outcome?.isFinished ?? false;
  }

  /**
   * Undefined when there is no code, or when the enrolment or middleware request failed. The user
   * has been told by then, so sendData adds no message for it.
   */
  private async submit(invitation: Invitation, knownCode?: string): Promise<Outcome | undefined> {
    const code = knownCode ?? (await this.getDefaultReferralTokens(invitation.currentInviteTab));
    if (!code) return undefined;
    const enrolled = await this.failures.answerOf(this.sendDataEnrollApi(invitation, code));
    if (!enrolled) return undefined;
    const reply = await this.failures.answerOf(this.sendDataMiddlewareApi(invitation, enrolled));
    if (!reply) return undefined;
    const result = reply.result?.[0];
    // Stored whenever the middleware gave a first result, even one that carries an error status.
    // With an empty list nothing is stored, and outcomeOf has to judge without a result.
    if (result) await this.sendDataStoresubmissionApi(invitation, enrolled, reply);

    const { caregiverSignup, currentInviteTab } = invitation;
    const userType = caregiverSignup ? this.settings.contactKind() : currentInviteTab;
    const outcome = outcomeOf(invitation, result, { userType, appName: this.settings.appName() });
    const names = { displayName: this.settings.user()?.displayName, userType };
    // Refusals are tracked as well as successes, since this runs for every outcome.
    this.activities.trackActivity(outcomeActivity(outcome, enrolled.userInfo ?? {}, result, names));
    return outcome;
  }

  /**
   * Works on copies, so the caller's invitation stays as it was. Spreading false adds nothing:
   * without an Okta sign-in the key idmEnabled is absent, not false.
   */
  private sendDataEnrollApi({ registerUserData: record }: Invitation, code: string) {
    const isOkta = !!localStorage.getItem(storageKeys.oktaLogin);
    const userInfo = { ...record.userInfo, ...(isOkta && { idmEnabled: true }) };
    return this.enrolments.enroll({ ...record, userInfo }, code);
  }

  /** An alternate contact is asked to accept the patient; everybody else goes to the web hook. */
  private sendDataMiddlewareApi(
    { caregiverSignup, realUser }: Invitation,
    enrolled: EnrollReply,
  ): Observable<MiddlewareReply> {
    const info = enrolled.userInfo;
    const patientId = info?.patients?.[0]?.patientId;
    const isContact = caregiverSignup && info?.userType === AppConstants.userAlternateContact;
    const contactId = info?.virtualUserId;
    // The contact's route needs both ids, and two different ones: patient 1 with contact 2 takes
    // it, while a contact whose id is the patient's own goes to the web hook like everybody else.
    if (!isContact || !patientId || !contactId || isSameId(contactId, patientId)) {
      return this.enrolments.prescribe(enrolled);
    }
    const tokenId = info.token;
    // For a real user the relation itself is inserted; otherwise only a notification goes out,
    // with both ids as numbers.
    return realUser
      ? this.links.createAlternateContact({
          ...pick(info, 'firstName', 'lastName', 'email', 'userId', 'mobile', 'relation'),
          ...pick(info, 'countryCode', 'countryIsoCode'),
          ESIValue: info.MRNumber,
          tenantId: this.settings.user()?.crossTenantId,
          status: 4,
          source: 6,
          action: 'insertRelation',
          tokenId,
          patientId,
          contactId,
        })
      : this.links.sendNotificationEmail({
          patientId: Number(patientId),
          recipientId: Number(contactId),
          tokenId,
        });
  }

  /** The invitation is out by now, so a failure here must not hide that and invite a second one. */
  private async sendDataStoresubmissionApi(
    invitation: Invitation,
    send: EnrollReply,
    reply: MiddlewareReply,
  ): Promise<void> {
    const { web, mobile } = AppConstants.platform;
    const platform = capitalize(this.platform.platformValue === web ? web : mobile);
    const setting = invitation.caregiverSignup
      ? ConfigKeys.caregiverSeesEnrollmentInvitationData
      : ConfigKeys.allowPrefillingDuringPartialEnrollment;
    // Prefilling is a choice only for patients, and only where the setting for this kind of
    // sign-up allows it. A patient with the setting on and prefill unset is stored with noValue; a
    // staff member gets yesValue whatever prefill says.
    const isChoice =
      invitation.currentInviteTab === 'patient' && this.settings.allowsPrefilling(setting);
    const stored = this.enrolments.storeSubmission({
      send,
      return: reply,
      allowPrefilling:
        isChoice && !invitation.prefill ? AppConstants.noValue : AppConstants.yesValue,
      assignee: { source: `${ConfigValues.appName} ${platform} ${AppConstants.app}` },
    });
    // The error becomes an ordinary value, so the await does not reject and submit goes on to the
    // outcome. It bypasses answerOf, so the user hears nothing of it.
    await firstValueFrom(stored.pipe(catchError(() => of(''))));
  }

  /**
   * Logs the record as the form built it, before idmEnabled is added.
   */
  private trackSubmission(invitation: Invitation): void {
    const { fullSubmission, partialSubmission } = ActivityNames;
    const kind = isFull(invitation) ? fullSubmission : partialSubmission;
    this.activities.trackActivity({
      type: ActivityNames.userEnrollment,
      name: `${kind} - ${this.device.getDeviceType() ?? AppConstants.unknown}`,
      des: JSON.stringify(invitation.registerUserData),
    });
  }
}
