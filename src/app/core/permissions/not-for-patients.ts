import type { Route } from '@angular/router';
import { UserRoleId } from '../constants/enumerations';
import { RoutePaths } from '../constants/route-paths';
import { configPermissionGuard } from './config-permission-guard';

/**
 * Closes a route to patients, and to those who look after them.
 * @param restrictedType closes it only where the route's `type` has this value
 */
export function notForPatients(restrictedType?: string): Pick<Route, 'canActivate' | 'data'> {
  return {
    canActivate: [configPermissionGuard],
    data: {
      permissions: {
        restrictedTo: { userTypes: [UserRoleId.PATIENT], restrictedType },
        redirectTo: RoutePaths.accessDenied,
      },
    },
  };
}
