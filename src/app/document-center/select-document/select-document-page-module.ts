/*
 * Shows the select-document page at the empty path below wherever this module is mounted, with a
 * translation key as title.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { SelectDocumentPage } from './select-document-page';

@NgModule({
  imports: [
    RouterModule.forChild([
      {
        path: '',
        title: 'TITLES.SELECT_DOCUMENT',
        component: SelectDocumentPage,
      },
    ]),
  ],
})
export class SelectDocumentPageModule {}
