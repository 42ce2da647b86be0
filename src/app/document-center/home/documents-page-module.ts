/*
 * Binds the documents page to the empty path, so that it can be loaded lazily as a module.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { DocumentsPage } from './documents-page';

@NgModule({
  imports: [
    RouterModule.forChild([
      { path: '', component: DocumentsPage, data: { title: 'MENU.DOCUMENT_CENTER' } },
    ]),
  ],
})
export class DocumentsPageModule {}
