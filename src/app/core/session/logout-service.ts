import { DOCUMENT, Injector, Service, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Subject } from 'rxjs';
import { ActivityService } from '../activity/activity-service';
import { StartEndpoints } from '../constants/start-endpoints';
import { CoreActivities } from '../constants/core-activities';
import { RoutePaths } from '../constants/route-paths';
import { SocketEvents } from '../constants/socket-events';
import { StorageKey, storageKeys } from '../constants/storage-keys';
import { InAppBrowser } from '../device/in-app-browser';
import { isPresent } from '../helpers/blank';
import { HttpService } from '../http/http-service';
import { logError } from '../http/log-error';
import { PermissionStore } from '../permissions/permission-store';
import { SocketService } from '../socket/socket-service';
import { BusyOverlay } from '../state/busy-overlay';
import { SharedDateFilter } from '../state/shared-date-filter';
import { SharedService } from '../state/shared-service';
import { getStorageItem, isVirtualSession } from '../storage/web-storage';
import { CommonService } from '../ui/common-service';
import { NavController } from '../ui/nav-controller';
import { SessionLosses } from '../unsent/session-losses';
import { UnsavedInput } from '../unsent/unsaved-input';
import { removeUnsent } from '../unsent/unsent-messages';
import { IdleWatch } from './idle-watch';
import { InAppForm } from './in-app-form';
import { LogoutMessage, setLogoutMessage } from './logout-message';
import { SessionService } from './session-service';
import { SessionTabs } from './session-tabs';

function worksWithoutServers(url: string): boolean {
  const pages: string[] = [RoutePaths.offlineForms, RoutePaths.viewOfflineForm, RoutePaths.login];
  return pages.includes(url.split('?')[0]);
}

/** Ends the signed-in session on the device and at the server. Every way out leads through here. */
@Service()
export class LogoutService {
  private readonly activity = inject(ActivityService);
  private readonly common = inject(CommonService);
  private readonly dateFilter = inject(SharedDateFilter);
  private readonly http = inject(HttpService);
  private readonly idle = inject(IdleWatch);
  private readonly inAppBrowser = inject(InAppBrowser);
  private readonly inAppForm = inject(InAppForm);
  private readonly injector = inject(Injector);
  private readonly navigation = inject(NavController);
  private readonly overlay = inject(BusyOverlay);
  private readonly permissions = inject(PermissionStore);
  private readonly router = inject(Router);
  private readonly session = inject(SessionService);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);
  private readonly tabs = inject(SessionTabs);
  private readonly unsaved = inject(UnsavedInput);
  private readonly losses = inject(SessionLosses);
  private readonly window = inject(DOCUMENT).defaultView!;

  /** Fires while what the session stored can still be read: the last moment to end it elsewhere. */
  readonly ending = new Subject<void>();
  /** Fires when nothing of the session is left. */
  readonly ended = new Subject<void>();

  /** A service that has to be left as well, on a page of its own, puts its way out here. */
  leave: () => void = () => this.openLoginPage();

  private forced?: Promise<void>;

  /** The user's own sign-out. It asks first where something would be lost. */
  async askToLogout(): Promise<void> {
    const { SignOutQuestion } = await import('./sign-out-question');
    const isMeant = await this.injector.get(SignOutQuestion).mayLoseWords();
    // The page comes last: it takes the answer for its leave.
    if (isMeant && (await this.unsaved.mayLeave())) this.logout();
  }

  /** The servers don't know the session any more. */
  endGoneSession(): void {
    if (!this.shared.offlineLogin()) {
      void this.forceLogout('MESSAGES.SESSION_ENDED');
    } else if (worksWithoutServers(this.router.url)) {
      // Whoever began without a network may be filling in a form, which needs them only to be sent.
      sessionStorage.removeItem(storageKeys.authToken);
      localStorage.removeItem(storageKeys.authToken);
      this.socket.closeSocket();
      // Any other page will lead to the sign-in.
      setLogoutMessage({ message: 'MESSAGES.SESSION_ENDED' });
    } else {
      this.askToSignIn();
    }
  }

  /**
   * For a sign-out that the user did not ask for. The page saves what it can, what waits to be sent
   * gets one more chance, and the login page tells the reason and what was lost. On a phone, messages
   * wait for their writer's next sign-in.
   * @param reason nothing for who has chosen to leave after all
   */
  forceLogout(reason: string, welcome?: string): Promise<void> {
    this.forced ??= this.sendAndLogout(reason, welcome).finally(() => (this.forced = undefined));
    return this.forced;
  }

  /**
   * Also runs whole without a user record, for instance after an expired token.
   * @param notice what the login page tells about it; a link's user hears only what was lost
   */
  logout(navigate = true, notice?: LogoutMessage): void {
    const user = this.shared.userData();
    const isGuest = this.isGuest();
    this.closeWhatIsOpen();
    this.socket.emitEvent(SocketEvents.forseDisconnect, { tenantId: user?.tenantId });
    this.shared.setRouterLink.set('');

    // Both leave now, while the token is stored; nobody waits for the answers.
    this.http
      .doPost({ endpoint: StartEndpoints.logout, payload: {} })
      .subscribe({ error: logError });
    this.activity.trackActivity({
      type: CoreActivities.userAccess,
      name: CoreActivities.userLogout,
      des: {
        data: {
          userName: user?.userName || user?.username,
          currentPage: this.activity.currentPage(),
        },
        desConstant: CoreActivities.logout,
      },
    });

    this.ending.next();
    this.tabs.signOut(notice);
    this.forgetSession(!notice?.message);
    if (notice) setLogoutMessage({ ...notice, userId: user?.userId });
    this.socket.closeSocket();
    if (navigate) {
      this.shared.isSwipeGestureEnabled.set(true);
      this.shared.disableSideMenu.set(false);
      // Who came by a link may have no account to sign in to.
      if (isGuest) this.open(RoutePaths.appLessPage);
      else this.leave();
    }
    this.ended.next();
  }

  /** Whatever lies over the pages may speak of a patient. */
  private closeWhatIsOpen(): void {
    this.inAppForm.closeInAppSession();
    this.inAppBrowser.clearCookies();
    this.common.closeEverything();
  }

  private async sendAndLogout(message: string, welcome?: string): Promise<void> {
    const { outbox } = this.losses;
    const savings = [this.unsaved.save(), this.losses.otherTabs?.save()].filter(isPresent);
    const hasMessages = this.losses.inThisTab().unsent > 0;
    // Where nothing waits, the pages are gone at once.
    if (savings.length > 0 || hasMessages) {
      const before = this.shared.endedSessions;
      this.common.closeEverything();
      const lastWork = hasMessages ? outbox.sendLast() : Promise.resolve();
      const busyText = hasMessages ? 'LOADER_MESSAGES.FAILED_MESSAGE_RESEND' : '';
      await this.overlay.duringSessionEnd(
        lastWork.then(() => Promise.allSettled(savings)),
        busyText,
      );
      if (this.shared.endedSessions !== before) return;
    }
    const isKept = message && this.session.keptDrafts.length > 0;
    const losses = isKept ? { hasLostInput: this.unsaved.isOnlyHere() } : this.losses.inThisTab();
    this.logout(true, { message, welcome, ...losses });
  }

  openLoginPage(): void {
    this.open(RoutePaths.login);
  }

  private open(path: string): void {
    this.navigation.navigateRoot(path).catch(() => {
      // Its code did not arrive. The user's last page must not stay in view for that.
      this.window.location.assign(path);
    });
  }

  private isGuest(): boolean {
    return !!this.shared.userData()?.appLessSession && isVirtualSession();
  }

  /**
   * Somebody signs in where the last session could not be taken up, or went on without a network.
   * Nobody has ended that, so the messages of its user wait on for her; the rest is nothing for the
   * next one.
   */
  giveUpUnended(): void {
    const isUnrestored = !this.shared.userData() && !!getStorageItem(storageKeys.authToken);
    if (!isUnrestored && !this.shared.offlineLogin()) return;
    this.forget([storageKeys.organization, ...this.session.keptDrafts]);
    this.socket.closeSocket();
  }

  /** The servers have to know who began without a network. It costs her nothing that she wrote. */
  askToSignIn(): void {
    this.closeWhatIsOpen();
    this.ending.next();
    this.giveUpUnended();
    setLogoutMessage({ message: 'MESSAGES.SESSION_ENDED' });
    this.openLoginPage();
    this.ended.next();
  }

  /**
   * Leaves nothing of the session on this device. Its server hears of it in `logout` only.
   * @param isMeant the user has signed out. After any other end, a phone keeps what she has written.
   */
  forgetSession(isMeant = true): void {
    const user = this.shared.userData();
    const kept = isMeant ? [] : this.session.keptDrafts;
    // Without a user, whatever waits is of somebody who never signed out.
    if (user && kept.length === 0) removeUnsent(user.userId);
    this.forget(kept);
  }

  private forget(kept?: readonly StorageKey[]): void {
    this.unsaved.release();
    // The router remembers the last page's hand-over until the page after the next.
    delete this.router.lastSuccessfulNavigation()?.extras.state;
    // Its last reports need the stored token.
    this.activity.forgetSession();
    this.session.forgetLink();
    this.session.resetLocalStorage(kept);
    this.idle.stop();
    this.permissions.flush();
    this.dateFilter.resetSelectedDateFilterData();
    this.shared.forgetSession();
  }
}
