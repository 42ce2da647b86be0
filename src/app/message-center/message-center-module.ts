/*
 * Maps the paths of the message center to page modules that load on first visit, both behind
 * authGuard.
 */
import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { authGuard } from '../core/session/auth-guard';

/**
 * The redirect needs `full`: an empty path is a prefix of every URL and would otherwise catch
 * 'send-bulk-messages' too.
 */
const routes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'messages' },
  {
    path: 'messages',
    canActivate: [authGuard],
    loadChildren: () => import('./inbox/messages-page-module').then((m) => m.MessagesPageModule),
  },
  {
    path: 'send-bulk-messages',
    canActivate: [authGuard],
    loadChildren: () =>
      import('./bulk/send-bulk-messages-page-module').then((m) => m.SendBulkMessagesPageModule),
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class MessageCenterModule {}
