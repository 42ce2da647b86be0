import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { AppConstants } from '../core/constants/app-constants';
import { notForPatients } from '../core/permissions/not-for-patients';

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
    ...notForPatients(AppConstants.formTypes.draft),
    loadChildren: () =>
      import('./worklist/form-worklist-page-module').then((m) => m.FormWorklistPageModule),
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class FormCenterModule {}
