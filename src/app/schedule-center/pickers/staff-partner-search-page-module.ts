/*
 * Routes the empty path below its parent to the staff and partner picker, with a text key as
 * title.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { StaffPartnerSearchComponent } from './staff-partner-search-component';

@NgModule({
  imports: [
    RouterModule.forChild([
      { path: '', title: 'LABELS.STAFF_CLINICIAN', component: StaffPartnerSearchComponent },
    ]),
  ],
})
export class StaffPartnerSearchPageModule {}
