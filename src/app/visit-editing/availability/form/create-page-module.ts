import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { askBeforeLeaving } from '../../../core/ui/unsaved-input';
import { CreatePage } from './create-page';

const routes: Routes = [
  {
    path: '',
    title: 'TITLES.ADD_AVAILABILITY',
    component: CreatePage,
    canDeactivate: [askBeforeLeaving],
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class CreatePageModule {}
