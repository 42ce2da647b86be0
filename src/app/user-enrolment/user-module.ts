/*
 * Maps the paths of the user area to page modules that load on demand. The two patient pages also
 * take the route settings of `notForPatients`.
 */
import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { notForPatients } from '../core/permissions/not-for-patients';
import { loadPatientDetailsPageModule, loadSearchPatientsPageModule } from '../patients';
import { loadProfilePageModule } from '../profile-support';

const routes: Routes = [
  { path: '', pathMatch: 'full', loadChildren: loadProfilePageModule },
  { path: 'profile', loadChildren: loadProfilePageModule },
  { path: 'search-patients', ...notForPatients(), loadChildren: loadSearchPatientsPageModule },
  { path: 'details', ...notForPatients(), loadChildren: loadPatientDetailsPageModule },
  // Last, since it would take the names above for its own.
  {
    path: ':type',
    // A segment that matches no name above, such as 'abc', arrives here as the route parameter
    // `type`.
    loadChildren: () => import('./invite/invite-page-module').then((m) => m.InvitePageModule),
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class UserModule {}
