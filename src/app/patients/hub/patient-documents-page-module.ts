/*
 * Serves the documents page at the `:id` child path, which names the patient whose documents are
 * listed.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { PatientDocumentsPage } from './patient-documents-page';

@NgModule({
  imports: [
    RouterModule.forChild([
      { path: ':id', title: 'LABELS.DOCUMENTS', component: PatientDocumentsPage },
    ]),
  ],
})
export class PatientDocumentsPageModule {}
