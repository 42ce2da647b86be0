import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { VisitFilterComponent } from './visit-filter-component';

const routes: Routes = [
  { path: '', title: 'TITLES.FILTER', component: VisitFilterComponent },
  {
    path: 'patient-filter',
    loadChildren: () =>
      import('../pickers/patient-picker-page-module').then((m) => m.PatientPickerPageModule),
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class VisitFilterPageModule {}
