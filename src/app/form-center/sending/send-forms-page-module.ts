/*
 * Routes the empty path to the list of forms and loads the patient search below it only when that
 * path is opened.
 */
import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { loadSearchPatientsPageModule } from '../../patients';
import { SendFormsPage } from './send-forms-page';

const routes: Routes = [
  { path: '', component: SendFormsPage, data: { title: 'TITLES.SEND_FORMS' } },
  { path: 'search-patients', loadChildren: loadSearchPatientsPageModule },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class SendFormsPageModule {}
