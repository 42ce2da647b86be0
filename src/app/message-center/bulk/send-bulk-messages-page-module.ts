/*
 * Routes to the page for bulk messages by the type in the URL, with the broadcast as the default.
 * The guards check the type and the user's permission before the page is made, so the page can
 * take its `type` as one of the two kinds.
 */
import { NgModule, inject } from '@angular/core';
import { CanActivateFn, Router, RouterModule, Routes } from '@angular/router';
import { RoutePaths } from '../../core/constants/route-paths';
import { messageCenterTypePermission } from '../../core/permissions/message-center-type-permission';
import { permissionGuard } from '../../core/permissions/permission-guard';
import { SendBulkMessagesPage } from './send-bulk-messages-page';

/** Another type needs no privilege of these two, and would open the page to everybody. */
const isBulkKind: CanActivateFn = ({ params }) =>
  ['broadcast', 'masked'].includes(params['type'] as string) ||
  inject(Router).parseUrl(RoutePaths.accessDenied);

/**
 * An empty path is a prefix of every URL, so `full` keeps the redirect from catching `masked` as
 * well.
 */
const routes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'broadcast' },
  {
    path: ':type',
    title: 'MENU.NEW_MESSAGE',
    component: SendBulkMessagesPage,
    canActivate: [isBulkKind, permissionGuard],
    data: {
      permissions: { only: messageCenterTypePermission, redirectTo: RoutePaths.accessDenied },
    },
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class SendBulkMessagesPageModule {}
