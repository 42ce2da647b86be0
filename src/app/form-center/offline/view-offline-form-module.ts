import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { askBeforeLeaving } from '../../core/ui/unsaved-input';
import { ViewOfflineFormPage } from './view-offline-form-page';

const routes = [
  {
    path: '',
    component: ViewOfflineFormPage,
    canDeactivate: [askBeforeLeaving],
    data: { title: 'TITLES.VIEW_OFFLINE_FORM' },
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class ViewOfflineFormModule {}
