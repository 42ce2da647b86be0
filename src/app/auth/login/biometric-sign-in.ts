import { Service, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { RoutePaths } from '../../core/constants/route-paths';
import { storageKeys } from '../../core/constants/storage-keys';
import { Keychain } from '../../core/device/keychain';
import { PlatformInfo } from '../../core/device/platform-info';
import { isBlank } from '../../core/helpers/blank';
import { parseJson } from '../../core/helpers/json';
import { PermissionStore } from '../../core/permissions/permission-store';
import { LogoutService } from '../../core/session/logout-service';
import { userOfFinger } from '../../core/session/remembered-names';
import { SessionTabs } from '../../core/session/session-tabs';
import { SessionTimeout } from '../../core/session/session-timeout';
import { SocketService } from '../../core/socket/socket-service';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { UserData } from '../../core/state/user-data';
import { PersistentService } from '../../core/storage/persistent-service';
import { getStorageItem } from '../../core/storage/web-storage';
import { NavController } from '../../core/ui/nav-controller';
import { TextService } from '../../core/ui/text-service';
import { LoginForm } from './login-form';
import { SignInCheck } from './sign-in-check';

/** Signs in with the password that the phone keeps behind a fingerprint or a face. */
@Service()
export class BiometricSignIn {
  private readonly check = inject(SignInCheck);
  private readonly form = inject(LoginForm);
  private readonly keychain = inject(Keychain);
  private readonly logout = inject(LogoutService);
  private readonly navigation = inject(NavController);
  private readonly permissions = inject(PermissionStore);
  private readonly platform = inject(PlatformInfo);
  private readonly sessionTimeout = inject(SessionTimeout);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);
  private readonly store = inject(PersistentService);
  private readonly tabs = inject(SessionTabs);
  private readonly texts = inject(TextService);

  /** Offers it to the user who signed in last on this phone; without a name it only asks the phone. */
  async fingerprintLogin(userName: string): Promise<void> {
    if (!this.platform.isNative) return;
    try {
      const password = await this.askPhone(userName);
      if (password === undefined) return;
      this.form.isTouchIdLogin.set(true);
      if (navigator.onLine) this.signIn(userOfFinger() ?? userName, password);
      else await this.signInOffline(userName);
    } catch {
      // The user declined, or the phone did. The login page is there to type.
    }
  }

  /** The password, once the phone has recognised its owner. */
  private async askPhone(userName: string): Promise<string | undefined> {
    if (!(await this.keychain.isBiometryAvailable())) return undefined;
    this.form.isTouchIdAvailable.set(true);
    this.form.isTouchIdLogin.set(false);
    // From an offline session the way leads back here as soon as the user leaves the forms.
    const isSignedIn = this.shared.userData() && !this.shared.offlineLogin();
    if (isBlank(userName) || isSignedIn) return undefined;
    if (!(await this.keychain.hasPassword(userName))) return undefined;
    // Colleagues share phones, and any of their fingers would open the account of the last one.
    const prompt = this.texts.translate('MESSAGES.USE_FINGER_TO_LOGIN', {
      userName: userOfFinger() ?? userName,
    });
    return this.keychain.readPassword(userName, prompt);
  }

  private signIn(userName: string, password: string): void {
    this.form.username.set(userName);
    this.form.password.set(password);
    const isOkta = localStorage.getItem(storageKeys.touchIdOktaAuth) === AppConstants.trueAsString;
    if (isOkta) this.check.handleAuthCheck();
    else this.check.isOtpAnd2faEnabledForTenant();
  }

  /** With what the last sign-in left on this phone: enough to fill forms, not for more. */
  private async signInOffline(userName: string): Promise<void> {
    const kept = await this.store.getOfflineUserData(userName);
    const user = parseJson<UserData>(kept?.userData ?? '');
    if (!user) return;
    // Once the network is back, the token of who never signed out here would go with all that this
    // user sends.
    if (this.tabs.lastUser() !== String(user.userId)) this.logout.giveUpUnended();
    // The copy is that of the last sign-in by password; the session may have been opened anew since.
    const authenticationToken = getStorageItem(storageKeys.authToken) || user.authenticationToken;
    this.shared.userData.set({ ...user, authenticationToken });
    if (!this.settings.isOfflineFormsEnabled()) {
      // Left there it would pass for a session, with a menu and a countdown over the login page.
      this.shared.userData.set(undefined);
      return;
    }
    this.shared.offlineLogin.set(true);
    this.sessionTimeout.setSessionTimeoutTime();
    this.permissions.setPermissions(user.privileges);
    // It waits for the network; without a user the start has opened none.
    this.socket.connectSocket();
    this.form.username.set('');
    this.form.password.set('');
    await this.navigation.navigateRoot(RoutePaths.offlineForms);
  }
}
