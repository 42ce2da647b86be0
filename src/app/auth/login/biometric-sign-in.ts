import { Service, inject } from '@angular/core';
import { catchError, filter, firstValueFrom, from, map, merge, of, takeUntil } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { RoutePaths } from '../../core/constants/route-paths';
import { storageKeys } from '../../core/constants/storage-keys';
import { Keychain } from '../../core/device/keychain';
import { PlatformInfo } from '../../core/device/platform-info';
import { isBlank } from '../../core/helpers/blank';
import { parseJson } from '../../core/helpers/json';
import { HttpService } from '../../core/http/http-service';
import { isUnanswered, isUnreadable } from '../../core/http/request-failure';
import { untold } from '../../core/interceptors/app-http-interceptor';
import { PermissionStore } from '../../core/permissions/permission-store';
import { LogoutService } from '../../core/session/logout-service';
import { forgetOktaSession } from '../../core/session/okta-flow';
import { userOfFinger } from '../../core/session/remembered-names';
import { SessionTabs } from '../../core/session/session-tabs';
import { SessionTimeout } from '../../core/session/session-timeout';
import { SocketService } from '../../core/socket/socket-service';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { UserData } from '../../core/state/user-data';
import { PersistentService } from '../../core/storage/persistent-service';
import { getStorageItem } from '../../core/storage/web-storage';
import { NavController } from '../../core/ui/nav-controller';
import { TextService } from '../../core/ui/text-service';
import { UnsentOnPhone } from '../../core/unsent/unsent-on-phone';
import { LoginForm } from './login-form';
import { SignInCheck } from './sign-in-check';

/** Whoever stands before a patient waits no longer for the forms on the phone. */
const answerMs = 4000;

/** For the next try, once an answer has come after that. */
const slowAnswerMs = 20_000;

/** Signs in with the password that the phone keeps behind a fingerprint or a face. */
@Service()
export class BiometricSignIn {
  private readonly check = inject(SignInCheck);
  private readonly form = inject(LoginForm);
  private readonly http = inject(HttpService);
  private readonly keychain = inject(Keychain);
  private readonly logout = inject(LogoutService);
  private readonly navigation = inject(NavController);
  private readonly overlay = inject(BusyOverlay);
  private readonly permissions = inject(PermissionStore);
  private readonly platform = inject(PlatformInfo);
  private readonly sessionTimeout = inject(SessionTimeout);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);
  private readonly store = inject(PersistentService);
  private readonly tabs = inject(SessionTabs);
  private readonly texts = inject(TextService);
  private readonly unsent = inject(UnsentOnPhone);

  private limitMs = answerMs;

  /** Offers it to the user who signed in last on this phone; without a name it only asks the phone. */
  async fingerprintLogin(userName: string): Promise<void> {
    if (!this.platform.isNative) return;
    try {
      if (!(await this.mayAsk(userName))) return;
      // It has an answer by the time the phone knows the finger.
      const isThere = this.askServers();
      const password = await this.askPhone(userName);
      if (this.isSignedIn()) return;
      this.form.isTouchIdLogin.set(true);
      const isAnswered = await firstValueFrom(this.form.waitFor(this.hasServers(isThere)));
      if (!isAnswered && (await this.signInOffline(userName))) return;
      // Whoever has no forms on the phone hears from here that no server answers.
      if (navigator.onLine) this.signIn(userOfFinger() ?? userName, password);
    } catch {
      // The user declined or didn't wait, or the phone declined. The login page is there to type.
    }
  }

  /**
   * In a cellar or a hotel, phones report a network over which no server answers.
   * @param before what was asked before the finger
   */
  private async hasServers(before: Promise<boolean>): Promise<boolean> {
    if (await Promise.race([before, Promise.resolve(false)])) return true;
    const limit = this.limitMs;
    this.limitMs = answerMs;
    // A phone that has just woken is quicker to show its page than to find its network.
    const answers = merge(before, this.askServers()).pipe(filter(Boolean));
    return Promise.race([
      firstValueFrom(answers, { defaultValue: false }),
      new Promise<boolean>((resolve) => setTimeout(() => resolve(false), limit)),
    ]);
  }

  private async askServers(): Promise<boolean> {
    if (!navigator.onLine) return false;
    const begin = Date.now();
    const request = this.http.doGet({
      endpoint: ApiEndpoints.configuration,
      hasAuthToken: false,
      loader: false,
      context: untold,
    });
    const isThere = await firstValueFrom(
      request.pipe(
        map(() => true),
        catchError((error: unknown) => of(!isUnanswered(error) && !isUnreadable(error))),
      ),
    );
    // Else the forms would be all that a slow network ever leads to.
    if (isThere && Date.now() - begin >= answerMs) this.limitMs = slowAnswerMs;
    return isThere;
  }

  private async mayAsk(userName: string): Promise<boolean> {
    if (!(await this.keychain.isBiometryAvailable())) return false;
    this.form.isTouchIdAvailable.set(true);
    this.form.isTouchIdLogin.set(false);
    if (isBlank(userName) || !(await this.keychain.hasPassword(userName))) return false;
    return !this.isSignedIn();
  }

  /** Some phones answer so late that the user has typed the password meanwhile. */
  private isSignedIn(): boolean {
    // From an offline session the way leads back here as soon as the user leaves the forms.
    const hasSession = !!this.shared.userData() && !this.shared.offlineLogin();
    return hasSession || this.overlay.isStartingSession();
  }

  /** The password, once the phone has recognised its owner. */
  private askPhone(userName: string): Promise<string> {
    // Colleagues share phones, and any of their fingers would open the account of the last one.
    const prompt = this.texts.translate('MESSAGES.USE_FINGER_TO_LOGIN', {
      userName: userOfFinger() ?? userName,
    });
    return this.keychain.readPassword(userName, prompt);
  }

  private signIn(userName: string, password: string): void {
    // The phone may have asked late, when the answer for a typed name was still to come.
    this.form.calledOff.next();
    this.form.username.set(userName);
    this.form.password.set(password);
    const isOkta = localStorage.getItem(storageKeys.touchIdOktaAuth) === AppConstants.trueAsString;
    if (isOkta) this.check.handleAuthCheck();
    else {
      // A sign-in that was called off may have left the session of a colleague there.
      forgetOktaSession();
      this.check.isOtpAnd2faEnabledForTenant();
    }
  }

  /** Fails once the user types instead. What came later would take the place of the next session. */
  private unlessCalledOff<T>(work: Promise<T>): Promise<T> {
    return firstValueFrom(from(work).pipe(takeUntil(this.form.calledOff)));
  }

  /** With what the last sign-in left on this phone: enough to fill forms, not for more. */
  private async signInOffline(userName: string): Promise<boolean> {
    const kept = await this.unlessCalledOff(this.store.getOfflineUserData(userName));
    const user = parseJson<UserData>(kept?.userData ?? '');
    if (!user) return false;
    // Once the network is back, the token of who never signed out here would go with all that this
    // user sends.
    if (this.tabs.lastUser() !== String(user.userId)) this.logout.giveUpUnended();
    await this.unlessCalledOff(this.unsent.changeTo(user.userId));
    // The copy is that of the last sign-in by password; the session may have been opened anew since.
    const authenticationToken = getStorageItem(storageKeys.authToken) || user.authenticationToken;
    this.shared.userData.set({ ...user, authenticationToken });
    if (!this.settings.isOfflineFormsEnabled()) {
      // Left there it would pass for a session, with a menu and a countdown over the login page.
      this.shared.userData.set(undefined);
      return false;
    }
    this.shared.offlineLogin.set(true);
    this.sessionTimeout.setSessionTimeoutTime();
    this.permissions.setPermissions(user.privileges);
    // It waits for the network; without a user the start has opened none.
    this.socket.connectSocket();
    this.form.username.set('');
    this.form.password.set('');
    await this.navigation.navigateRoot(RoutePaths.offlineForms);
    return true;
  }
}
