/*
 * Routes the empty path to the patient details page; `forChild` registers it without creating a
 * second router service.
 */
import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { PatientDetailsPage } from './patient-details-page';

const routes: Routes = [
  { path: '', title: 'TITLES.PATIENT_PROFILE', component: PatientDetailsPage },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class PatientDetailsPageModule {}
