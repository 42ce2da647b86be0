import { DestroyRef, Injectable, Injector, afterNextRender, inject, signal } from '@angular/core';
import { CaptchaService } from '../../core/captcha/captcha-service';

const containerId = 'otp-captcha';
/** The widget is still at work on its element when it reports an error. */
const errorDelayMs = 100;

/** The captcha of the code step: its widget, and the answer that it gave. */
@Injectable()
export class CodeCaptcha {
  private readonly captcha = inject(CaptchaService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly injector = inject(Injector);

  private readonly answer = signal('');
  private readonly hasFailed = signal(false);
  private captchaWidgetId?: number;
  private isInitializingCaptcha = false;

  readonly captchaResponse = this.answer.asReadonly();
  /** While it holds, the step shows no container: the next widget gets an empty one. */
  readonly captchaError = this.hasFailed.asReadonly();

  constructor() {
    this.destroyRef.onDestroy(() => this.reset());
  }

  initializeCaptcha(): void {
    if (this.isInitializingCaptcha) return;
    this.isInitializingCaptcha = true;
    this.hasFailed.set(false);
    afterNextRender(() => void this.render(), { injector: this.injector });
  }

  /** An answer counts once, so each try needs another. */
  reset(): void {
    this.answer.set('');
    if (this.captchaWidgetId !== undefined) this.captcha.resetCaptcha(this.captchaWidgetId);
  }

  private async render(): Promise<void> {
    try {
      if (!this.captcha.isAvailable) throw new Error('The captcha has no settings.');
      this.captchaWidgetId = await this.captcha.renderCaptcha({
        containerId,
        owner: this.destroyRef,
        callback: (token) => this.answer.set(token),
        expiredCallback: () => this.answer.set(''),
        errorCallback: () => setTimeout(() => this.onCaptchaError(), errorDelayMs),
      });
    } catch {
      this.onCaptchaError();
    }
    this.isInitializingCaptcha = false;
  }

  private onCaptchaError(): void {
    this.reset();
    this.captchaWidgetId = undefined;
    this.hasFailed.set(true);
  }
}
