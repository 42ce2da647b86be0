/*
 * Shows a form for optional feedback with a captcha and posts both together with the id from the
 * link's query. The captcha is drawn after a render, and its callback writes the token into the
 * form, whose rules keep it invalid until then. A submission ends in the submitted state, in a
 * message, or in both. Any try that isn't confirmed clears the token, so the captcha has to be
 * solved again before the next one.
 */
import { Component, DestroyRef, Injector, afterNextRender, inject, signal } from '@angular/core';
import { FormField, form, maxLength, required } from '@angular/forms/signals';
import { ActivatedRoute } from '@angular/router';
import { CaptchaService } from '../../core/captcha/captcha-service';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { HttpService } from '../../core/http/http-service';
import { toldIfUnanswered } from '../../core/interceptors/app-http-interceptor';
import { Failures } from '../../core/ui/failures';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FieldComponent } from '../../shared-ui/field/field-component';
import { LoadFailureComponent } from '../../shared-ui/load-failure/load-failure-component';

const feedbackLength = 500;
const generalError = 'ERROR_MESSAGES.SOMETHING_WENT_WRONG';

/** Stops a person's notifications. The link says whose; nobody has to sign in. */
@Component({
  selector: 'app-unsubscribe',
  imports: [FieldComponent, FormField, LoadFailureComponent, TranslatePipe],
  templateUrl: './unsubscribe-page.html',
  styleUrls: ['../link-page.scss', './unsubscribe-page.scss'],
})
export class UnsubscribePage {
  private readonly captcha = inject(CaptchaService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly failures = inject(Failures);
  private readonly http = inject(HttpService);
  private readonly injector = inject(Injector);
  private readonly id = inject(ActivatedRoute).snapshot.queryParamMap.get('id') ?? '';

  /**
   * Null until the captcha has been drawn. Until then a reset only clears the form's token.
   */
  private captchaWidgetId: number | null = null;

  protected readonly feedbackLength = feedbackLength;
  protected readonly unsubscribeForm = form(signal({ feedback: '', recaptcha: '' }), (path) => {
    // 500 characters pass; with 501 the form is invalid and a submission does nothing.
    maxLength(path.feedback, feedbackLength);
    required(path.recaptcha);
  });
  /** Without the robot check nothing can be submitted. */
  protected readonly lacksRecaptcha = signal(false);
  protected readonly isSubmitted = signal(false);
  /** The confirmation, or what went wrong. */
  protected readonly message = signal('');

  private readonly send = oneAtATime(async () => {
    this.message.set('');
    const reply = await this.failures.answerOf(
      this.http.doPost<{ status?: boolean; message?: string }>({
        endpoint: ApiEndpoints.unsubscribeNotifications,
        headers: { ID: this.id },
        payload: this.unsubscribeForm().value(),
        // Nobody can look up whether it has worked, and a second time does no harm.
        context: toldIfUnanswered(generalError),
      }),
    );
    // Its answer counts once, and the next try would be refused.
    if (!reply?.status) this.resetCaptcha();
    // Without a reply the message stays empty here and the form stays open for another try.
    if (!reply) return;
    this.isSubmitted.set(!!reply.status);
    // The reply's own text wins. Without one, a true status leaves the message empty and a false
    // one shows the general error.
    this.message.set(reply.message || (reply.status ? '' : generalError));
  });

  constructor() {
    // The captcha goes into an element found by its id, which has to be rendered first.
    afterNextRender(() => void this.loadRecaptcha());
  }

  /** The connection may come back just as the user taps. */
  protected retryRecaptcha(): void {
    // The first tap clears the flag, so a quick second one ends here and draws no second captcha.
    if (!this.lacksRecaptcha()) return;
    this.lacksRecaptcha.set(false);
    // A tap is handled outside the injection context, so the injector has to be handed over.
    afterNextRender(() => void this.loadRecaptcha(), { injector: this.injector });
  }

  protected resetFeedback(): void {
    this.unsubscribeForm.feedback().value.set('');
  }

  protected onSubmit(event: Event): void {
    event.preventDefault();
    if (this.unsubscribeForm().valid()) void this.send();
  }

  private async loadRecaptcha(): Promise<void> {
    try {
      this.captchaWidgetId = await this.captcha.renderCaptcha({
        containerId: 'g-recaptcha',
        owner: this.destroyRef,
        callback: (token) => this.resolved(token),
        expiredCallback: () => this.resetCaptcha(),
      });
    } catch {
      // Whatever fails in loading or drawing ends in this flag, so callers can drop the promise.
      this.lacksRecaptcha.set(true);
    }
  }

  private resolved(token: string): void {
    this.unsubscribeForm.recaptcha().value.set(token);
  }

  /**
   * Serves an expired captcha as well as a failed try. The empty token makes the form invalid
   * again.
   */
  private resetCaptcha(): void {
    this.resolved('');
    if (this.captchaWidgetId !== null) this.captcha.resetCaptcha(this.captchaWidgetId);
  }
}
