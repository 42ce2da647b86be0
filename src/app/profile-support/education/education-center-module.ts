/*
 * Redirects the bare education path to the materials list, whose module is imported only when that
 * route is visited.
 */
import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';

/**
 * Without the full match the empty path would be a prefix of every address, and the redirect would
 * catch them all.
 */
const routes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'materials' },
  {
    path: 'materials',
    loadChildren: () => import('./materials-page-module').then((m) => m.MaterialsPageModule),
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class EducationCenterModule {}
