/*
 * Maps the empty child path to `RequestSignaturePage`, so the route that loads this module shows
 * it directly.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { RequestSignaturePage } from './request-signature-page';

@NgModule({
  imports: [
    RouterModule.forChild([
      { path: '', title: 'LABELS.SELECT_DOC_TYPE', component: RequestSignaturePage },
    ]),
  ],
})
export class RequestSignaturePageModule {}
