import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { VisitFilterComponent } from './visit-filter-component';

const routes: Routes = [
  { path: '', title: 'TITLES.FILTER', component: VisitFilterComponent },
  {
    path: 'patient-filter',
    title: 'TITLES.PATIENTS',
    loadComponent: () =>
      import('../pickers/patient-picker-component').then((m) => m.PatientPickerComponent),
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class VisitFilterPageModule {}
