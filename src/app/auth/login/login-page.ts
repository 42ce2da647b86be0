/*
 * Leads a user through signing in one question at a time, with the step in the shared form saying
 * what is asked. The constructor resets that form and reads the URL, which may hold a partner
 * launch or a return from an identity provider instead. Entering the view passes such a return on,
 * then sends signed-in users home or shows why the last session ended. Leaving it clears what was
 * typed and fires calledOff, which ends whatever still waits.
 */
import {
  Component,
  DestroyRef,
  ElementRef,
  Injector,
  afterRenderEffect,
  computed,
  inject,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Params, Router } from '@angular/router';
import { Subscription } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { AppIdentity } from '../../core/config/app-identity';
import { BrandService } from '../../core/config/brand-service';
import { RoutePaths } from '../../core/constants/route-paths';
import { storageKeys } from '../../core/constants/storage-keys';
import { PlatformInfo } from '../../core/device/platform-info';
import { focusAtStart } from '../../core/helpers/focus-at-start';
import { AuthService } from '../../core/session/auth-service';
import { LogoutMessage, takeLogoutMessage } from '../../core/session/logout-message';
import { retrySession } from '../../core/session/session-retry';
import { SessionService } from '../../core/session/session-service';
import { SsoReturn } from '../../core/state/shared-events';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { NavController } from '../../core/ui/nav-controller';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import type { PageWithInput } from '../../core/unsent/unsaved-input';
import { EyeButtonComponent } from '../../shared-ui/eye-button/eye-button-component';
import { FieldComponent } from '../../shared-ui/field/field-component';
import { PatientWelcome } from '../patient-welcome';
import { CodeBlock } from './code-block';
import { isPartnerLaunch, providerReturn } from './login-url';
import { LoginForm } from './login-form';
import { LoginFooter } from './login-footer';
import { OneTimeCode } from './one-time-code';
import { PasswordSignIn } from './password-sign-in';
import { SignInCheck } from './sign-in-check';
import { SignInWays } from './sign-in-ways';

/** Where signed-out users start: who are you, and then whatever proves it. */
@Component({
  selector: 'app-login',
  imports: [CodeBlock, EyeButtonComponent, FieldComponent, LoginFooter, TranslatePipe],
  templateUrl: './login-page.html',
  styleUrl: './login-page.scss',
})
export class LoginPage implements Pick<PageWithInput, 'stepBack'> {
  protected readonly code = inject(OneTimeCode);
  protected readonly form = inject(LoginForm);
  private readonly activity = inject(ActivityService);
  private readonly auth = inject(AuthService);
  private readonly brand = inject(BrandService);
  private readonly check = inject(SignInCheck);
  private readonly injector = inject(Injector);
  private readonly navigation = inject(NavController);
  private readonly overlay = inject(BusyOverlay);
  private readonly passwordSignIn = inject(PasswordSignIn);
  private readonly platform = inject(PlatformInfo);
  private readonly router = inject(Router);
  private readonly session = inject(SessionService);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly ways = inject(SignInWays);
  private readonly welcome = inject(PatientWelcome);

  private readonly usernameBox = viewChild<ElementRef<HTMLInputElement>>('usernameBox');
  private readonly passwordBox = viewChild<ElementRef<HTMLInputElement>>('passwordBox');

  protected readonly isShowPassword = signal(false);
  /** Why the user is here. It stays in view, since many look at the screen only hours later. */
  protected readonly notice = signal<LogoutMessage | undefined>(undefined);
  /** There is a session, but the servers could not be asked whose it is. */
  protected readonly canResume = signal(false);
  /**
   * The alias picks the folder: 'north' gives assets/organizations/north/images/vb-logo.png.
   * Without a brand configuration the theme's name takes its place.
   */
  protected readonly setSrcLogo = computed(() => {
    const alias = this.brand.brandConfig()?.alias ?? AppIdentity.theme;
    return `assets/organizations/${alias}/images/vb-logo.png`;
  });
  protected readonly hasPasswordField = computed(() => !this.code.otpInfo().loginWithOtp);
  /**
   * The code may replace the password or come on top of it; only in the first case does
   * hasPasswordField turn false.
   */
  protected readonly hasCodeBlock = computed(
    () =>
      this.form.step() === 'password' &&
      (this.code.otpInfo().loginWithOtp || this.code.otp2faInfo().twoFaEnabled),
  );
  /**
   * With a second factor the code is asked for anyway, so there is nothing to switch to.
   */
  protected readonly canSwitchToCode = computed(() => {
    const { otpEnabled, twoFaEnabled } = this.code.otp2faInfo();
    return otpEnabled && !twoFaEnabled;
  });

  /** The overlay blocks taps, not the keyboard. */
  protected readonly isBusy = this.overlay.isShown;

  /**
   * Read once, when the page is created: a network that comes back later does not change what
   * isSignedIn answers.
   */
  private readonly networkOnline = navigator.onLine;
  private hasReadUrl = false;
  private returned?: SsoReturn;
  private ssoReturns?: Subscription;

  constructor() {
    // Has to come before the URL is read, since readUrl may set the step to 'partnerLaunch' or
    // 'returned' and a reset would put it back to 'username'.
    this.form.reset();
    // The route hands over its present query on subscribing, so readUrl has run once before the
    // view is first entered, and ionViewWillEnter can rely on the step and on returned.
    inject(ActivatedRoute)
      .queryParams.pipe(takeUntilDestroyed())
      .subscribe((query) => this.readUrl(query));
    inject(DestroyRef).onDestroy(() => this.form.calledOff.next());
    this.moveFocus();
  }

  /**
   * Runs on every entry, while the constructor runs once for each page created.
   */
  ionViewWillEnter(): void {
    if (this.platform.isNative) {
      const lastUser = localStorage.getItem(storageKeys.touchIdKey) ?? '';
      void import('./biometric-sign-in').then(({ BiometricSignIn }) =>
        this.injector.get(BiometricSignIn).fingerprintLogin(lastUser),
      );
    }
    // Subscribing comes first, so that the return pushed on the next line reaches takeReturn. It
    // is then forgotten, or a later entry would hand in the same code again.
    this.ssoReturns = this.shared.ssoLoginValueGet.subscribe((value) => this.takeReturn(value));
    if (this.returned) this.shared.ssoLoginValueGet.next(this.returned);
    this.returned = undefined;

    // A partner launch decides itself where the user goes, so neither the home page nor a logout
    // notice may come in between.
    if (this.form.step() === 'partnerLaunch') return;
    if (this.isSignedIn()) void this.navigation.navigateRoot(RoutePaths.home, { replaceUrl: true });
    else {
      this.activity.pageAccess('TITLES.LOGIN');
      this.showLogoutMessage();
    }
  }

  ionViewDidLeave(): void {
    // Both the notice and isTouchIdLogin are read before the resets below clear them; the constant
    // keeps the notice for the import, which finishes later.
    const notice = this.notice();
    // The phone's question for the finger has covered it.
    if (notice && this.form.isTouchIdLogin()) {
      void import('./missed-notice').then(({ MissedNotice }) =>
        this.injector.get(MissedNotice).tell(notice),
      );
    }
    this.ssoReturns?.unsubscribe();
    this.isShowPassword.set(false);
    this.notice.set(undefined);
    this.canResume.set(false);
    this.code.resetOtpInfo();
    this.form.reset();
    // Resetting the form empties its fields but stops nothing that is under way; this does.
    this.form.calledOff.next();
  }

  /** From the password back to the user name, which may be misspelled. */
  stepBack(): boolean {
    // Answers true only if it has taken the step. At any other question, or while something is
    // awaited, nothing changes.
    if (this.form.step() !== 'password' || this.isBusy()) return false;
    this.resetPassword();
    return true;
  }

  /** The main button: on to the next question, or sign in. */
  protected getAuthAppURL(): void {
    // Without this, pressing Enter during a request would start a second sign-in.
    if (this.isBusy()) return;
    if (this.form.step() === 'password') {
      this.check.signIn();
    } else {
      // Calling off has to come before handleAuthCheck, or it would end the check just begun. A
      // blank name stops here, with a problem on the username field that brings the focus there.
      this.resetPassword();
      if (this.form.checkEmail()) this.check.handleAuthCheck();
    }
  }

  protected resetPassword(): void {
    this.form.calledOff.next();
    this.passwordSignIn.resetPassword();
  }

  /**
   * A template reaches only members of its component, so the imported function is held as one.
   */
  protected readonly resume = retrySession;

  protected showHidePassword(): void {
    this.isShowPassword.update((isShown) => !isShown);
  }

  /**
   * The signal is set first because manageUsernamePersistence reads it. Switching off forgets a
   * stored name at once, without waiting for a sign-in.
   */
  protected handleRememberMeChange(isOn: boolean): void {
    this.form.rememberMe.set(isOn);
    this.form.manageUsernamePersistence();
  }

  protected goToForgotUsernamePage(): void {
    void this.navigation.navigateForward('/forgot-username');
  }

  protected goToForgotPasswordPage(): void {
    void this.navigation.navigateForward(RoutePaths.forgotPassword);
  }

  /** Without a network at the start, a stored session may be worth nothing. */
  private isSignedIn(): boolean {
    return this.settings.isUserLoggedIn() && !this.shared.offlineLogin() && this.networkOnline;
  }

  /**
   * Reached only when isSignedIn has said no. A session that AuthService still knows of is then
   * one to offer for resuming, not one to go home with.
   */
  private showLogoutMessage(): void {
    const notice = takeLogoutMessage();
    this.canResume.set(this.auth.isUserLoggedIn());
    this.notice.set(notice);
    if (notice) this.welcome.show(notice.welcome);
  }

  private readUrl(query: Params): void {
    // Comes first and returns early, so a launch neither chooses an organization nor loses its
    // query, which harbrookWorkflow needs. The start overlay is ended here only if partnerLaunch
    // fails.
    if (isPartnerLaunch(query)) {
      this.form.step.set('partnerLaunch');
      this.overlay.beginStart('partner');
      this.ways.partnerLaunch().subscribe({
        next: (launch) => launch.harbrookWorkflow(query),
        error: () => this.overlay.endStart('partner'),
      });
      return;
    }
    // Opened with ?source=north, the page chooses by 'north' and then navigates to itself without
    // a query. That second, empty query stops here; otherwise it would choose again with
    // undefined.
    const isPlain = Object.keys(query).length === 0;
    // The query is dropped below; that is no new visit, so it chooses nothing.
    if (isPlain && this.hasReadUrl) return;
    this.hasReadUrl = true;
    this.returned = providerReturn(query, location.href);
    // Who is on the way back has chosen before leaving.
    if (this.returned) this.form.step.set('returned');
    else this.brand.chooseOrganization(query['source']);
    // The navigation that brought the user here has to end first. Signed-in users go on to their
    // home page, which this one would call back.
    if (!isPlain && !this.isSignedIn()) {
      setTimeout(() => void this.router.navigateByUrl(RoutePaths.login, { replaceUrl: true }));
    }
  }

  /** The user comes back from an identity provider. */
  private takeReturn(value: Partial<SsoReturn>): void {
    if (value.email) {
      // The answer for a typed name may still be to come.
      this.form.calledOff.next();
      this.form.username.set(value.email);
      return;
    }
    // What providerReturn builds has a code, state, url and scheme but no email, so it ends up
    // here.
    this.ways.identityProvider().subscribe((provider) => provider.takeReturn(value));
  }

  /** Each question, and each thing that is missing, is where the user types next. */
  private moveFocus(): void {
    const boxes = { username: this.usernameBox, password: this.passwordBox };
    let isStart = true;
    // Runs again whenever one of the boxes appears or is replaced, and prefers the user name. Only
    // the first run uses focusAtStart, even if it finds no box.
    afterRenderEffect(() => {
      const box = this.usernameBox() ?? this.passwordBox();
      if (box && isStart) focusAtStart(box.nativeElement);
      else box?.nativeElement.focus();
      isStart = false;
    });
    afterRenderEffect(() => {
      const field = this.form.problem()?.field;
      // Reading the box untracked ties this to the problem alone. As refuse sets a new object each
      // time, the same mistake made twice moves the focus twice.
      if (field && field !== 'code') untracked(boxes[field])?.nativeElement.focus();
    });
  }
}
