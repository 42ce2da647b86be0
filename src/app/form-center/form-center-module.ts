/*
 * Routes the form center's addresses, loading each page's code only when its route is first
 * visited. Fixed paths lead to their own modules, while any other single segment is taken as a
 * worklist tab and checked by `isKnownTab` before the worklist opens.
 */
import { NgModule, inject } from '@angular/core';
import { CanActivateFn, Router, RouterModule, Routes } from '@angular/router';
import { AppConstants } from '../core/constants/app-constants';
import { configPermissionGuard } from '../core/permissions/config-permission-guard';
import { notForPatients } from '../core/permissions/not-for-patients';
import { TenantSettings } from '../core/state/tenant-settings';
import { findTab } from './worklist/worklist-tabs';

/**
 * A known tab gives true. Otherwise the guard returns the parsed `/not-found` address, which makes
 * the router redirect instead of merely stopping. Whether offline forms are enabled is read anew
 * on each check, so the set of known tabs can follow that setting.
 */
const isKnownTab: CanActivateFn = ({ params }) =>
  !!findTab(params['type'], inject(TenantSettings).isOfflineFormsEnabled()) ||
  inject(Router).parseUrl('/not-found');

/**
 * The empty path needs `pathMatch: 'full'`, because as a prefix it would match every address.
 */
const routes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    loadChildren: () => import('./home/forms-page-module').then((m) => m.FormsPageModule),
  },
  {
    path: 'send-forms',
    ...notForPatients(),
    loadChildren: () =>
      import('./sending/send-forms-page-module').then((m) => m.SendFormsPageModule),
  },
  {
    path: 'view-forms',
    loadChildren: () =>
      import('./viewer/view-forms-page-module').then((m) => m.ViewFormsPageModule),
  },
  {
    path: 'view-offline-form',
    loadChildren: () =>
      import('./offline/view-offline-form-module').then((m) => m.ViewOfflineFormModule),
  },
  {
    path: 'form-flow',
    ...notForPatients(),
    loadChildren: () => import('./sending/form-flow-page-module').then((m) => m.FormFlowPageModule),
  },
  // Last, since it takes any name.
  {
    path: ':type',
    title: 'MENU.FORM_CENTER',
    ...notForPatients(AppConstants.formTypes.draft),
    canActivate: [configPermissionGuard, isKnownTab],
    loadComponent: () => import('./worklist/form-worklist-page').then((m) => m.FormWorklistPage),
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class FormCenterModule {}
