import { Injector, inject } from '@angular/core';
import { NavigationBehaviorOptions, Router } from '@angular/router';
import { ActivityService } from '../../core/activity/activity-service';
import { BrandService } from '../../core/config/brand-service';
import { CoreActivities } from '../../core/constants/core-activities';
import { RoutePaths } from '../../core/constants/route-paths';
import { storageKeys } from '../../core/constants/storage-keys';
import { isBlank } from '../../core/helpers/blank';
import { checkBuildUpdate, claimReload, clearCachesAndReload } from '../../core/helpers/build-info';
import { setLogoutMessage, takeLogoutMessage } from '../../core/session/logout-message';
import { LogoutService } from '../../core/session/logout-service';
import { hasOktaFlow } from '../../core/session/okta-flow';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { takeSessionRetry } from '../../core/session/session-retry';
import { SessionDataReply, SessionService, sessionGone } from '../../core/session/session-service';
import { SessionTimeout } from '../../core/session/session-timeout';
import { SessionTabs } from '../../core/session/session-tabs';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { UserData } from '../../core/state/user-data';
import { getStorageItem, isVirtualSession, setStorageItem } from '../../core/storage/web-storage';
import { TextService } from '../../core/ui/text-service';
import { SessionLosses } from '../../core/unsent/session-losses';
import { removeUnsent } from '../../core/unsent/unsent-messages';
import { preloadDelay } from '../preload-when-idle';
import { applessRedirect } from './appless-redirect';

/** Pages where somebody without a session already is in the right place. */
const entryRoutes: readonly string[] = [
  RoutePaths.root,
  RoutePaths.login,
  RoutePaths.forgotPassword,
];

/** Slow networks answer within this time. After it the login page offers another try. */
const sessionTimeoutMs = 20_000;

/** On a phone it also offers the forms that need no network, so the first try is a short one. */
const phoneTimeoutMs = 5000;

/** `HttpStatusCode` would bring its whole list into the first load. */
const forbidden = 403;

/**
 * Decides where the user starts, before the first page is drawn: in a newer build, behind a link,
 * in the session that this browser remembers, or at the login page.
 *
 * It never waits for a navigation, because the router starts only after it.
 */
export async function startupInitializer(): Promise<void> {
  const injector = inject(Injector);
  const session = inject(SessionService);
  const activity = inject(ActivityService);
  const brand = inject(BrandService);
  const overlay = inject(BusyOverlay);
  const router = inject(Router);
  const settings = inject(TenantSettings);
  const shared = inject(SharedService);
  const tabs = inject(SessionTabs);
  const textService = inject(TextService);
  const sessionLosses = inject(SessionLosses);
  const isPhone = session.platformValue !== 'web';
  const isRetry = takeSessionRetry();
  const timeoutMs = isPhone && !isRetry ? phoneTimeoutMs : sessionTimeoutMs;
  const hasToken = !isBlank(getStorageItem(storageKeys.authToken));
  const link = applessRedirect(location.href);
  // A session or a link leads straight to an area; the others wait for the login page's texts only.
  const texts = hasToken || link ? textService.load() : textService.loadStartTexts();
  preloadDelay.subscribe(() => void textService.load());
  if (link) fetchCodeOf(link);

  const build = await checkBuildUpdate();
  if (build.hasUpdate && claimReload(build.serverBuildInfo)) await clearCachesAndReload();
  await texts;

  overlay.beginStart('session');
  brand.setBrandedConfig();
  session.applessMessagingFlow.set(false);

  if (link) {
    activity.trackOpening({
      type: CoreActivities.appless,
      name: CoreActivities.pageNavigation,
      des: {
        data: { applessPath: link, applessLink: location.href },
        desConstant: CoreActivities.applessRedirectPathDes,
      },
    });
    void router.navigateByUrl(link);
    return; // The page behind the link lowers the loader when it has read it.
  }

  const cameFromInside = !entryRoutes.includes(lastRoute());
  if (hasToken && !navigator.onLine) {
    report(CoreActivities.redirectToLoginOfflineModeDes);
    void router.navigateByUrl(RoutePaths.home);
  } else if (hasToken) {
    await restoreSession();
  } else if (cameFromInside) {
    // Who went on with the forms on the phone hasn't seen the login page yet.
    const notice = takeLogoutMessage();
    session.resetLocalStorage(session.keptDrafts);
    if (notice) setLogoutMessage(notice);
    report(CoreActivities.redirectToLoginDes);
    goToLogin();
  }
  overlay.endStart('session');

  /** The router would begin only after the texts. It is also the one to report a lost download. */
  function fetchCodeOf(address: string): void {
    const [, segment] = address.split(/[/?#]/);
    void Promise.allSettled([router.config.find(({ path }) => path === segment)?.loadChildren?.()]);
  }

  async function restoreSession(): Promise<void> {
    const reply = await Promise.race([
      session.getSessionData(false, { skipErrorHandling: true }),
      new Promise<undefined>((giveUp) => setTimeout(giveUp, timeoutMs)),
    ]).catch((error: unknown): SessionDataReply => ({ status: Number(Object(error).status) }));
    if (reply?.response) {
      takeUp(reply.response);
      if (isPhone && injector.get(SessionTimeout).hasExpiredWhileClosed()) {
        await injector.get(LogoutService).forceLogout('MESSAGES.SESSION_EXPIRED');
      }
    } else if (reply && sessionGone.includes(reply.status)) {
      report(CoreActivities.redirectToLoginNoSessionDateDes);
      const userId = tabs.lastUser();
      const losses = isPhone ? {} : sessionLosses.inThisTab({ userId });
      if (!isPhone) removeUnsent(userId);
      session.resetLocalStorage(session.keptDrafts);
      setLogoutMessage({ message: 'MESSAGES.SESSION_ENDED', ...losses });
      goToLogin();
    } else if (reply?.status === forbidden && isVirtualSession()) {
      // That of a link which opens its one item only. This device may have a session of its own.
      session.resetSessionStorage();
      if (isBlank(getStorageItem(storageKeys.authToken))) goToLogin();
      else await restoreSession();
    } else {
      // Nobody has ended the session. It waits in the stores, with the address of the page.
      report(CoreActivities.getSessionDataErrorRedirectDes);
      goToLogin({ skipLocationChange: true });
    }
  }

  function takeUp(record: UserData): void {
    // Nobody without an account is here but by a link, and the app's menu is not for them.
    const isGuest = !!record.isVirtual && isVirtualSession();
    const user = isGuest ? { ...record, appLessSession: true } : record;
    if (isGuest) shared.disableSideMenu.set(true);
    session.userData.set(user);
    // A session that a partner or a link opened in this tab stays this tab's own.
    setStorageItem({ key: storageKeys.authToken, value: user.authenticationToken });
    if (hasOktaFlow) void restoreOktaSession();
    const choosesSites = settings.hasSeveralSites && !settings.loggedUserIsPatient();
    if (choosesSites) session.setDefaultSelectedIds(user.defaultSitesFilter ?? user.mySites ?? []);
  }

  /** Nobody waits for it: the clinic's servers go by their own token. */
  async function restoreOktaSession(): Promise<void> {
    const { OktaService } = await import('../../core/session/okta-service');
    await injector.get(OktaService).restoreOktaSession();
  }

  function report(desConstant: string): void {
    activity.trackActivity({
      type: '',
      name: CoreActivities.pageNavigation,
      des: { data: {}, desConstant },
    });
  }

  /** An address that already is the login page keeps its query: a sign-in elsewhere returns there. */
  function goToLogin(extras?: NavigationBehaviorOptions): void {
    const [, segment] = location.pathname.split('/');
    const isOpen = router.config.some(
      ({ path, data }) => path === segment && data?.['needsNoAccount'],
    );
    if (!isOpen && location.pathname !== RoutePaths.login)
      void router.navigateByUrl(RoutePaths.login, extras);
  }
}

/** Without its query: the login page may have been opened by a partner system's link. */
function lastRoute(): string {
  try {
    const history = JSON.parse(sessionStorage.getItem(storageKeys.routeHistory) ?? '[]');
    return history.at(-1)?.url.split('?')[0] ?? RoutePaths.root;
  } catch {
    return RoutePaths.root;
  }
}
