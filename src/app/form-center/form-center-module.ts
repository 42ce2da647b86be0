import { NgModule } from '@angular/core';
import { Route, RouterModule, Routes } from '@angular/router';
import { AppConstants } from '../core/constants/app-constants';
import { UserRoleId } from '../core/constants/enumerations';
import { RoutePaths } from '../core/constants/route-paths';
import { configPermissionGuard } from '../core/permissions/config-permission-guard';
import { PlaceholderPage } from '../shared-ui/placeholder-page/placeholder-page';

/** Closed to patients, or for patients only on one `type` of list. */
const notForPatients = (restrictedType?: string): Route => ({
  canActivate: [configPermissionGuard],
  data: {
    permissions: {
      restrictedTo: { userTypes: [UserRoleId.PATIENT], restrictedType },
      redirectTo: RoutePaths.accessDenied,
    },
  },
});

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
  { path: 'view-forms', component: PlaceholderPage },

  { path: 'view-offline-form', component: PlaceholderPage },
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
      import('./worklist/form-types-page-module').then((m) => m.FormTypesPageModule),
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class FormCenterModule {}
