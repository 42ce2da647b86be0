/*
 * Takes a typed sign-in from the check for gaps through the request to what follows the reply.
 * login() stops at the first gap, then sends what payload() gathers from the form and the one-time
 * code. An answer goes to takeReply(), which hands it to the completion or starts over for a moved
 * account; an error goes to reportFailure(). Form and code are shared services, so whatever is
 * reset here changes on the login page too.
 */
import { Service, inject } from '@angular/core';
import { takeUntil, tap } from 'rxjs';
import { StartConstants } from '../../core/constants/start-constants';
import { storageKeys } from '../../core/constants/storage-keys';
import { PlatformInfo } from '../../core/device/platform-info';
import { isPresent } from '../../core/helpers/blank';
import { isRefusal } from '../../core/http/request-failure';
import { untold } from '../../core/interceptors/app-http-interceptor';
import { AuthService, LoginResponse } from '../../core/session/auth-service';
import { LogoutService } from '../../core/session/logout-service';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { OfflineUserCopy } from '../../core/storage/offline-user-copy';
import { CommonService } from '../../core/ui/common-service';
import { LoginForm } from './login-form';
import { OneTimeCode } from './one-time-code';
import { refusalOf } from './refusal';
import { SignInCompletion } from './sign-in-completion';
import { signInPayload } from './sign-in-payload';

/** Signs in with what the user has typed: the password, a one-time code or both. */
@Service()
export class PasswordSignIn {
  private readonly auth = inject(AuthService);
  private readonly code = inject(OneTimeCode);
  private readonly common = inject(CommonService);
  private readonly completion = inject(SignInCompletion);
  private readonly form = inject(LoginForm);
  private readonly logoutService = inject(LogoutService);
  private readonly offlineCopy = inject(OfflineUserCopy);
  private readonly overlay = inject(BusyOverlay);
  private readonly platform = inject(PlatformInfo);

  /** @param viaOkta the identity widget has vouched for the user just now */
  login(viaOkta = false): void {
    // The checks write their own problem to the form, so the old one is cleared only once they
    // have passed.
    if (!this.isComplete()) return;
    this.form.problem.set(undefined);
    this.form.manageUsernamePersistence();
    const text = this.form.showIdmMigrationLoader() ? 'LOADER_MESSAGES.IDM_MIGRATION_LOADER' : '';
    const end = this.overlay.begin({ message: text });
    // When calledOff fires, neither next nor error comes, and only finalize lowers the overlay.
    // After an ordinary answer end runs more than once, so it has to bear repeated calls.
    this.auth
      .doLogin(this.payload(), viaOkta, untold)
      .pipe(tap({ next: end, error: end, finalize: end }), takeUntil(this.form.calledOff))
      .subscribe({
        next: (reply) => {
          // An empty answer arrives as a success too; isAnswer() turns it down, so takeReply() can
          // read fields without asking.
          if (this.form.isAnswer(reply)) this.takeReply(reply, viaOkta);
        },
        error: (error: unknown) => this.reportFailure(error),
      });
  }

  /** Back to the question who signs in. */
  resetPassword(): void {
    this.form.step.set('username');
    this.form.password.set('');
    this.form.problem.set(undefined);
    this.form.isTouchIdLogin.set(false);
    // Also drops a code still on its way, whose late reply would otherwise bring the countdown
    // back.
    this.code.resetOtpInfo();
  }

  /** Tells the user what is still missing. */
  isComplete(): boolean {
    if (!this.form.checkEmail()) return false;
    // Two-factor goes before loginWithOtp, in the same order as in payload(), so that what is
    // checked is what is sent.
    if (this.code.otp2faInfo().twoFaEnabled) return this.code.checkPasswordAndOTP();
    // loginWithOtp turns true here only when the code's sending has been answered; until then the
    // password is asked for.
    return this.code.otpInfo().loginWithOtp
      ? this.code.checkOTPisValid()
      : this.form.checkPassword();
  }

  private payload(): Record<string, string> {
    const { loginWithOtp, sessionId } = this.code.otpInfo();
    // With twoFaEnabled the code is 'also' even if loginWithOtp is true; without it, loginWithOtp
    // gives 'instead', and neither gives 'none'.
    const isBeside = this.code.otp2faInfo().twoFaEnabled;
    return signInPayload({
      username: this.form.username(),
      password: this.form.password(),
      code: isBeside ? 'also' : loginWithOtp ? 'instead' : 'none',
      otp: this.code.otp(),
      sessionId,
      oktaEnabled: this.form.oktaEnabled(),
    });
  }

  private takeReply(reply: LoginResponse, viaOkta: boolean): void {
    if (this.platform.isNative && !refusalOf(reply)) {
      // With no name in the form, the one stored under touchIdKey names the copy.
      const userName = this.form.username() || localStorage.getItem(storageKeys.touchIdKey) || '';
      void this.offlineCopy.keep(userName, reply);
    }
    if (viaOkta) localStorage.setItem(storageKeys.oktaLogin, StartConstants.configTrue);

    // All three must hold: a moved account without an ssoId, or at its first sign-in, goes on to
    // the completion, as does a refused reply.
    const hasMoved = reply['idmMigrated'] && isPresent(reply['ssoId']) && !reply.first_login;
    if (hasMoved) this.signInAgain();
    else void this.completion.manageDataAfterLoginSuccess(reply);
  }

  /** The account was moved to the identity service just now, which wants to see the user itself. */
  private signInAgain(): void {
    // resetPassword() leaves this flag alone, and the next login() would show the migration text
    // again.
    this.form.showIdmMigrationLoader.set(false);
    this.resetPassword();
    this.common.showToast({ message: 'MESSAGES.IDM_MIGRATION_COMPLETED' });
    this.logoutService.logout();
  }

  private reportFailure(error: unknown): void {
    this.code.resetOtpFields();
    // Without a verdict the server may have used up the code, so the next sendOtp() asks for a
    // first code and not for a resend. This comes before the offline return because it holds there
    // too.
    if (!isRefusal(error)) this.code.doubtCode();
    // The user has been told so, and nobody has judged what was typed.
    if (!navigator.onLine) return;
    // A 401 gives the first text, a 500 the second.
    const text = isRefusal(error)
      ? 'VALIDATION_MESSAGES.INVALID_EMAIL_PASSWORD'
      : 'ERROR_MESSAGES.SOMETHING_WENT_WRONG';
    this.form.refuse(text);
    this.completion.trackErrorLogin(text);
  }
}
