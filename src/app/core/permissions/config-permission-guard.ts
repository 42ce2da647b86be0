import { Service, inject } from '@angular/core';
import { ActivatedRouteSnapshot, CanActivateFn, Router, UrlTree } from '@angular/router';
import { RoutePaths } from '../constants/route-paths';
import { SharedService } from '../state/shared-service';
import { TenantSettings } from '../state/tenant-settings';
import { CenterPermissions, mayEnterCenter } from './center-access';
import { OfflineAccess } from './offline-access';

/** Admits an area while the organisation has it switched on and the user's group may enter. */
export const configPermissionGuard: CanActivateFn = (route) => inject(CenterGuard).answer(route);

@Service()
class CenterGuard {
  private readonly offline = inject(OfflineAccess);
  private readonly router = inject(Router);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);

  constructor() {
    this.shared.configValuesUpdated.subscribe(() => this.checkOpenPage());
  }

  answer({ data, params }: ActivatedRouteSnapshot): true | UrlTree {
    const user = this.shared.userData();
    // The authentication guard goes by the stored token, whose session may not have been readable.
    // Where it refuses, its own answer comes first.
    if (!user) return this.router.parseUrl(RoutePaths.login);
    const permissions = (data['permissions'] ?? {}) as CenterPermissions;
    const visitor = { group: Number(user.group), hasOfflineForms: this.offline.toForms() };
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
