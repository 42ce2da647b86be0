import { Service, inject } from '@angular/core';
import { ActivatedRouteSnapshot, CanActivateFn, Router, UrlTree } from '@angular/router';
import { RoutePaths } from '../constants/route-paths';
import { SharedService } from '../state/shared-service';
import { TenantSettings } from '../state/tenant-settings';
import { CenterPermissions, mayEnterCenter } from './center-access';

/** Admits an area while the organisation has it switched on and the user's group may enter. */
export const configPermissionGuard: CanActivateFn = (route) => inject(CenterDoor).answer(route);

@Service()
class CenterDoor {
  private readonly router = inject(Router);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);

  /** As the app was opened: a network that comes back later does not lock out offline forms. */
  private readonly isOnline = navigator.onLine;

  constructor() {
    this.shared.configValuesUpdated.subscribe(() => this.checkOpenPage());
  }

  answer({ data, params }: ActivatedRouteSnapshot): boolean | UrlTree {
    const user = this.shared.userData();
    // The authentication guard beside this one knows where to send a user without a session.
    if (!user) return false;
    const permissions = (data['permissions'] ?? {}) as CenterPermissions;
    const visitor = {
      group: Number(user.group),
      hasOfflineForms:
        !this.isOnline && this.shared.offlineLogin() && this.settings.isOfflineFormsEnabled(),
    };
    return (
      mayEnterCenter(permissions, visitor, params['type'], (key) =>
        this.settings.isEnableConfig(key),
      ) || this.router.parseUrl(permissions.redirectTo ?? RoutePaths.accessDenied)
    );
  }

  /** An area that is switched off closes at once, for those who are in it. */
  private checkOpenPage(): void {
    let route: ActivatedRouteSnapshot | null = this.router.routerState.snapshot.root;
    for (; route; route = route.firstChild) {
      if (!route.routeConfig?.canActivate?.includes(configPermissionGuard)) continue;
      const answer = this.answer(route);
      if (answer instanceof UrlTree) {
        // The way back would only lead to the closed area, and from there to the refusal again.
        void this.router.navigateByUrl(answer, { replaceUrl: true });
        return;
      }
    }
  }
}
