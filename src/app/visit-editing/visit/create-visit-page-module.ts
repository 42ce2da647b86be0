import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { CreateVisitPage } from './create-visit-page';

const routes: Routes = [
  { path: '', component: CreateVisitPage },
  { path: ':visitKey', component: CreateVisitPage },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class CreateVisitPageModule {}
