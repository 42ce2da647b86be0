import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { RoutePaths } from '../core/constants/route-paths';
import { messageCenterTypePermission } from '../core/permissions/message-center-type-permission';
import { permissionGuard } from '../core/permissions/permission-guard';
import { authGuard } from '../core/session/auth-guard';
import { PlaceholderPage } from '../shared-ui/placeholder-page/placeholder-page';

/** Bulk messages of one kind, open to those who may use that kind. */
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
  { path: '', pathMatch: 'full', redirectTo: 'messages' },
  {
    path: 'messages',
    canActivate: [authGuard],
    loadChildren: () => import('./inbox/messages-page-module').then((m) => m.MessagesPageModule),
  },
  { path: 'send-bulk-messages', canActivate: [authGuard], children: byType },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class MessageCenterModule {}
