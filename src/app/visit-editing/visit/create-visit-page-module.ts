import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { askBeforeLeaving } from '../../core/ui/unsaved-input';
import { CreateVisitPage } from './create-visit-page';

const routes: Routes = [
  {
    path: '',
    title: 'TITLES.CREATE_VISIT',
    component: CreateVisitPage,
    canDeactivate: [askBeforeLeaving],
  },
  {
    path: ':visitKey',
    title: 'TITLES.EDIT_VISIT',
    component: CreateVisitPage,
    canDeactivate: [askBeforeLeaving],
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class CreateVisitPageModule {}
