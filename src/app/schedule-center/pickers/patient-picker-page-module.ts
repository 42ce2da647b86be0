/*
 * Routes the empty path below its parent to the patient picker, with a text key as title.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { PatientPickerComponent } from './patient-picker-component';

@NgModule({
  imports: [
    RouterModule.forChild([
      { path: '', title: 'TITLES.PATIENTS', component: PatientPickerComponent },
    ]),
  ],
})
export class PatientPickerPageModule {}
