import { InjectionToken, inject } from '@angular/core';
import { CanActivateFn, CanMatchFn, Data, Router } from '@angular/router';
import { ActivityService } from '../activity/activity-service';
import { ConfigKeys } from '../constants/config-keys';
import { CoreActivities } from '../constants/core-activities';
import { RoutePaths } from '../constants/route-paths';
import { SharedService } from '../state/shared-service';
import { TenantSettings } from '../state/tenant-settings';
import { isVirtualSession } from '../storage/web-storage';
import { AuthService } from './auth-service';

export interface RoutePermissions {
  /** The organisation's switch for this area. */
  only?: string;
  redirectTo?: string;
  /** A user group, as text, that may not enter. */
  userGroupRestricted?: string;
}

/** Whether the app was started without a network; what happens to it later does not count. */
const ONLINE_AT_START = new InjectionToken('online at start', { factory: () => navigator.onLine });

/** Admits signed-in users and sends everybody else to the login page. */
export const authGuard: CanActivateFn & CanMatchFn = ({ data }: { data?: Data }) => {
  const shared = inject(SharedService);
  const router = inject(Router);
  const user = shared.userData();
  const permissions = data?.['permissions'] as RoutePermissions | undefined;

  const restricted = permissions?.userGroupRestricted;
  if (restricted && user?.group && restricted === String(user.group)) {
    return router.parseUrl(permissions?.redirectTo ?? RoutePaths.accessDenied);
  }
  if (
    !inject(ONLINE_AT_START) &&
    permissions?.only === ConfigKeys.enableFormCenter &&
    shared.offlineLogin() &&
    inject(TenantSettings).isOfflineFormsEnabled()
  ) {
    return true;
  }
  if (inject(AuthService).isUserLoggedIn() && (!isVirtualSession() || isInsideLinkFlow(router.url)))
    return true;

  inject(ActivityService).trackActivity({
    name: CoreActivities.pageNavigation,
    des: CoreActivities.authGuardSessionErrorDes,
  });
  return router.parseUrl(user?.appLessSession ? RoutePaths.appLessPage : RoutePaths.login);
};

/** A session that a link or partner opened moves on from its own pages, never from the front door. */
function isInsideLinkFlow(from: string): boolean {
  return !['', RoutePaths.login, RoutePaths.home].includes(from);
}
