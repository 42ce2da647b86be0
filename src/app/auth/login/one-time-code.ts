import { Service, computed, inject, signal } from '@angular/core';
import { Observable, Subject, Subscription, defer, finalize } from 'rxjs';
import { StartEndpoints } from '../../core/constants/start-endpoints';
import { isBlank } from '../../core/helpers/blank';
import { CodeCountdown } from '../../core/helpers/code-countdown';
import { fillPath } from '../../core/helpers/path-segment';
import { HttpService } from '../../core/http/http-service';
import { textForUsers } from '../../core/http/text-for-users';
import { LoginForm } from './login-form';

export interface OtpSendReply {
  /** Names this sending; the sign-in and a resend send it back. */
  sessionId: string;
  message: string;
  /** Seconds. */
  otpExpiryTime: number;
}

export interface OtpTwoFactorReply {
  /** The user may sign in with a code in place of the password. */
  otpEnabled: boolean;
  /** The user needs a code beside the password. */
  twoFaEnabled: boolean;
  /** The code that two-factor users are sent without asking. */
  otpResponse?: OtpSendReply | null;
}

const length = 6;

/** Counts as expired, so that the user may ask for a code. */
const neverSent: OtpSendReply = { sessionId: '', message: '', otpExpiryTime: 0 };

const notOffered: OtpTwoFactorReply = { otpEnabled: false, twoFaEnabled: false };
const defaultOtpInfo = {
  /** A code was sent that takes the password's place. */
  loginWithOtp: false,
  /** The last code has expired. */
  resendOtp: false,
  /** Time left, as mm:ss. */
  otpExpiryInMins: '',
  sessionId: '',
  otpSuccessMsg: '',
};

/** Codes that are sent to the user and prove who signs in, in place of the password or beside it. */
@Service()
export class OneTimeCode {
  private readonly form = inject(LoginForm);
  private readonly http = inject(HttpService);

  readonly otp2faInfo = signal(notOffered);
  readonly otpInfo = signal(defaultOtpInfo);
  readonly otp = signal('');
  readonly isOtpValid = computed(() => this.otp().length === length);
  readonly otpLoader = signal(false);
  readonly otpInputConfig = { otpLength: length, autofocus: true };
  /** The user has to type a code anew. */
  readonly boxesCleared = new Subject<void>();

  /** The user has asked for a code in place of the password; it may still be on its way. */
  private loginWithOtp = false;
  private sending?: Subscription;
  /** A call without an answer may have replaced or used up the code, which the server knows no more. */
  private isCodeInDoubt = false;
  private readonly countdown = new CodeCountdown();

  check(): Observable<OtpTwoFactorReply | null> {
    return defer(() =>
      this.http.doGet<OtpTwoFactorReply | null>({
        endpoint: fillPath(StartEndpoints.otpEnabledEndpoint, { username: this.form.username() }),
        hasAuthToken: false,
      }),
    );
  }

  /** Takes what the check has found out. */
  offer(reply: OtpTwoFactorReply): void {
    this.otp2faInfo.set(reply);
    if (reply.twoFaEnabled) this.showExpiryTimer(reply.otpResponse ?? neverSent);
  }

  loginWithOtpOrPassword(): void {
    this.form.problem.set(undefined);
    if (this.loginWithOtp) {
      this.resetOtpInfo();
    } else {
      this.loginWithOtp = true;
      this.sendOtp();
    }
  }

  /** Sends the first code, or a new one in place of the last. */
  sendOtp(): void {
    const { sessionId } = this.otpInfo();
    const username = this.form.username();
    const isResend = sessionId && !this.isCodeInDoubt;
    const request = isResend
      ? this.http.doPut<OtpSendReply | null>({
          endpoint: StartEndpoints.reSendOtpEndpoint,
          payload: { username, sessionId },
        })
      : this.http.doPost<OtpSendReply | null>({
          endpoint: StartEndpoints.sendOtpEndpoint,
          payload: { username },
          hasAuthToken: false,
        });
    this.otpLoader.set(true);
    this.sending?.unsubscribe();
    this.sending = request.pipe(finalize(() => this.otpLoader.set(false))).subscribe({
      next: (reply) => {
        this.isCodeInDoubt = false;
        this.form.problem.set(undefined);
        // A password that was typed before proves nothing now, and a phone would keep it.
        if (this.loginWithOtp) this.form.password.set('');
        this.resetOtpFields();
        this.showExpiryTimer(reply ?? neverSent);
      },
      error: (error: unknown) => {
        this.isCodeInDoubt = true;
        if (!sessionId) this.loginWithOtp = false;
        this.form.refuse(textForUsers(error));
      },
    });
  }

  checkOTPisValid(): boolean {
    if (this.isOtpValid()) return true;
    this.form.refuse('VALIDATION_MESSAGES.PLEASE_ENTER_OTP', 'code');
    return false;
  }

  checkPasswordAndOTP(): boolean {
    const hasPassword = !isBlank(this.form.password());
    if (this.isOtpValid() && hasPassword) return true;
    this.form.refuse(
      'VALIDATION_MESSAGES.PLEASE_ENTER_PASSWORD_AND_OTP',
      hasPassword ? 'code' : 'password',
    );
    return false;
  }

  handleOtpChange(values: readonly string[]): void {
    this.otp.set(values.join(''));
  }

  /** Forgets the code that was sent, also one that is still on its way. */
  resetOtpInfo(): void {
    this.sending?.unsubscribe();
    this.countdown.stop();
    this.loginWithOtp = false;
    this.otpInfo.set(defaultOtpInfo);
    this.resetOtpFields();
  }

  /** For a sign-in that nobody has answered: the user may ask for a new code at once. */
  doubtCode(): void {
    this.isCodeInDoubt = true;
    this.otpInfo.update((info) => ({ ...info, resendOtp: true }));
  }

  resetOtpFields(): void {
    this.otp.set('');
    this.boxesCleared.next();
  }

  private showExpiryTimer({ sessionId, message, otpExpiryTime }: OtpSendReply): void {
    const { text, hasEnded } = this.countdown;
    this.countdown.start(otpExpiryTime, () =>
      this.otpInfo.update((info) => ({
        ...info,
        otpExpiryInMins: text(),
        ...(hasEnded() && { resendOtp: true, otpSuccessMsg: '' }),
      })),
    );
    this.otpInfo.set({
      loginWithOtp: this.loginWithOtp,
      resendOtp: false,
      otpExpiryInMins: text(),
      sessionId,
      otpSuccessMsg: message,
    });
  }
}
