import { Service, inject } from '@angular/core';
import { takeUntil } from 'rxjs';
import { signInFlags } from '../../core/constants/sign-in-flags';
import { storageKeys } from '../../core/constants/storage-keys';
import { StartConstants } from '../../core/constants/start-constants';
import { isTrueValue } from '../../core/helpers/blank';
import { textForUsers } from '../../core/http/text-for-users';
import { AuthLinkReply, AuthService } from '../../core/session/auth-service';
import { LogoutService } from '../../core/session/logout-service';
import { forgetOktaSession } from '../../core/session/okta-flow';
import { LoginForm } from './login-form';
import { OneTimeCode, OtpTwoFactorReply } from './one-time-code';
import { PasswordSignIn } from './password-sign-in';
import { SignInWay, isLearningPlatformOn, signInWay } from './sign-in-way';
import { SignInWays } from './sign-in-ways';

const { trueAsString } = StartConstants;

/** Asks the servers how the user signs in, and leads there. */
@Service()
export class SignInCheck {
  private readonly auth = inject(AuthService);
  private readonly code = inject(OneTimeCode);
  private readonly form = inject(LoginForm);
  private readonly logout = inject(LogoutService);
  private readonly passwordSignIn = inject(PasswordSignIn);
  private readonly ways = inject(SignInWays);

  handleAuthCheck(): void {
    // A sign-in that came to nothing may have left the session of somebody else there.
    forgetOktaSession();
    const request = { domain: this.form.getEmailDomain(), username: this.form.username() };
    this.auth
      .doCheckAuth(request)
      .pipe(takeUntil(this.form.calledOff))
      .subscribe({
        next: (reply) => {
          if (!this.form.isAnswer(reply)) return;
          this.logout.giveUpUnended();
          keepFlags(reply);
          this.lead(signInWay(reply, this.form.oktaLoginFlow()));
        },
        error: () => undefined, // The interceptor has told the user.
      });
  }

  /** Whether a one-time code signs this user in, or is needed beside the password. */
  isOtpAnd2faEnabledForTenant(): void {
    this.code
      .check()
      .pipe(takeUntil(this.form.calledOff))
      .subscribe({
        next: (reply) => {
          if (!this.form.isAnswer(reply)) return;
          // A fingerprint may lead here without the question before.
          this.logout.giveUpUnended();
          this.askForProof(reply);
        },
        error: (error: unknown) => this.form.refuse(textForUsers(error)),
      });
  }

  /** Signs in with what was typed, at the identity service where the user is known there. */
  signIn(): void {
    const atOkta =
      this.form.oktaLoginFlow() && this.form.oktaLogin() && !this.code.otpInfo().loginWithOtp;
    if (!atOkta) this.passwordSignIn.login();
    else if (this.passwordSignIn.isComplete()) {
      this.form.waitFor(this.ways.okta()).subscribe({
        next: (okta) => void okta.clickOktaSignin(),
        error: () => this.goOnWithoutOkta(),
      });
    }
  }

  private lead(way: SignInWay): void {
    switch (way.by) {
      case 'learningPlatform':
        this.leaveForProvider();
        localStorage.setItem(storageKeys.idpAppAuthLink, way.link);
        this.ways
          .learningPlatform()
          .pipe(takeUntil(this.form.calledOff))
          .subscribe((platform) => void platform.handleTalentLMSRedirect(way.idpId));
        return;
      case 'identityProvider':
        this.leaveForProvider();
        this.ways
          .identityProvider()
          .pipe(takeUntil(this.form.calledOff))
          .subscribe((provider) => provider.idpConfigFetch(way.link));
        return;
      case 'password':
        this.form.oktaEnabled.set(way.okta !== 'off');
        this.form.oktaLogin.set(way.okta === 'on');
        this.form.showIdmMigrationLoader.set(way.okta === 'migrates');
        if (way.okta === 'on' && this.form.oktaLoginFlow()) {
          this.ways.okta().subscribe((okta) => okta.initOktaWidget());
        }
        this.isOtpAnd2faEnabledForTenant();
    }
  }

  /** That part of the app was lost on its way. The next try is with the password alone. */
  private goOnWithoutOkta(): void {
    this.form.oktaLoginFlow.set(false);
    this.form.refuse('ERROR_MESSAGES.SIGN_IN_NOT_STARTED');
  }

  private leaveForProvider(): void {
    sessionStorage.setItem(signInFlags.isSSOLogin, trueAsString);
    this.form.step.set('redirect');
  }

  private askForProof(reply: OtpTwoFactorReply): void {
    this.code.offer(reply);
    if (this.form.isTouchIdLogin() && !reply.twoFaEnabled) this.signIn();
    else this.form.step.set('password');
  }
}

/** For the way back from a provider: by then this page is a new one. */
function keepFlags(reply: AuthLinkReply): void {
  const flags = {
    [signInFlags.talentlmsEnabled]: String(isLearningPlatformOn(reply)),
    [signInFlags.oktaEnabled]: String(isTrueValue(reply.oktaEnabled)),
    [signInFlags.ssoId]: reply.ssoId ?? '',
  };
  for (const [name, value] of Object.entries(flags)) sessionStorage.setItem(name, value);
}
