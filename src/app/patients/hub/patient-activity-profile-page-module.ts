/*
 * Serves the profile page at the `:id` child path; the page reads the patient's id from that
 * parameter.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { PatientActivityProfilePage } from './patient-activity-profile-page';

@NgModule({
  imports: [
    RouterModule.forChild([
      { path: ':id', title: 'TITLES.PATIENT_PROFILE', component: PatientActivityProfilePage },
    ]),
  ],
})
export class PatientActivityProfilePageModule {}
