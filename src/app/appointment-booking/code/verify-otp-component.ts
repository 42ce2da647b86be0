/*
 * Takes the mailed code and the answer of the captcha, has the server check them, and emits once
 * the code is right. One signal, `code`, holds the state of the step, and the messages, the
 * spinner and the button are derived from it. A check and a resend may overlap, so each notes the
 * counters when it starts and compares them after its reply to see whether it still matters.
 * Failed checks, resends and resets go through startOver, which empties the boxes and asks for a
 * new captcha answer.
 */
import {
  Component,
  DestroyRef,
  computed,
  effect,
  inject,
  input,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { CodeCountdown } from '../../core/helpers/code-countdown';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { OtpInputComponent } from '../../shared-ui/otp-input/otp-input-component';
import { ApiService } from '../api-service';
import { BookingFeedback, succeeded } from '../booking-feedback';
import { bookingPaths } from '../booking-paths';
import { BookingSession } from '../booking-session';
import { CodeCaptcha } from './code-captcha';

const codeLength = 6;
const secondsValid = 180;

/** The second step: the code that was mailed, and a captcha. */
@Component({
  selector: 'app-verify-otp',
  imports: [IonSpinner, OtpInputComponent, TranslatePipe],
  providers: [CodeCaptcha],
  templateUrl: './verify-otp-component.html',
  styleUrl: './verify-otp-component.scss',
  host: { class: 'barlow-regular' },
})
export class VerifyOtpComponent {
  /**
   * Names the patient to the server for both the check and the resend. When it is missing, an
   * empty text is sent, and a check that gets no reply leads back to the start.
   */
  readonly patientUuid = input<string>();
  /** A code has just been sent. */
  readonly showOtpTimer = input<boolean>();
  /**
   * Emits true after a successful check, when the session already holds the token. A failure emits
   * nothing.
   */
  readonly otpVerified = output<boolean>();

  private readonly apiService = inject(ApiService);
  private readonly common = inject(CommonService);
  private readonly failures = inject(Failures);
  private readonly feedback = inject(BookingFeedback);
  private readonly session = inject(BookingSession);
  private readonly boxes = viewChild(OtpInputComponent);

  private readonly enteredOTP = signal('');
  /**
   * "sent" shows that a code is on its way, "open" is plain typing, and "invalid" follows a
   * refusal. "checking" and "verified" both block another check, and typing does not end them.
   */
  private readonly code = signal<'sent' | 'open' | 'invalid' | 'checking' | 'verified'>('sent');
  /** Counts the resets and successes: what was asked before one no longer matters. */
  private round = 0;
  /** Counts the new codes that were asked for. */
  private resends = 0;

  protected readonly captcha = inject(CodeCaptcha);
  protected readonly countdown = new CodeCountdown();

  protected readonly isCountdownDone = this.countdown.hasEnded;
  /**
   * An empty countdown text counts as expired too, so a stopped countdown has the same effect as
   * one that ran out.
   */
  protected readonly otpExpired = computed(() => !this.countdown.text() || this.isCountdownDone());
  protected readonly sendOtpMessage = computed(() => this.code() === 'sent' && !this.otpExpired());
  protected readonly isOtpInvalid = computed(() => this.code() === 'invalid');
  protected readonly loader = computed(() => this.code() === 'checking');
  /**
   * Stays true after success, so that a code which was accepted can't be sent a second time.
   */
  protected readonly isVerifyOtpCalled = computed(
    () => this.loader() || this.code() === 'verified',
  );
  private readonly isComplete = computed(
    () => this.enteredOTP().length === codeLength && !this.isVerifyOtpCalled(),
  );
  protected readonly enableVerifyButton = computed(
    () => this.isComplete() && !!this.captcha.captchaResponse(),
  );
  /**
   * The counterpart of enableVerifyButton: the code is complete, and just the captcha is missing.
   * For the same complete code exactly one of the two holds.
   */
  protected readonly lacksCaptcha = computed(
    () => this.isComplete() && !this.captcha.captchaResponse(),
  );

  constructor() {
    this.captcha.initializeCaptcha();
    // Only a change of the input may run this again, so the countdown is used untracked. Setting
    // the input to true twice does not restart it; it has to be false in between.
    effect(() => {
      const runs = this.showOtpTimer();
      untracked(() => (runs ? this.countdown.start(secondsValid) : this.countdown.stop()));
    });
    inject(DestroyRef).onDestroy(() => this.countdown.stop());
  }

  /**
   * Ionic calls this on a page that its router outlet shows. In a modal it is the parent that has
   * to call onModalWillPresent.
   */
  ionViewWillEnter(): void {
    this.resetAllStates();
  }

  onModalWillPresent(): void {
    this.resetAllStates();
  }

  /**
   * Raising the round first makes replies to earlier requests count for nothing, so a late one
   * can't change the step after it was reset.
   */
  resetAllStates(): void {
    this.round++;
    this.startOver('sent');
  }

  protected onOtpChange(digits: string[]): void {
    this.enteredOTP.set(digits.join(''));
    if (!this.isVerifyOtpCalled()) this.code.set('open');
  }

  protected async verifyOTP(event: Event): Promise<void> {
    event.preventDefault();
    if (this.lacksCaptcha()) this.failures.show('ERROR_MESSAGES.CAPTCHA_REQUIRED');
    if (!this.enableVerifyButton()) return;
    const { resends, round } = this;
    // Else the details may have changed, or the boxes are for a new code.
    const isAwaited = () => round === this.round && resends === this.resends;
    this.code.set('checking');
    const reply = await this.feedback.replyOf(
      this.apiService.verifyOTP({
        uuid: this.patientUuid() ?? '',
        otp: this.enteredOTP(),
        recaptcha: this.captcha.captchaResponse(),
      }),
      isAwaited,
    );
    // Compares just the round, not the resends. If a new code was asked for meanwhile, a success
    // of the old one still counts, while its failure is dropped further down.
    if (round !== this.round) return;
    if (reply && succeeded(reply)) {
      // A resend that is still under way becomes outdated here, so its end shows no message and
      // restarts no countdown.
      this.round++;
      // Has to come before the emit, because the listener goes on to a page that reads the token
      // and the time zone from the session.
      this.session.keepVerification(reply);
      this.code.set('verified');
      this.otpVerified.emit(true);
      return;
    }
    if (!isAwaited()) return;
    if (!reply) {
      // Without a reply nobody has judged the code, so it is not called invalid. It still has to
      // be typed again, with a fresh captcha answer.
      this.startOver('open');
      this.boxes()?.focus();
      // Without the details around it, the step can't be tried again.
      if (!this.patientUuid()) this.common.redirectPage(bookingPaths.start);
    } else {
      this.startOver('invalid');
      this.boxes()?.focus();
      this.failures.show('ERROR_MESSAGES.INVALID_OTP');
    }
  }

  /** A second code would make the first one wrong. */
  protected readonly resendOTP = oneAtATime(async () => {
    const { round } = this;
    const isAwaited = () => round === this.round;
    // Raised before the request goes out, so a check that is under way already loses its say over
    // the boxes, even if the resend fails later.
    this.resends++;
    this.startOver('open');
    // Leaves the step showing the code as expired until the server confirms a new one. If the
    // resend fails, it simply stays that way.
    this.countdown.stop();
    const reply = await this.feedback.waitFor(
      this.apiService.resendOTP(this.patientUuid() ?? ''),
      isAwaited,
    );
    if (!reply || !isAwaited()) return;
    if (!succeeded(reply)) return this.failures.show();
    this.code.set('sent');
    this.countdown.start(secondsValid);
    this.common.showMessage('MESSAGES.OTP_RESEND_MESSAGE', { isFailure: false });
  });

  /**
   * The state is set last, so it wins over an "open" that onOtpChange may set while the boxes are
   * being emptied.
   */
  private startOver(code: 'sent' | 'open' | 'invalid'): void {
    this.boxes()?.clear();
    this.captcha.reset();
    this.code.set(code);
  }
}
