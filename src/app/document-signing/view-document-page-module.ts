/*
 * Maps the empty path to `ViewDocumentPage`, so the route that loads this module determines the
 * address.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ViewDocumentPage } from './view-document-page';

@NgModule({
  imports: [
    RouterModule.forChild([
      {
        path: '',
        title: 'TITLES.SIGNATURE_REQUEST',
        component: ViewDocumentPage,
      },
    ]),
  ],
})
export class ViewDocumentPageModule {}
