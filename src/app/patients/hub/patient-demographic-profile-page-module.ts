import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { askBeforeLeaving } from '../../core/ui/unsaved-input';
import { PatientDemographicProfilePage } from './patient-demographic-profile-page';

@NgModule({
  imports: [
    RouterModule.forChild([
      {
        path: ':id',
        title: 'TITLES.DEMOGRAPHICS',
        component: PatientDemographicProfilePage,
        canDeactivate: [askBeforeLeaving],
      },
    ]),
  ],
})
export class PatientDemographicProfilePageModule {}
