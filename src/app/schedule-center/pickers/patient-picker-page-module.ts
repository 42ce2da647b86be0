import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { PatientFilterComponent } from './patient-picker-component';

@NgModule({
  imports: [
    RouterModule.forChild([
      { path: '', title: 'TITLES.PATIENTS', component: PatientFilterComponent },
    ]),
  ],
})
export class PatientFilterPageModule {}
