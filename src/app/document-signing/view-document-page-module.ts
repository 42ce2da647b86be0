import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { askBeforeLeaving } from '../core/ui/unsaved-input';
import { ViewDocumentPage } from './view-document-page';

@NgModule({
  imports: [
    RouterModule.forChild([
      {
        path: '',
        title: 'TITLES.SIGNATURE_REQUEST',
        component: ViewDocumentPage,
        canDeactivate: [askBeforeLeaving],
      },
    ]),
  ],
})
export class ViewDocumentPageModule {}
