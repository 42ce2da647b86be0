import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { SearchPatientsPage } from './search-patients-page';

const routes: Routes = [
  { path: '', component: SearchPatientsPage },
  { path: ':name', component: SearchPatientsPage },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class SearchPatientsPageModule {}
