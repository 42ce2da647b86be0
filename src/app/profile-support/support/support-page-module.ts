import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { askBeforeLeaving } from '../../core/ui/unsaved-input';
import { SupportPage } from './support-page';

const routes: Routes = [
  {
    path: '',
    component: SupportPage,
    canDeactivate: [askBeforeLeaving],
    data: { title: 'MENU.APP_SUPPORT' },
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class SupportPageModule {}
