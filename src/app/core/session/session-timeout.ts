import { Injector, Service, inject, signal } from '@angular/core';
import { Subject, firstValueFrom } from 'rxjs';
import { ActivityService } from '../activity/activity-service';
import { ServerConfigService } from '../server-config/server-config-service';
import { StartConstants } from '../constants/start-constants';
import { StartConfigKeys } from '../constants/start-config-keys';
import { CoreActivities } from '../constants/core-activities';
import { isNumeric } from '../helpers/blank';
import { SharedService } from '../state/shared-service';
import { TenantSettings } from '../state/tenant-settings';
import { CommonService } from '../ui/common-service';
import { TextService } from '../ui/text-service';
import { IdleWatch } from './idle-watch';
import { InAppForm } from './in-app-form';
import { LogoutService } from './logout-service';
import { OpenCountdown, SESSION_COUNTDOWN } from './session-countdown';
import { SessionService } from './session-service';
import { SessionTabs } from './session-tabs';
import { UpdatePrompt } from './update-prompt';

const { inAppAddOnFromPath } = StartConstants;

const keepAliveIntervalMs = 10_000;

/** Ends a session that nobody uses: the countdown, its popover, and what follows at zero. */
@Service()
export class SessionTimeout {
  private readonly activity = inject(ActivityService);
  private readonly common = inject(CommonService);
  private readonly config = inject(ServerConfigService);
  private readonly idle = inject(IdleWatch);
  private readonly inAppForm = inject(InAppForm);
  private readonly injector = inject(Injector);
  private readonly logoutService = inject(LogoutService);
  private readonly session = inject(SessionService);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly tabs = inject(SessionTabs);
  private readonly texts = inject(TextService);
  private readonly loadCountdown = inject(SESSION_COUNTDOWN);
  private readonly updates = inject(UpdatePrompt);

  /** Minutes without activity after which the session ends. */
  sessionTimeout = 10;
  /** The last seconds of them, which are counted down. */
  warningTimeout = 30;
  isAppMinimize = false;
  /** Whole seconds since 1970. */
  userLastActivityTimeStamp = 0;
  /** The countdown popover is open. */
  readonly sessionModal = signal(false);
  /** The session expired over a form in the in-app browser, which is being saved as a draft. */
  readonly sessionTimedOutInInappBrowser = this.shared.ofSession(false);
  /** The app came back to the front. */
  readonly resumed = new Subject<void>();

  private countdown?: OpenCountdown;
  private keepAliveTimer?: ReturnType<typeof setInterval>;

  /** Follows the idle watch; called once at start. */
  setSessionTimeout(): void {
    this.idle.activity.subscribe(() => this.setidleTimeStamp());
    this.idle.idleEnd.subscribe(() => void this.updates.checkBuildHashAndNotify());
    this.idle.warning.subscribe((secondsLeft) => this.onTimeOutWarning(secondsLeft));
    this.idle.timeout.subscribe(() => this.onTimeOut());
    // However the session ends, its countdown must not stay over the login page.
    this.logoutService.ended.subscribe(() => this.forgetCountdown());
    if (this.settings.isUserLoggedIn()) this.setSessionTimeoutTime();
  }

  /**
   * For a start of the phone app, where closing it ends no session: whether too much time has passed
   * since somebody used it.
   */
  hasExpiredWhileClosed(): boolean {
    this.readTimes();
    this.userLastActivityTimeStamp = this.tabs.lastActivity();
    return this.userLastActivityTimeStamp > 0 && this.remaining() <= 0;
  }

  /** Reads the tenant's times and starts the watch anew; called at every sign-in. */
  setSessionTimeoutTime(): void {
    this.readTimes();
    this.resetSessionTimeout();
  }

  private readTimes(): void {
    const { sessionTimeoutMinutes, sessionTimeoutWarningSeconds } = this.config.localConfig();
    const minutes = Number(this.settings.getConfigValue(StartConfigKeys.sessionTimeout));
    const warning = this.settings.getConfigValue(StartConfigKeys.sessionTimeoutWarning);
    this.sessionTimeout = minutes > 0 ? minutes : sessionTimeoutMinutes;
    this.warningTimeout = isNumeric(warning) ? Number(warning) : sessionTimeoutWarningSeconds;
  }

  /** Gives the session its whole time again; with false nothing ends it any more. */
  resetSessionTimeout(restart = true): void {
    clearInterval(this.keepAliveTimer);
    // What is noted of this second may be of the user before.
    this.userLastActivityTimeStamp = 0;
    this.setidleTimeStamp();
    if (restart) {
      this.watchRemaining();
      return;
    }
    this.idle.stop();
    // Nobody touches the page during a call, and the other tabs must not take that for idleness.
    this.keepAliveTimer = setInterval(() => this.setidleTimeStamp(), keepAliveIntervalMs);
  }

  /** Answers an open countdown as a user does who wants to stay. */
  keepSession(): void {
    if (!this.sessionModal()) return;
    this.forgetCountdown();
    this.continueSession();
  }

  setidleTimeStamp(): void {
    const now = Math.floor(Date.now() / 1000);
    // Moving a mouse counts dozens of times a second.
    if (now === this.userLastActivityTimeStamp) return;
    this.userLastActivityTimeStamp = now;
    this.tabs.recordActivity(now);
  }

  /** The app went out of sight. */
  pause(): void {
    this.isAppMinimize = true;
    this.shared.appMinimized.next(true);
  }

  /** The app is in front again: what is left of the session counts from the last activity. */
  resume(): void {
    void this.updates.checkBuildHashAndNotify();
    this.isAppMinimize = false;
    const user = this.shared.userData();
    if (!this.isInCall() && !user?.appLessSession) {
      this.syncActivityFromOtherTabs();
      const remaining = this.remaining();
      if (user && remaining > 0) {
        this.watchRemaining(remaining);
        // An open question still waits for its answer.
        if (this.sessionModal()) this.idle.clearInterrupts();
        this.shared.appMinimized.next(false);
      } else {
        this.common.dismissPopover();
        if (user) this.end();
      }
    }
    this.resumed.next();
  }

  /**
   * For what reaches the app before it learns that it is in front again: on a phone or computer that
   * slept, no timer has noticed that the session's time is over. Resolves when nothing of it is left.
   */
  async endIfExpired(): Promise<void> {
    if (this.isInCall() || this.remaining() > 0 || !this.isTimed()) return;
    if (this.isActiveInOtherTab()) return;
    this.isAppMinimize = false;
    const isOver = firstValueFrom(this.logoutService.ended);
    this.end();
    await isOver;
  }

  /** The form viewer watches for the saved draft and asks again while there are retries left. */
  executeSaveAsDraft(retriesLeft: number = StartConstants.saveAsDraftMaxRetry): void {
    this.inAppForm.askForDraft();
    const retry = `(${StartConstants.saveAsDraftMaxRetry + 1 - retriesLeft})`;
    this.activity.trackActivity({
      type: CoreActivities.forms,
      name: CoreActivities.formSaveAsDraftOnSessionExpiry,
      des: {
        data: { userEmail: this.userName(), retry },
        desConstant: CoreActivities.formSaveAsDraftOnSessionExpiryDes,
      },
    });
    this.inAppForm.inAppBrowserExecuteAddOnScript({
      message: this.texts.translate('MESSAGES.SAVE_AS_DRAFT_SESSION_TIMEOUT', {
        retry: retriesLeft,
      }),
      from: inAppAddOnFromPath.message,
    });
    this.sessionTimedOutInInappBrowser.set(true);
  }

  closeInAppOnSessionTimeout(draftSaved = false, kind: string = StartConstants.forms): void {
    this.sessionTimedOutInInappBrowser.set(false);
    const isForm = kind === StartConstants.forms;
    if (isForm) {
      this.reportTimeout(
        draftSaved
          ? CoreActivities.sessionTimeoutFormDraftSuccessDes
          : CoreActivities.sessionTimeoutFormDraftFailedDes,
      );
    }
    const formReason = draftSaved
      ? 'MESSAGES.SAVE_AS_DRAFT_SESSION_TIMEOUT_SUCCESS'
      : 'MESSAGES.SAVE_AS_DRAFT_SESSION_TIMEOUT_FAILED';
    void this.logoutService.forceLogout(isForm ? formReason : 'MESSAGES.SESSION_EXPIRED');
  }

  /** Seconds until the session ends, reckoned from the last activity. */
  private remaining(): number {
    const away = Math.round(Date.now() / 1000) - this.userLastActivityTimeStamp;
    return this.sessionTimeout * 60 - away;
  }

  /** Whether the session was used elsewhere since it was last used here. */
  private syncActivityFromOtherTabs(): boolean {
    const lastActivity = this.tabs.lastActivity();
    if (lastActivity <= this.userLastActivityTimeStamp) return false;
    this.userLastActivityTimeStamp = lastActivity;
    return true;
  }

  /** Nobody is asked or signed out here for being busy in another tab. */
  private isActiveInOtherTab(): boolean {
    if (!this.syncActivityFromOtherTabs() || this.remaining() <= 0) return false;
    this.forgetCountdown();
    this.watchRemaining(this.remaining());
    return true;
  }

  /** The next activity gives the session its whole time again. */
  private watchRemaining(seconds = this.sessionTimeout * 60): void {
    const quiet = this.sessionTimeout * 60 - this.warningTimeout;
    const isShort = seconds < this.warningTimeout;
    this.idle.watch(quiet, this.warningTimeout, isShort ? seconds - 1 : seconds);
  }

  private onTimeOutWarning(secondsLeft: number): void {
    if (!this.isTimed() || this.isActiveInOtherTab()) return;
    const [min, sec] = [Math.floor(secondsLeft / 60), secondsLeft % 60];
    this.session.min.set(min);
    this.session.sec.set(sec);
    // From here on only an answer to the question counts, not a hand that brushes the mouse.
    this.idle.clearInterrupts();
    if (this.shared.browser()) {
      this.inAppForm.inAppBrowserExecuteAddOnScript({
        message: this.texts.translate('MESSAGES.SESSION_EXPIRE', { min, sec }),
        from: inAppAddOnFromPath.session,
      });
    } else if (!this.isAppMinimize && !this.sessionModal()) {
      void this.showSessionTimeoutModal();
    }
  }

  private onTimeOut(): void {
    if (this.isTimed() && !this.isActiveInOtherTab()) this.end();
  }

  private end(): void {
    this.idle.stop();
    const form = this.inAppForm.inAppBrowserData();
    if (!form || form.isReadOnly) this.setSessionTimeoutCommonCode();
    // A page in the background runs no scripts. The form in it is saved when the user is back.
    else if (!this.isAppMinimize && !this.sessionTimedOutInInappBrowser())
      this.executeSaveAsDraft();
  }

  /** Sessions that a link opened end with their link. */
  private isTimed(): boolean {
    return this.settings.isUserLoggedIn() && !this.shared.userData()?.appLessSession;
  }

  private isInCall(): boolean {
    return this.shared.videoCall() || this.shared.isIOSVideoCallConnected();
  }

  private async showSessionTimeoutModal(): Promise<void> {
    this.sessionModal.set(true);
    try {
      const countdown = await this.injector.get(await this.loadCountdown()).create();
      // The time may have run out while this loaded.
      if (!this.sessionModal()) return;
      this.countdown = countdown;
      await countdown.present();
      const { data } = await countdown.onDidDismiss();
      if (this.countdown !== countdown) return;
      this.countdown = undefined;
      this.sessionModal.set(false);
      if (data === true) this.continueSession();
      else if (data === false) this.setSessionTimeoutCommonCode('');
    } catch {
      // Without a network the popover cannot load; the next second tries again.
      this.sessionModal.set(false);
    }
  }

  private continueSession(): void {
    if (!this.settings.isUserLoggedIn()) return;
    this.activity.trackActivity({
      type: CoreActivities.userAccess,
      name: CoreActivities.sessionRestored,
      des: { data: { username: this.userName() }, desConstant: CoreActivities.sessionRestoredDes },
    });
    this.resetSessionTimeout();
  }

  /** @param reason what the login page says; nothing to who has chosen to leave */
  private setSessionTimeoutCommonCode(reason = 'MESSAGES.SESSION_EXPIRED'): void {
    this.reportTimeout(CoreActivities.sessionTimeoutDes);
    if (this.settings.isUserLoggedIn()) void this.logoutService.forceLogout(reason);
  }

  private forgetCountdown(): void {
    this.sessionModal.set(false);
    void this.countdown?.dismiss();
    this.countdown = undefined;
  }

  private reportTimeout(desConstant: string): void {
    this.activity.trackActivity({
      type: CoreActivities.userAccess,
      name: CoreActivities.sessionTimeout,
      des: { data: { userEmail: this.userName() }, desConstant },
    });
  }

  private userName(): string | undefined {
    const user = this.shared.userData();
    return user?.userName || user?.username;
  }
}
