/*
 * Serves the demographics page at the `:id` child path, so that the URL alone tells the page which
 * patient to load.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { PatientDemographicProfilePage } from './patient-demographic-profile-page';

@NgModule({
  imports: [
    RouterModule.forChild([
      {
        path: ':id',
        title: 'TITLES.DEMOGRAPHICS',
        component: PatientDemographicProfilePage,
      },
    ]),
  ],
})
export class PatientDemographicProfilePageModule {}
