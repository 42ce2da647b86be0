import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { askBeforeLeaving } from '../../core/ui/unsaved-input';
import { ViewFormsPage } from './view-forms-page';

const routes = [
  {
    path: '',
    component: ViewFormsPage,
    canDeactivate: [askBeforeLeaving],
    data: { title: 'TITLES.VIEW_FORMS' },
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class ViewFormsPageModule {}
