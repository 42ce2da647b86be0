/*
 * Serves the patient listing at the empty child path, as it needs no patient id in its URL.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { PatientListingPage } from './patient-listing-page';

@NgModule({
  imports: [
    RouterModule.forChild([
      { path: '', title: 'TITLES.PATIENT_ACTIVITY_HUB', component: PatientListingPage },
    ]),
  ],
})
export class PatientListingPageModule {}
