import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { PatientDemographicProfilePage } from './patient-demographic-profile-page';

@NgModule({
  imports: [RouterModule.forChild([{ path: ':id', component: PatientDemographicProfilePage }])],
})
export class PatientDemographicProfilePageModule {}
