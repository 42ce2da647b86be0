/*
 * Lets the user replace a password that was given out, and sends the old and the new one to the
 * server. The form's rules feed two outlets: hints that follow the typing, and one problem that is
 * set at Submit or when the server refuses. Whether an Okta token is stored decides which rules
 * and hints apply and how a success ends. With a token the user is logged out to sign in anew, and
 * without one the page goes on to the home page.
 */
import { Component, ElementRef, computed, inject, signal, viewChild } from '@angular/core';
import { FieldTree, FormField, form } from '@angular/forms/signals';
import { environment } from '../../../environments/environment';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { RoutePaths } from '../../core/constants/route-paths';
import { storageKeys } from '../../core/constants/storage-keys';
import { isPresent } from '../../core/helpers/blank';
import { focusAtStart } from '../../core/helpers/focus-at-start';
import { parseJson } from '../../core/helpers/json';
import { HttpService } from '../../core/http/http-service';
import { logError } from '../../core/http/log-error';
import { toldIfUnanswered } from '../../core/interceptors/app-http-interceptor';
import { KeptPassword } from '../../core/session/kept-password';
import { LogoutService } from '../../core/session/logout-service';
import { meetsOktaPolicy } from '../../core/session/password-policy';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { NavController } from '../../core/ui/nav-controller';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import type { PageWithInput } from '../../core/unsent/unsaved-input';
import { EyeButtonComponent } from '../../shared-ui/eye-button/eye-button-component';
import { FieldComponent } from '../../shared-ui/field/field-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { PatientWelcome } from '../patient-welcome';
import { TemporaryPassword } from '../temporary-password';
import { NewPassword, newPasswordSchema } from './new-password';

interface ResetPasswordReply {
  status?: number | string | null;
  errorMessage?: string;
}

/**
 * The kinds 'short', 'policy' and 'mismatch' come from newPasswordSchema. Renaming one there
 * without changing it here would silently switch off its hint.
 */
const breaks = (field: FieldTree<string>, rule: string) =>
  field()
    .errors()
    .some(({ kind }) => kind === rule);

/** After a first sign-in the user replaces the password that somebody else has given out. */
@Component({
  selector: 'app-reset-password',
  imports: [EyeButtonComponent, FieldComponent, FormField, HeaderComponent, TranslatePipe],
  templateUrl: './reset-password-page.html',
  styleUrl: '../recovery-page.scss',
})
export class ResetPasswordPage implements Pick<PageWithInput, 'stepBack'> {
  private readonly activity = inject(ActivityService);
  private readonly common = inject(CommonService);
  private readonly http = inject(HttpService);
  private readonly kept = inject(KeptPassword);
  private readonly logoutService = inject(LogoutService);
  private readonly navigation = inject(NavController);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);
  private readonly welcome = inject(PatientWelcome);

  private readonly passwordBox = viewChild.required<ElementRef<HTMLInputElement>>('passwordBox');

  protected readonly resetPasswordForm = signal<NewPassword>({ password: '', confirmPassword: '' });
  protected readonly isShowPassword = signal(false);
  /** Why the last try came to nothing; without a field the server refused. */
  protected readonly problem = signal<{ text: string; field?: string | number } | undefined>(
    undefined,
  );

  /** A reload loses it, and the server then refuses. */
  private readonly oldPassword = inject(TemporaryPassword).take() ?? {};
  /**
   * A missing entry is read as the text 'null', and whatever falsy value comes out of parsing
   * becomes null before the check. This is read once, when the page is created, so the later steps
   * all go by the same answer.
   */
  private readonly isOktaUser = isPresent(
    parseJson(localStorage.getItem(storageKeys.oktaTokenStorage) ?? 'null') || null,
  );

  /**
   * The policy counts only when the environment has the Okta flow and the user has a token; in
   * other cases the check passes at once. It reads userData inside the rule, so the password is
   * judged again when the user data changes.
   */
  protected readonly fields = form(
    this.resetPasswordForm,
    newPasswordSchema(
      (password) =>
        !environment.oktaFlow ||
        !this.isOktaUser ||
        meetsOktaPolicy(password, this.shared.userData()),
    ),
  );

  /**
   * Only null or undefined moves on to the next name; an empty userName is kept as it is. The
   * request sends the same value.
   */
  protected readonly username = computed(() => {
    const user = this.shared.userData();
    return user?.userName ?? user?.username ?? '';
  });

  /** While people type, the hints say what is still to do. What is wrong is told at Submit. */
  protected readonly passwordHint = computed(() => {
    // Without an Okta token 'seven77' gives the hint about length, and so does an empty box. With
    // a token the length hint is left out, and a password that breaks the policy gets the policy
    // hint once something is typed.
    const field = this.fields.password;
    if (!this.isOktaUser && breaks(field, 'short')) return 'VALIDATION_MESSAGES.SHORT_PASSWORD';
    return field().value() && breaks(field, 'policy')
      ? 'VALIDATION_MESSAGES.PASSWORD_REQUIREMENTS'
      : '';
  });
  /**
   * Stays empty until both boxes hold something, so nobody is told of a mismatch before starting
   * on the repetition.
   */
  protected readonly confirmHint = computed(() => {
    const { password, confirmPassword } = this.fields;
    return password().value() && confirmPassword().value() && breaks(confirmPassword, 'mismatch')
      ? 'VALIDATION_MESSAGES.PASSWORD_MISMATCH'
      : '';
  });

  /** Every way leads to this page again, which would then lack the old password. */
  stepBack(): boolean {
    return true;
  }

  /**
   * Ionic calls this after the page transition has ended, when the view exists and the required
   * box can be found.
   */
  ionViewDidEnter(): void {
    focusAtStart(this.passwordBox().nativeElement);
  }

  /**
   * A refusal by the server has no field, so it matches neither box and this gives an empty text
   * for both.
   */
  protected problemAt(field: keyof NewPassword): string {
    const problem = this.problem();
    return problem?.field === field ? problem.text : '';
  }

  protected showHidePassword(): void {
    this.isShowPassword.update((isShown) => !isShown);
  }

  /**
   * Validates, sends the request and leaves the outcome to finish or refuse. While something is
   * loading, validation is not even run, so the shown problem and the focus stay as they are.
   */
  protected resetPassword(): void {
    // The busy overlay blocks taps, not the Enter key.
    if (this.shared.isLoading() || !this.validateForm()) return;
    const user = this.shared.userData();
    const payload = {
      oldPassword: this.oldPassword,
      password: this.resetPasswordForm().password,
      userId: user?.userId,
      tenantId: user?.tenantId,
      tenantKey: user?.tenantKey,
      username: this.username(),
    };
    // A request without an answer may still have reached the server and changed the password, so
    // the user gets a message of its own for that case. The error handler below therefore only
    // logs.
    const context = toldIfUnanswered('ERROR_MESSAGES.PASSWORD_MAY_BE_SET');
    this.http
      .doPost<ResetPasswordReply | null>({ endpoint: ApiEndpoints.resetPassword, payload, context })
      .subscribe({
        next: (reply) => {
          // Both 0 and '0' count as success. A null reply or a missing status becomes 'undefined'
          // here and ends in refuse.
          if (String(reply?.status) === '0') void this.finish();
          else this.refuse(reply?.errorMessage);
        },
        error: logError,
      });
  }

  /**
   * Tells only the first error, and moves the focus to its box. For 'eight888' with an empty
   * repetition that is the message about missing text, at 'confirmPassword'.
   */
  private validateForm(): boolean {
    const [error] = this.fields().errorSummary();
    const field = error?.fieldTree();
    // Without an error this sets undefined, which also clears what the last try left behind, such
    // as a refusal by the server.
    this.problem.set(error && { text: error.message ?? '', field: field?.keyInParent() });
    field?.focusBoundControl();
    return !error;
  }

  private refuse(reason: string | undefined): void {
    // The server's own reason is shown only to a user with an Okta token, and only if it isn't
    // empty; otherwise the general text stands.
    const text = (this.isOktaUser && reason) || 'ERROR_MESSAGES.FAILURE_PASSWORD_RESET';
    this.problem.set({ text });
  }

  /**
   * Runs after the server has accepted the password. The user is read first, because the steps for
   * the kept password and the activity need the data that a logout would take away.
   */
  private async finish(): Promise<void> {
    const user = this.shared.userData();
    if (user) this.kept.replace(user, this.resetPasswordForm().password);
    this.activity.trackActivity({
      type: ActivityNames.userAccess,
      name: ActivityNames.setEnrollPassword,
      des: {
        data: { userName: user?.displayName, userId: user?.userId },
        desConstant: ActivityNames.setEnrollPasswordDes,
      },
    });
    if (this.isOktaUser) {
      const welcome = this.welcome.text(); // The logout forgets the user.
      const message = this.texts.translate('SUCCESS_MESSAGES.OKTA_PASSWORD_RESET_SUCCESSFUL');
      void this.logoutService.forceLogout(message, welcome);
      return;
    }
    // Sets the status in the local copy before going home, so that code reading userData there
    // finds 0. Without a user the value stays as it is.
    this.shared.userData.update((changed) => changed && { ...changed, status: 0 });
    this.common.showMessage('SUCCESS_MESSAGES.PASSWORD_RESET_SUCCESSFUL');
    // Waiting for the navigation lets the welcome open over the home page instead of this one. For
    // staff, or without a text, show does nothing.
    await this.navigation.navigateRoot(RoutePaths.home);
    this.welcome.show();
  }
}
