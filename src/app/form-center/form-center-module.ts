import { NgModule } from '@angular/core';
import { Route, RouterModule } from '@angular/router';
import { RoutePaths } from '../core/constants/route-paths';
import { UserRoleId } from '../core/constants/enumerations';
import { configPermissionGuard } from '../core/permissions/config-permission-guard';
import { PlaceholderPage } from '../shared-ui/placeholder-page/placeholder-page';

/** Closed to patients, or for patients only on one `type` of list. */
const notForPatients = (path: string, restrictedType?: string): Route => ({
  path,
  component: PlaceholderPage,
  canActivate: [configPermissionGuard],
  data: {
    title: 'TITLES.FORM_CENTER',
    permissions: {
      restrictedTo: { userTypes: [UserRoleId.PATIENT], restrictedType },
      redirectTo: RoutePaths.accessDenied,
    },
  },
});

const routes = [
  notForPatients('send-forms'),
  notForPatients('form-flow'),
  notForPatients(':type', 'draft-forms'),
  { path: '**', component: PlaceholderPage, data: { title: 'TITLES.FORM_CENTER' } },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class FormCenterModule {}
