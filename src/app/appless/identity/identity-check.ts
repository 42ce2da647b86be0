import { DestroyRef, Injectable, computed, inject, signal } from '@angular/core';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { storageKeys } from '../../core/constants/storage-keys';
import { CodeCountdown } from '../../core/helpers/code-countdown';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { SharedService } from '../../core/state/shared-service';
import { isVirtualSession } from '../../core/storage/web-storage';
import { LinkActivities } from '../link/link-activities';
import type { CodeReply } from '../link/link-client';
import type { ApplessConfiguration, IdentityValidationRequest } from '../link/link.records';
import { OpenedLink } from '../link/opened-link';
import {
  identityFieldsRequest,
  isCodeComplete,
  isFieldValid,
  type FieldValues,
} from './identity-fields';
import { decideIdentityStep, type IdentityStep } from './identity-step';
import {
  forgetIdentity,
  readRemembered,
  rememberIdentity,
  rememberPeriod,
} from './remembered-verification';
import { forgetSentCode, keepSentCode, readSentCode } from './sent-code';

/** What differs between a token link and a home login. */
export interface Entrance {
  settings: ApplessConfiguration;
  /** The server wants a code, whatever this device remembers. */
  isCodeRequired?: boolean;
  /**
   * @param lastSessionId of the code that the user wants replaced; empty if the server may not know it.
   * Without it the app sends the first code by itself.
   */
  sendCode(lastSessionId?: string): Promise<CodeReply>;
  /** With `accessGranted` nobody was asked, and there is nothing to check. */
  enter(request: IdentityValidationRequest, accessGranted: boolean): Promise<void>;
}

/** Asks the holder of a link for identity fields and a code, as far as the settings want it. */
@Injectable()
export class IdentityCheck {
  private readonly activities = inject(LinkActivities);
  private readonly opened = inject(OpenedLink);
  private readonly shared = inject(SharedService);

  private entrance?: Entrance;
  private otpSessionId = '';
  private accessGranted = false;
  private readonly settings = signal<ApplessConfiguration | undefined>(undefined);
  private readonly decision = signal<IdentityStep | undefined>(undefined);

  readonly verificationMobilePopupShow = signal(false);
  readonly additionalFields = computed(() => this.decision()?.additionalFields ?? []);
  readonly values = signal<FieldValues>({});
  readonly otp = signal('');
  readonly isOtpSent = signal(false);
  readonly otpSingleFieldEntry = signal(false);
  /** The server's word on the last code. */
  readonly sentMessage = signal('');
  readonly countdown = new CodeCountdown();
  /** The code was sent when the link was opened before. It may have been lost since. */
  private readonly isOfEarlierVisit = signal(false);
  /** A call without an answer may have used the code up, or replaced it by another one. */
  private readonly isCodeInDoubt = signal(false);
  readonly mayResend = computed(
    () => this.isOfEarlierVisit() || this.isCodeInDoubt() || this.countdown.hasEnded(),
  );
  /** Empty for the first second. */
  readonly mobileVerificationTimerText = signal('');

  readonly verificationCodeSendMessage = computed(() => {
    if (!this.isOtpSent()) return 'VALIDATION_MESSAGES.VERIFICATION_DETAILS';
    return this.decision()?.isIdentityValidationEnabled
      ? 'VALIDATION_MESSAGES.VERIFICATION_DETAILS_AND_CODE_SEND_MESSAGE'
      : 'VALIDATION_MESSAGES.VERIFICATION_CODE_SEND_MESSAGE';
  });
  /** Else the questions are about the patient whom the link's user looks after. */
  readonly isPatient = computed(
    () =>
      (this.settings()?.roleName ?? this.shared.userData()?.roleName) ===
      AppConstants.roleName.patient,
  );
  readonly isValid = computed(
    () =>
      this.additionalFields().every((name) => isFieldValid(name, this.values()[name])) &&
      (this.isOtpSent() ? isCodeComplete(this.otp()) : this.additionalFields().length > 0),
  );

  readonly verifyMobileOrEmail = oneAtATime(async () => {
    if (!this.accessGranted && !this.isValid()) return;
    this.opened.withdrawMessage();
    const request = {
      ...identityFieldsRequest(this.additionalFields(), this.values()),
      ...(this.isOtpSent() && { otp: this.otp(), sessionId: this.lastSessionId() }),
    };
    await this.entrance?.enter(request, this.accessGranted);
  });

  readonly resendVerification = oneAtATime(async () => {
    this.opened.withdrawMessage();
    const last = this.isCodeInDoubt() ? '' : this.lastSessionId();
    const reply = (await this.entrance?.sendCode(last)) ?? {};
    if (reply.status) return this.takeCode(reply);
    this.isCodeInDoubt.set(true);
    // Else its next visit would only lead here again.
    if (!reply.isLost) forgetSentCode();
    this.opened.showMessage(reply.message);
  });

  constructor() {
    inject(DestroyRef).onDestroy(() => this.countdown.stop());
  }

  async verifyAndShowValidations(entrance: Entrance): Promise<void> {
    const { settings, isCodeRequired } = entrance;
    const { link } = this.opened;
    const decision = decideIdentityStep(link, settings, readRemembered(), isCodeRequired);
    // Without the home login such a link has no user to go on with.
    if (link.kind === 'notification' && !decision.isAppLessHomeEnabled)
      return this.opened.endWith();
    this.entrance = entrance;
    this.settings.set(settings);
    this.decision.set(decision);
    this.otpSingleFieldEntry.set(settings.otpSingleFieldEntry === '1');

    const { step, period } = decision;
    if (step === 'code') return this.sendVerification(entrance, period);
    if (step === 'fields') return this.verificationMobilePopupShow.set(true);
    const username = this.shared.userData()?.userName;
    if (step === 'automatic') {
      this.activities.trackStep(ActivityNames.applessTokenAutoVerifiedDes, { username });
      rememberPeriod(period);
    } else if (step === 'remembered') {
      this.activities.trackStep(ActivityNames.applessTokenVerifiedDes, { username });
    }
    this.accessGranted = true;
    await this.verifyMobileOrEmail();
  }

  /** Nobody has answered. */
  handleVerificationLost(): void {
    this.isCodeInDoubt.set(true);
  }

  handleVerificationFailed(message?: string): void {
    this.activities.trackStep(ActivityNames.applessInvalidCodeDes);
    this.opened.showMessage(message || 'ERROR_MESSAGES.SOMETHING_WENT_WRONG');
  }

  /** Call it once the session has begun, which clears what the tab held before. */
  setTokenVerifiedData(identity: string): void {
    if (!this.accessGranted) {
      rememberIdentity(identity, this.decision()?.period ?? '');
      forgetSentCode();
      this.activities.trackStep(ActivityNames.applessValidCodeDes);
    }
    // The document page takes the mark for a document's link, and ends the session after signing.
    // Whom a message link has signed in as usual goes on to use the whole app.
    if (isVirtualSession()) sessionStorage.setItem(storageKeys.applessDocTokenVerified, identity);
    const lifetime = this.entrance?.settings.magicLinkVerificationTokenExpirationTime;
    this.shared.magiclinkTokenExpiry.set(Number(lifetime || AppConstants.magiclinkTokenExpiryTime));
  }

  private async sendVerification(entrance: Entrance, period: string): Promise<void> {
    forgetIdentity();
    rememberPeriod(period);
    const earlier = readSentCode(this.opened.link);
    const reply = earlier ?? (await entrance.sendCode());
    if (!reply.status) return this.opened.endWith(reply.message, reply.isLost);
    this.takeCode(reply, !!earlier);
    this.isOtpSent.set(true);
    this.verificationMobilePopupShow.set(true);
  }

  /** A new code that was asked for in another tab has ended the one of this page. */
  private lastSessionId(): string {
    return readSentCode(this.opened.link)?.sessionId ?? this.otpSessionId;
  }

  private takeCode(reply: CodeReply, isOfEarlierVisit = false): void {
    keepSentCode(this.opened.link, reply);
    this.isOfEarlierVisit.set(isOfEarlierVisit);
    this.isCodeInDoubt.set(false);
    this.showExpiryTimer(reply);
  }

  private showExpiryTimer({ sessionId = '', message = '', otpExpiryTime }: CodeReply): void {
    this.otpSessionId = sessionId;
    this.sentMessage.set(message);
    this.mobileVerificationTimerText.set('');
    this.countdown.start(otpExpiryTime, () =>
      this.mobileVerificationTimerText.set(this.countdown.text()),
    );
  }
}
