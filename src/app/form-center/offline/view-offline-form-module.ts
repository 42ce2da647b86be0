/*
 * Serves the page for filling in an offline form at this module's empty child path, with its
 * title.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ViewOfflineFormPage } from './view-offline-form-page';

const routes = [
  {
    path: '',
    component: ViewOfflineFormPage,
    data: { title: 'TITLES.VIEW_OFFLINE_FORM' },
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class ViewOfflineFormModule {}
