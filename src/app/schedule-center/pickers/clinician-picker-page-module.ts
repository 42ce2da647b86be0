import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { FilterComponent } from './clinician-picker-component';

@NgModule({
  imports: [
    RouterModule.forChild([{ path: '', title: 'TITLES.CLINICIAN', component: FilterComponent }]),
  ],
})
export class FilterPageModule {}
