/*
 * Leads both the bare path and one with a visit key to the same page, which tells them apart by
 * that key.
 */
import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { CreateVisitPage } from './create-visit-page';

const routes: Routes = [
  {
    path: '',
    title: 'TITLES.CREATE_VISIT',
    component: CreateVisitPage,
  },
  {
    path: ':visitKey',
    title: 'TITLES.EDIT_VISIT',
    component: CreateVisitPage,
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class CreateVisitPageModule {}
