/*
 * Registers, below whatever path loads this module, one route that shows CreatePage under a title
 * key.
 */
import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { CreatePage } from './create-page';

const routes: Routes = [
  {
    path: '',
    title: 'TITLES.ADD_AVAILABILITY',
    component: CreatePage,
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class CreatePageModule {}
