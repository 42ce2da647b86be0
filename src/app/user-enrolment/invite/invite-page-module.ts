/*
 * Routes the addresses for inviting and adding users to one page component behind the permission
 * guard, and loads the patient search and the contact list on demand.
 */
import { NgModule } from '@angular/core';
import { Route, RouterModule, Routes } from '@angular/router';
import { tabPrivileges } from '../../core/constants/invite-tabs';
import { RoutePaths } from '../../core/constants/route-paths';
import { notForPatients } from '../../core/permissions/not-for-patients';
import { permissionGuard } from '../../core/permissions/permission-guard';
import { loadAlternateContactListPageModule, loadSearchPatientsPageModule } from '../../patients';
import { InvitePage } from './invite-page';

/**
 * Flattens the privileges of all tabs of the given kinds into one list for the guard. The bare
 * address names both kinds, so its list holds the privileges for inviting and for adding.
 */
function pageFor(path: string, ...kinds: (keyof typeof tabPrivileges)[]): Route {
  const only = kinds.flatMap((kind) => Object.values(tabPrivileges[kind]));
  return {
    path,
    component: InvitePage,
    canActivate: [permissionGuard],
    data: {
      title: 'TITLES.USER_CENTER',
      permissions: { only, redirectTo: RoutePaths.accessDenied },
    },
  };
}

const routes: Routes = [
  pageFor('', 'invite', 'add'),
  pageFor(RoutePaths.invite, 'invite'),
  pageFor(RoutePaths.add, 'add'),
  { path: 'search-patients', ...notForPatients(), loadChildren: loadSearchPatientsPageModule },
  {
    path: 'alternate-lists',
    ...notForPatients(),
    loadChildren: loadAlternateContactListPageModule,
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class InvitePageModule {}
