/*
 * Maps the addresses below the schedule center to pages that are loaded on first use. The bare
 * address leads on to the visits, which need just the auth guard, while the other pages spread in
 * what `notForPatients` returns.
 */
import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { notForPatients } from '../core/permissions/not-for-patients';
import { authGuard } from '../core/session/auth-guard';
import { loadCreatePageModule, loadManagePageModule } from '../visit-editing';

/**
 * An empty path is a prefix of every address, so the redirect needs `pathMatch: 'full'` to apply
 * to the bare address alone.
 */
const routes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'visits' },
  { path: 'manage', ...notForPatients(), loadChildren: loadManagePageModule },
  { path: 'create', ...notForPatients(), loadChildren: loadCreatePageModule },
  {
    path: 'filter',
    title: 'TITLES.CLINICIAN',
    ...notForPatients(),
    loadComponent: () =>
      import('./pickers/clinician-picker-component').then((m) => m.ClinicianPickerComponent),
  },
  {
    path: 'visits',
    canActivate: [authGuard],
    loadChildren: () => import('./visits/visits-page-module').then((m) => m.VisitsPageModule),
  },
  {
    path: 'staff-partner-search',
    ...notForPatients(),
    loadChildren: () =>
      import('./pickers/staff-partner-search-page-module').then(
        (m) => m.StaffPartnerSearchPageModule,
      ),
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class ScheduleCenterModule {}
