/*
 * Takes an email address as user name and has PasswordRecovery send the link. The form is checked
 * only on submission; its first error goes into the problem text and the focus returns to the box.
 * The reply has three outcomes: sent, not sent and unknown. Only a sent mail leads back to the
 * login page, and an unknown outcome is not tracked as either of the others.
 */
import { Component, ElementRef, inject, signal, viewChild } from '@angular/core';
import { FormField, form, required, validate } from '@angular/forms/signals';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { RoutePaths } from '../../core/constants/route-paths';
import { focusAtStart } from '../../core/helpers/focus-at-start';
import { validateEmail } from '../../core/helpers/validate-email';
import { logError } from '../../core/http/log-error';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { NavController } from '../../core/ui/nav-controller';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FieldComponent } from '../../shared-ui/field/field-component';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';
import { PasswordRecovery } from './password-recovery';

/** Has the user mailed a link for choosing a new password. */
@Component({
  selector: 'app-forgot-password',
  imports: [FieldComponent, FooterComponent, FormField, HeaderPlainComponent, TranslatePipe],
  templateUrl: './forgot-password-page.html',
  styleUrl: '../recovery-page.scss',
})
export class ForgotPasswordPage {
  private readonly activity = inject(ActivityService);
  private readonly common = inject(CommonService);
  private readonly navigation = inject(NavController);
  private readonly recovery = inject(PasswordRecovery);
  private readonly shared = inject(SharedService);

  private readonly emailBox = viewChild.required<ElementRef<HTMLInputElement>>('emailBox');

  protected readonly emailId = form(signal(''), (name) => {
    // Declared first, as validateForm shows just the first error: an empty box should be called
    // empty rather than incorrect.
    required(name, { message: 'VALIDATION_MESSAGES.USERNAME_REQUIRED' });
    validate(name, ({ value }) =>
      validateEmail(value().trim())
        ? null
        : { kind: 'email', message: 'VALIDATION_MESSAGES.USERNAME_INCORRECT' },
    );
  });
  /** What is wrong with the name, or why no mail was sent: a translation key. */
  protected readonly problem = signal('');

  ionViewDidEnter(): void {
    focusAtStart(this.emailBox().nativeElement);
  }

  protected forgotPassword(): void {
    // The busy overlay blocks taps, not the Enter key.
    if (this.shared.isLoading() || !this.validateForm()) return;
    const emailId = this.emailId().value().trim();
    // The trimmed name is handed on to takeReply, so the activity record names the address that
    // was asked for even if the box has changed since. logError receives a rejection of sendLink,
    // not an error thrown inside takeReply.
    this.recovery.sendLink(emailId).then((isSent) => this.takeReply(emailId, isSent), logError);
  }

  private validateForm(): boolean {
    const [error] = this.emailId().errors();
    if (error) this.refuse(error.message ?? '');
    return !error;
  }

  /**
   * The one way to report a problem at the box, used both for a failed check and for a mail that
   * was not sent.
   */
  private refuse(text: string): void {
    this.problem.set(text);
    this.emailBox().nativeElement.focus();
  }

  private takeReply(userEmail: string, isSent: boolean | undefined): void {
    // Has to come before the tests of isSent below: undefined is falsy too and would be told and
    // tracked as a mail that was not sent.
    if (isSent === undefined)
      return this.common.showMessage('ERROR_MESSAGES.MAY_HAVE_WORKED', { isFailure: true });
    const { forgotPassword, forgotPasswordDes } = ActivityNames;
    const { forgotPasswordException, forgotPasswordExceptionDes } = ActivityNames;
    // Success and failure are both recorded, under different names and descriptions.
    this.activity.trackActivity({
      type: ActivityNames.userAccess,
      name: isSent ? forgotPassword : forgotPasswordException,
      des: {
        data: { userEmail },
        desConstant: isSent ? forgotPasswordDes : forgotPasswordExceptionDes,
      },
    });
    if (!isSent) {
      this.refuse('ERROR_MESSAGES.FAILURE_ALERT_MESSAGE');
      return;
    }
    this.common.showMessage('SUCCESS_MESSAGES.SUCCESS_ALERT_MESSAGE');
    void this.navigation.navigateBack(RoutePaths.login);
  }
}
