/*
 * Routes the empty path to the viewer page, which is standalone and so needs no declaration here.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ViewFormsPage } from './view-forms-page';

const routes = [
  {
    path: '',
    component: ViewFormsPage,
    data: { title: 'TITLES.VIEW_FORMS' },
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class ViewFormsPageModule {}
