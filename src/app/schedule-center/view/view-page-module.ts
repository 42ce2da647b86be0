import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { ViewPage } from './view-page';

const routes: Routes = [
  { path: '', component: ViewPage },
  { path: ':visitKey', component: ViewPage },
  // The time only makes each push for the same visit a new address.
  { path: ':visitKey/:timestamp?', component: ViewPage },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class ViewPageModule {}
