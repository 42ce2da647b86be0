/*
 * Opens the patient search with or without a text, which the page reads from the `name` part of
 * the path.
 */
import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { SearchPatientsPage } from './search-patients-page';

const routes: Routes = [
  { path: '', title: 'TITLES.CHOOSE_PATIENT', component: SearchPatientsPage },
  { path: ':name', title: 'TITLES.CHOOSE_PATIENT', component: SearchPatientsPage },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class SearchPatientsPageModule {}
