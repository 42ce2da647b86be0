/*
 * Routes the message center: an empty path leads to the active list, a type opens the list page
 * behind a permission check, and the chat room loads lazily.
 */
import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { RoutePaths } from '../../core/constants/route-paths';
import { messageCenterTypePermission } from '../../core/permissions/message-center-type-permission';
import { permissionGuard } from '../../core/permissions/permission-guard';
import { MessagesPage } from './messages-page';

/**
 * The redirect needs the full match, since an empty path is a prefix of every URL.
 */
const routes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'active' },
  {
    path: ':type',
    title: 'TITLES.MESSAGES',
    component: MessagesPage,
    canActivate: [permissionGuard],
    data: {
      permissions: { only: messageCenterTypePermission, redirectTo: RoutePaths.accessDenied },
    },
  },
  // Beside the list, not below it: the room is a page of its own on the navigation stack.
  {
    path: ':type/chat',
    // The chat code is fetched on first navigation here.
    loadChildren: () => import('../../chat-room').then((area) => area.loadChatPageModule()),
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class MessagesPageModule {}
