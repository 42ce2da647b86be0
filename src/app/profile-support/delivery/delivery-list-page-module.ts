import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { DeliveryTypesPage } from './delivery-list-page';

const routes: Routes = [
  { path: '', component: DeliveryTypesPage, data: { title: 'TITLES.DELIVERY_CENTER' } },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class DeliveryTypesPageModule {}
