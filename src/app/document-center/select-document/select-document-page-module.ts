import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { askBeforeLeaving } from '../../core/ui/unsaved-input';
import { SelectDocumentPage } from './select-document-page';

@NgModule({
  imports: [
    RouterModule.forChild([
      {
        path: '',
        title: 'TITLES.SELECT_DOCUMENT',
        component: SelectDocumentPage,
        canDeactivate: [askBeforeLeaving],
      },
    ]),
  ],
})
export class SelectDocumentPageModule {}
