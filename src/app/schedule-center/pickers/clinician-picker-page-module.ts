/*
 * Routes the empty path below its parent to the clinician picker, with a text key as title.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ClinicianPickerComponent } from './clinician-picker-component';

@NgModule({
  imports: [
    RouterModule.forChild([
      { path: '', title: 'TITLES.CLINICIAN', component: ClinicianPickerComponent },
    ]),
  ],
})
export class ClinicianPickerPageModule {}
