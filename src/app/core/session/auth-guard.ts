import { inject } from '@angular/core';
import { CanActivateFn, CanMatchFn, Data, Router } from '@angular/router';
import { ActivityService } from '../activity/activity-service';
import { StartConfigKeys } from '../constants/start-config-keys';
import { CoreActivities } from '../constants/core-activities';
import { RoutePaths } from '../constants/route-paths';
import { OfflineAccess } from '../permissions/offline-access';
import { SharedService } from '../state/shared-service';
import { isVirtualSession } from '../storage/web-storage';
import { AuthService } from './auth-service';
import { hasTemporaryPassword } from './temporary-password';

export interface RoutePermissions {
  /** The organisation's switch for this area. */
  only?: string;
  redirectTo?: string;
  /** A user group, as text, that may not enter. */
  userGroupRestricted?: string;
}

/** Admits signed-in users and sends everybody else to the login page. */
export const authGuard: CanActivateFn & CanMatchFn = ({ data }: { data?: Data }) => {
  const offline = inject(OfflineAccess);
  const router = inject(Router);
  const user = inject(SharedService).userData();
  const permissions = data?.['permissions'] as RoutePermissions | undefined;

  const restricted = permissions?.userGroupRestricted;
  if (restricted && user?.group && restricted === String(user.group)) {
    return router.parseUrl(permissions?.redirectTo ?? RoutePaths.accessDenied);
  }
  if (permissions?.only === StartConfigKeys.enableFormCenter && offline.toForms()) return true;
  const mayMoveOn = !isVirtualSession() || isInsideLinkFlow(router.url);
  // The record is missing when the server couldn't say whose the stored token is.
  const isUserKnown = user !== undefined || data?.['needsNoUser'] === true;
  if (mayMoveOn && isUserKnown && inject(AuthService).isUserLoggedIn()) {
    // Who came by a link has used no password.
    const hasToChange = !isVirtualSession() && hasTemporaryPassword(user);
    const isAllowed = !hasToChange || data?.['endsTemporaryPassword'] === true;
    return isAllowed || router.parseUrl(RoutePaths.resetPassword);
  }

  inject(ActivityService).trackOpening({
    name: CoreActivities.pageNavigation,
    des: CoreActivities.authGuardSessionErrorDes,
  });
  return router.parseUrl(user?.appLessSession ? RoutePaths.appLessPage : RoutePaths.login);
};

/** A session that a link or partner opened moves on from its own pages, never from the front door. */
function isInsideLinkFlow(from: string): boolean {
  return !['', RoutePaths.login, RoutePaths.home].includes(from);
}
