import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { StaffPartnerSearchComponent } from './staff-partner-search-component';

@NgModule({
  imports: [RouterModule.forChild([{ path: '', component: StaffPartnerSearchComponent }])],
})
export class StaffPartnerSearchPageModule {}
