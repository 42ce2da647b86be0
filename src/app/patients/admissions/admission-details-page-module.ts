import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { AdmissionDetailsPage } from './admission-details-page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: AdmissionDetailsPage }])] })
export class AdmissionDetailsPageModule {}
