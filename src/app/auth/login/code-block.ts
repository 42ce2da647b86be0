/*
 * Shows the boxes for a one-time code and keeps the focus where the user has to type next. The
 * state lives in OneTimeCode and LoginForm; the component derives from them and passes clear and
 * focus calls on to its boxes.
 */
import {
  Component,
  afterRenderEffect,
  computed,
  inject,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { OtpInputComponent } from '../../shared-ui/otp-input/otp-input-component';
import { LoginForm } from './login-form';
import { OneTimeCode } from './one-time-code';

/** Where the user types the code that was sent, and asks for another. */
@Component({
  selector: 'app-code-block',
  imports: [OtpInputComponent, TranslatePipe],
  templateUrl: './code-block.html',
  styleUrl: './code-block.scss',
})
export class CodeBlock {
  protected readonly code = inject(OneTimeCode);
  protected readonly form = inject(LoginForm);

  private readonly boxes = viewChild.required(OtpInputComponent);

  protected readonly config = computed(() => ({
    ...this.code.otpInputConfig,
    // Beside a password the code comes second.
    autofocus: !this.code.otp2faInfo().twoFaEnabled,
  }));
  protected readonly problem = computed(() => this.form.problemOf('code'));

  constructor() {
    this.code.boxesCleared.pipe(takeUntilDestroyed()).subscribe(() => {
      this.boxes().clear();
      if (this.config().autofocus) this.boxes().focus();
    });
    // Runs after rendering, when the required query has its boxes. They are read untracked, so
    // that only a new problem moves the focus, not a change of the query.
    afterRenderEffect(() => {
      if (this.form.problem()?.field === 'code') untracked(this.boxes).focus();
    });
  }
}
