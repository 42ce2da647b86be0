/*
 * Routes to the worklist page behind a guard: a `type` that `findTab` knows under the present
 * offline forms setting passes, and for others the returned URL tree makes the router redirect to
 * '/not-found'.
 */
import { NgModule, inject } from '@angular/core';
import { CanActivateFn, Router, RouterModule, Routes } from '@angular/router';
import { TenantSettings } from '../../core/state/tenant-settings';
import { FormWorklistPage } from './form-worklist-page';
import { findTab } from './worklist-tabs';

const isKnownTab: CanActivateFn = ({ params }) =>
  !!findTab(params['type'], inject(TenantSettings).isOfflineFormsEnabled()) ||
  inject(Router).parseUrl('/not-found');

const routes: Routes = [
  { path: '', title: 'MENU.FORM_CENTER', component: FormWorklistPage, canActivate: [isKnownTab] },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class FormWorklistPageModule {}
