import { Component, ElementRef, inject, signal, viewChild } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { RoutePaths } from '../../core/constants/route-paths';
import { validateEmail } from '../../core/helpers/validate-email';
import { ErrorReporter } from '../../core/http/error-reporter';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';
import { focusAtStart } from '../focus-at-start';
import { PasswordRecovery } from './password-recovery';

/** Has the user mailed a link for choosing a new password. */
@Component({
  selector: 'app-forgot-password',
  imports: [FooterComponent, HeaderPlainComponent, TranslatePipe],
  templateUrl: './forgot-password-page.html',
  styleUrl: '../recovery-page.scss',
})
export class ForgotPasswordPage {
  private readonly activity = inject(ActivityService);
  private readonly common = inject(CommonService);
  private readonly errors = inject(ErrorReporter);
  private readonly navigation = inject(NavController);
  private readonly recovery = inject(PasswordRecovery);
  private readonly shared = inject(SharedService);

  private readonly emailBox = viewChild.required<ElementRef<HTMLInputElement>>('emailBox');

  protected readonly emailId = signal('');
  /** What is wrong with the name, or why no mail was sent: a translation key. */
  protected readonly problem = signal('');

  ionViewDidEnter(): void {
    focusAtStart(this.emailBox().nativeElement);
  }

  protected type(text: string): void {
    this.emailId.set(text.trim());
    this.problem.set('');
  }

  protected forgotPassword(): void {
    // The busy overlay blocks taps, not the Enter key.
    if (this.shared.isLoading() || !this.validateForm()) return;
    const emailId = this.emailId();
    this.recovery.sendLink(emailId).then(
      (isSent) => this.takeReply(emailId, isSent),
      (error: unknown) => this.errors.errorHandler(error),
    );
  }

  private validateForm(): boolean {
    const emailId = this.emailId();
    if (!emailId) this.refuse('VALIDATION_MESSAGES.USERNAME_REQUIRED');
    else if (!validateEmail(emailId)) this.refuse('VALIDATION_MESSAGES.USERNAME_INCORRECT');
    else return true;
    return false;
  }

  private refuse(text: string): void {
    this.problem.set(text);
    this.emailBox().nativeElement.focus();
  }

  private takeReply(userEmail: string, isSent: boolean): void {
    const { forgotPassword, forgotPasswordDes } = ActivityNames;
    const { forgotPasswordException, forgotPasswordExceptionDes } = ActivityNames;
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
    this.common.showMessage(this.common.getTranslateData('SUCCESS_MESSAGES.SUCCESS_ALERT_MESSAGE'));
    void this.navigation.navigateBack(RoutePaths.login);
  }
}
