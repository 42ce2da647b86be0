/*
 * Shows the materials page at the empty path, below the materials segment that the education
 * routes define.
 */
import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { MaterialsPage } from './materials-page';

const routes: Routes = [
  { path: '', component: MaterialsPage, data: { title: 'TITLES.EDUCATION_MATERIALS' } },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class MaterialsPageModule {}
