import { NgModule } from '@angular/core';
import { Route, RouterModule, Routes } from '@angular/router';
import { RoutePaths } from '../core/constants/route-paths';
import { UserRoleId } from '../core/constants/enumerations';
import { configPermissionGuard } from '../core/permissions/config-permission-guard';
import { authGuard } from '../core/session/auth-guard';
import { loadCreatePageModule, loadManagePageModule } from '../visit-editing';

const notForPatients = (path: string, loadChildren: Route['loadChildren']): Route => ({
  path,
  loadChildren,
  canActivate: [authGuard, configPermissionGuard],
  data: {
    permissions: {
      restrictedTo: { userTypes: [UserRoleId.PATIENT] },
      redirectTo: RoutePaths.accessDenied,
    },
  },
});

const routes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'visits' },
  notForPatients('manage', loadManagePageModule),
  notForPatients('create', loadCreatePageModule),
  {
    path: 'filter',
    canActivate: [authGuard],
    loadChildren: () =>
      import('./pickers/clinician-picker-page-module').then((m) => m.FilterPageModule),
  },
  {
    path: 'visits',
    canActivate: [authGuard],
    loadChildren: () => import('./visits/visits-page-module').then((m) => m.VisitsPageModule),
  },
  {
    path: 'staff-partner-search',
    loadChildren: () =>
      import('./pickers/staff-partner-search-page-module').then(
        (m) => m.StaffPartnerSearchPageModule,
      ),
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class ScheduleCenterModule {}
