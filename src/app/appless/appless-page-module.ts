/*
 * Gives the appless area its two routes: the verification page comes with the module, while the
 * home page's code is loaded when its route is opened.
 */
import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { VerifyApplessPage } from './verify/verify-appless-page';

const routes: Routes = [
  {
    path: 'home',
    loadComponent: () => import('./home/appless-home-page').then((m) => m.ApplessHomePage),
    data: { title: 'TITLES.APPLESS_HOME' },
  },
  { path: '', component: VerifyApplessPage, data: { title: 'TITLES.VERIFY_APPLESS' } },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class ApplessPageModule {}
