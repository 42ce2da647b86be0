import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { RoutePaths } from '../core/constants/route-paths';
import { messageCenterTypePermission } from '../core/permissions/message-center-type-permission';
import { permissionGuard } from '../core/permissions/permission-guard';
import { authGuard } from '../core/session/auth-guard';
import { PlaceholderPage } from '../shared-ui/placeholder-page/placeholder-page';

/** Lists and bulk messages of one kind, open to those who may use that kind. */
const byType: Routes = [
  {
    path: ':type',
    canActivate: [permissionGuard],
    data: {
      title: 'TITLES.MESSAGE_CENTER',
      permissions: { only: messageCenterTypePermission, redirectTo: RoutePaths.accessDenied },
    },
    children: [{ path: '**', component: PlaceholderPage }],
  },
];

const routes: Routes = [
  { path: 'messages', canActivate: [authGuard], children: byType },
  { path: 'send-bulk-messages', canActivate: [authGuard], children: byType },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class MessageCenterModule {}
