import { NgModule, inject } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { RoutePaths } from '../core/constants/route-paths';
import { UserRoleId } from '../core/constants/enumerations';
import { configPermissionGuard } from '../core/permissions/config-permission-guard';
import { SharedService } from '../core/state/shared-service';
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
  {
    path: 'select-document',
    component: PlaceholderPage,
    // Raised by the partner's launch, until its document shows.
    canActivate: [() => (inject(SharedService).harbrookLoader.set(false), true)],
    data: { title: 'TITLES.DOCUMENT_CENTER' },
  },
  { path: '**', component: PlaceholderPage, data: { title: 'TITLES.DOCUMENT_CENTER' } },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class DocumentCenterModule {}
