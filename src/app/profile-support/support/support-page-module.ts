/*
 * Shows the support page at the empty path below wherever this module is mounted, with its title
 * key.
 */
import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { SupportPage } from './support-page';

const routes: Routes = [
  {
    path: '',
    component: SupportPage,
    data: { title: 'MENU.APP_SUPPORT' },
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class SupportPageModule {}
