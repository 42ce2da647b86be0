import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { ViewPage } from './view-page';

const visit = { title: 'TITLES.VIEW_VISIT_SCHEDULE', component: ViewPage };

const routes: Routes = [
  { path: '', ...visit },
  { path: ':visitKey', ...visit },
  // The time only makes each push for the same visit a new address.
  { path: ':visitKey/:timestamp?', ...visit },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class ViewPageModule {}
