import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { PatientListingPage } from './patient-listing-page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: PatientListingPage }])] })
export class PatientListingPageModule {}
