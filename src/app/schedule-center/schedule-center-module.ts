import { NgModule } from '@angular/core';
import { Route, RouterModule, Routes } from '@angular/router';
import { RoutePaths } from '../core/constants/route-paths';
import { UserRoleId } from '../core/constants/enumerations';
import { configPermissionGuard } from '../core/permissions/config-permission-guard';
import { authGuard } from '../core/session/auth-guard';
import { PlaceholderPage } from '../shared-ui/placeholder-page/placeholder-page';
import { loadCreatePageModule, loadManagePageModule } from '../visit-editing';

const title = 'TITLES.SCHEDULE_CENTER';

const signedIn = (path: string): Route => ({
  path,
  canActivate: [authGuard],
  data: { title },
  children: [{ path: '**', component: PlaceholderPage }],
});

const notForPatients = (path: string, loadChildren: Route['loadChildren']): Route => ({
  path,
  loadChildren,
  canActivate: [authGuard, configPermissionGuard],
  data: {
    title,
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
  signedIn('filter'),
  signedIn('visits'),
  signedIn('staff-partner-search'),
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class ScheduleCenterModule {}
