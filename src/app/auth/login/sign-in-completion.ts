/*
 * Turns the server's reply to a sign-in into either a refusal shown on the form or an open session
 * and the next page. The reply is first judged by refusalOf; if it passes, it is joined with the
 * typed user name and goes through begin, which prepares the phone, opens the session and then
 * moves on. That order matters, since the pages opened last rely on the user, permissions and
 * token stored before. Slow extras such as the video token and the keychain are started without
 * being awaited, so they cannot hold up the way to the next page.
 */
import { Injector, Service, inject } from '@angular/core';
import { ActivityService } from '../../core/activity/activity-service';
import { StartConstants } from '../../core/constants/start-constants';
import { CoreActivities } from '../../core/constants/core-activities';
import { RoutePaths } from '../../core/constants/route-paths';
import { storageKeys } from '../../core/constants/storage-keys';
import { Keychain } from '../../core/device/keychain';
import { PlatformInfo } from '../../core/device/platform-info';
import { isBlank } from '../../core/helpers/blank';
import { PermissionStore } from '../../core/permissions/permission-store';
import { PushService } from '../../core/push/push-service';
import { LoginResponse } from '../../core/session/auth-service';
import { SessionService } from '../../core/session/session-service';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { SessionTimeout } from '../../core/session/session-timeout';
import { AppSocketEvents } from '../../core/session/app-socket-events';
import { SocketService } from '../../core/socket/socket-service';
import { hasTemporaryPassword } from '../../core/session/temporary-password';
import { SessionIdleTime } from '../../core/state/session-idle-time';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { UserData } from '../../core/state/user-data';
import { setStorageItem } from '../../core/storage/web-storage';
import { CommonService } from '../../core/ui/common-service';
import { NavController } from '../../core/ui/nav-controller';
import { TextService } from '../../core/ui/text-service';
import { VideoCallLink } from '../../core/video/video-call-link';
import { PatientWelcome } from '../patient-welcome';
import { TemporaryPassword } from '../temporary-password';
import { FirstLoginReport } from './first-login-report';
import { LoginForm } from './login-form';
import { OneTimeCode } from './one-time-code';
import { refusalOf } from './refusal';

const { falseAsString, trueAsString } = StartConstants;

/** Where every way to sign in ends: the server's answer becomes a session, or a word to the user. */
@Service()
export class SignInCompletion {
  private readonly activity = inject(ActivityService);
  private readonly code = inject(OneTimeCode);
  private readonly common = inject(CommonService);
  private readonly firstLogin = inject(FirstLoginReport);
  private readonly form = inject(LoginForm);
  private readonly idle = inject(SessionIdleTime);
  private readonly injector = inject(Injector);
  private readonly keychain = inject(Keychain);
  private readonly navigation = inject(NavController);
  private readonly overlay = inject(BusyOverlay);
  private readonly permissions = inject(PermissionStore);
  private readonly platform = inject(PlatformInfo);
  private readonly push = inject(PushService);
  private readonly session = inject(SessionService);
  private readonly sessionTimeout = inject(SessionTimeout);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);
  private readonly socketEvents = inject(AppSocketEvents);
  private readonly temporaryPassword = inject(TemporaryPassword);
  private readonly texts = inject(TextService);
  private readonly video = inject(VideoCallLink);
  private readonly welcome = inject(PatientWelcome);

  /**
   * Resolves after a refusal as well, so a caller can't tell from the promise whether a session
   * was opened. It rejects when preparing the phone, opening the session or navigating fails.
   */
  async manageDataAfterLoginSuccess(reply: LoginResponse): Promise<void> {
    this.common.dismissPopover();
    const refusal = refusalOf(reply);
    if (refusal) {
      this.code.resetOtpFields();
      // The server gave no reason, so the form shows no message and the log gets no entry; the
      // one-time code fields are reset all the same.
      if (!refusal.text) return;
      this.form.refuse(refusal.text);
      this.trackErrorLogin(refusal.report);
      return;
    }
    // The typed name is put last and therefore wins over a userName in the reply.
    const user = { ...reply, userName: this.form.username() } as UserData;
    // The next page may still have to arrive, and this one must not sign in once more meanwhile.
    this.overlay.beginStart('session');
    // finally lifts the overlay after a failure too; otherwise the login page would stay blocked
    // with no way to try again.
    await this.begin(user).finally(() => this.overlay.endStart('session'));
  }

  /**
   * The message may be a translation key, such as the one for a wrong password, and is translated
   * so that the log holds readable text.
   */
  trackErrorLogin(message: string): void {
    this.activity.trackActivity({
      type: CoreActivities.userAccess,
      name: CoreActivities.authException,
      des: {
        data: { userName: this.form.username(), message: this.texts.translate(message) },
        desConstant: CoreActivities.authExceptionDescription,
      },
    });
  }

  private async begin(user: UserData): Promise<void> {
    if (this.platform.isNative) {
      // Loaded on demand, so a browser does not fetch the phone's part. For the same reason it
      // comes from the injector here and not from a field, which would need a static import.
      const { PhoneSession } = await import('../../core/session/phone-session');
      await this.injector.get(PhoneSession).prepare(user);
    }
    this.openSession(user);
    await this.moveOn(user);
  }

  /**
   * Runs in one go without awaiting anything. The user and the permissions are set first, because
   * later steps such as joining the socket and choosing sites belong to the user who is now signed
   * in.
   */
  private openSession(user: UserData): void {
    this.shared.userData.set(user);
    this.permissions.setPermissions(user.privileges);
    sessionStorage.setItem(storageKeys.isVirtual, falseAsString);
    setStorageItem({ key: storageKeys.authToken, value: user.authenticationToken });
    localStorage.setItem(storageKeys.showBanner, trueAsString);
    this.chooseSites(user);

    this.socket.socketInit = true;
    this.socketEvents.joinAppSocket();
    if (this.platform.isNative) this.push.nativePushNotificationEnable();
    this.sessionTimeout.setSessionTimeoutTime();
    // Handed to the idle service and not awaited: preparing video calls may happen after the next
    // page has opened.
    void this.idle.use(() => this.initVideoChat(user));
    // The one-time code has done its work; what the server said about it must not steer a later
    // sign-in.
    this.code.resetOtpInfo();
    this.activity.trackOpening({
      type: CoreActivities.userAccess,
      name: CoreActivities.userLogin,
      des: {
        data: { userName: user.userName, activeLogins: '0' },
        desConstant: CoreActivities.login,
      },
    });
    this.firstLogin.updateFirstLogin(user);
  }

  /** Staff of several sites start with lists that show their usual ones. */
  private chooseSites({ mySites = [], defaultSitesFilter }: UserData): void {
    // Patients and staff of a single site leave here, and no selection is stored for them.
    if (!this.settings.hasSeveralSites || this.settings.loggedUserIsPatient()) return;
    // With sites 7 and 9 and no usual ones, the lists start with both; with 9 as the usual one,
    // they start with 9 alone.
    this.session.setDefaultSelectedIds(isBlank(defaultSitesFilter) ? mySites : defaultSitesFilter);
  }

  private initVideoChat(user: UserData): void {
    // For Ann Lee at Larkfield this gives "Ann Lee-Larkfield".
    const userName = `${user.displayName}-${user.tenantName}`;
    this.video.generateVidyoTocken({ source: 'login', userName }).subscribe({
      next: ({ token }) => {
        this.shared.vidyoToken.set(token);
        setStorageItem({ key: storageKeys.vidyoToken, value: token });
        this.video.callAllFunction();
      },
      error: () => undefined, // Calls can wait; the user has come for more than them.
    });
    // Does not depend on the token request above, and is skipped when the plugin is already
    // loaded.
    if (!this.video.checkVideoPluginLoaded()) {
      this.video.init('vidyo', { maxParticipants: 5, userData: user });
    }
  }

  /**
   * A temporary password ends the way here early: no welcome, nothing put into the keychain, and a
   * link from a notification is left unread.
   */
  private async moveOn(user: UserData): Promise<void> {
    if (hasTemporaryPassword(user)) {
      // The reset page gets the password the user has just typed. It must be kept before
      // navigating, as that page may ask for it at once.
      this.temporaryPassword.keep(this.form.password());
      await this.navigation.navigateRoot(RoutePaths.resetPassword);
      return;
    }
    if (user.first_login) this.welcome.show();
    // Some phones take long to answer, or never do.
    void this.keepPassword();
    await this.routeAfterLogin();
  }

  /** For the next sign-in on this phone, behind its fingerprint or face check. */
  private async keepPassword(): Promise<void> {
    // Read before the first await, because the form may have changed by the time the phone
    // answers.
    const [userName, password] = [this.form.username(), this.form.password()];
    // Under the former name, if it has changed since.
    const isKept = this.form.isTouchIdLogin() && !localStorage.getItem(storageKeys.touchIdUsername);
    // Nothing to do in a browser, after a fingerprint sign-in whose stored name is still current,
    // or when no password was typed, as with a one-time code.
    if (!this.platform.isNative || isKept || !password) return;
    // The presence of the entry counts, not its value; even an empty one means the identity
    // service was used.
    const isOkta = localStorage.getItem(storageKeys.oktaLogin) !== null;
    if (!(await this.hasBiometry())) return;
    // These entries are written before the keychain is tried and stay if it fails.
    localStorage.setItem(storageKeys.touchIdKey, userName);
    localStorage.removeItem(storageKeys.touchIdUsername);
    localStorage.setItem(storageKeys.touchIdOktaAuth, isOkta ? trueAsString : falseAsString);
    try {
      await this.keychain.keepPassword(userName, password);
    } catch {
      // Next time the user types it again.
    }
  }

  /** The login page has asked too, but on a slow network whoever types fast is here before that. */
  private async hasBiometry(): Promise<boolean> {
    if (this.form.isTouchIdAvailable()) return true;
    // A phone that fails to answer the question counts as one without a reader.
    return this.keychain.isBiometryAvailable().catch(() => false);
  }

  /** Opens what a tapped notification asked for while nobody was signed in, else the home page. */
  private async routeAfterLogin(): Promise<void> {
    // An empty link falls through to the home page.
    const next = this.shared.setRouterLink() || RoutePaths.home;
    // Cleared before navigating, so the link is used up even if the page fails to open.
    this.shared.setRouterLink.set('');
    await this.navigation.navigateRoot(next, { replaceUrl: true });
  }
}
