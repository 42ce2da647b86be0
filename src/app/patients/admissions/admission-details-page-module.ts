/*
 * Shows the admission details page at the empty path, below whichever route loads this module,
 * with a translatable title.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { AdmissionDetailsPage } from './admission-details-page';

@NgModule({
  imports: [
    RouterModule.forChild([
      {
        path: '',
        title: 'ADMISSION.LABELS.ADMISSION_DETAILS',
        component: AdmissionDetailsPage,
      },
    ]),
  ],
})
export class AdmissionDetailsPageModule {}
