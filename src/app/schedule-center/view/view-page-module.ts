import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { askBeforeLeaving } from '../../core/ui/unsaved-input';
import { ViewPage } from './view-page';

const routes: Routes = [
  { path: '', component: ViewPage },
  { path: ':visitKey', component: ViewPage, canDeactivate: [askBeforeLeaving] },
  // The time only makes each push for the same visit a new address.
  { path: ':visitKey/:timestamp?', component: ViewPage, canDeactivate: [askBeforeLeaving] },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class ViewPageModule {}
