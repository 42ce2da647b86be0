import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { askBeforeLeaving } from '../../core/ui/unsaved-input';
import { AdmissionDetailsPage } from './admission-details-page';

@NgModule({
  imports: [
    RouterModule.forChild([
      {
        path: '',
        title: 'ADMISSION.LABELS.ADMISSION_DETAILS',
        component: AdmissionDetailsPage,
        canDeactivate: [askBeforeLeaving],
      },
    ]),
  ],
})
export class AdmissionDetailsPageModule {}
