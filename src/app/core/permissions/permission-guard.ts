import { inject } from '@angular/core';
import { ActivatedRouteSnapshot, CanActivateFn, Router } from '@angular/router';
import { RoutePaths } from '../constants/route-paths';
import { PermissionStore } from './permission-store';

type Names = string | readonly string[];

/** Privileges of which a route needs one, or a function that tells them; none means open to all. */
export type PrivilegeRule = Names | ((route: ActivatedRouteSnapshot) => Names | undefined);

/** Admits a route when the user holds one of the privileges in its `permissions.only`. */
export const permissionGuard: CanActivateFn = (route) => {
  const permissions = route.data['permissions'] as
    { only?: PrivilegeRule; redirectTo?: string } | undefined;
  const rule = permissions?.only;
  const names = [(typeof rule === 'function' ? rule(route) : rule) ?? []].flat();
  if (names.length === 0 || inject(PermissionStore).hasAny(names)) return true;
  return inject(Router).parseUrl(permissions?.redirectTo ?? RoutePaths.accessDenied);
};
