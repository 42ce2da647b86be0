import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { RoutePaths } from '../core/constants/route-paths';
import { UserRoleId } from '../core/constants/enumerations';
import { configPermissionGuard } from '../core/permissions/config-permission-guard';
import { PlaceholderPage } from '../shared-ui/placeholder-page/placeholder-page';

const routes: Routes = [
  {
    path: 'request-signature',
    component: PlaceholderPage,
    canActivate: [configPermissionGuard],
    data: {
      title: 'TITLES.DOCUMENT_CENTER',
      permissions: {
        restrictedTo: { userTypes: [UserRoleId.PATIENT] },
        redirectTo: RoutePaths.accessDenied,
      },
    },
  },
  { path: '**', component: PlaceholderPage, data: { title: 'TITLES.DOCUMENT_CENTER' } },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class DocumentCenterModule {}
