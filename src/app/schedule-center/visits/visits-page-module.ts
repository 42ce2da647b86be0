import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { authGuard } from '../../core/session/auth-guard';
import { loadCreateVisitPageModule } from '../../visit-editing';

const routes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    loadComponent: () => import('./visits-page').then((m) => m.VisitsPage),
  },
  {
    path: 'view',
    canActivate: [authGuard],
    loadChildren: () => import('../view/view-page-module').then((m) => m.ViewPageModule),
  },
  {
    path: 'create-visit',
    canActivate: [authGuard],
    loadChildren: loadCreateVisitPageModule,
  },
  {
    path: 'visit-filter',
    loadChildren: () =>
      import('../filter/visit-filter-page-module').then((m) => m.VisitFilterPageModule),
  },
  {
    path: 'view-modify-event',
    loadChildren: () =>
      import('./view-modify-event-page-module').then((m) => m.ViewModifyEventPageModule),
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class VisitsPageModule {}
