/*
 * Shows the page with the two delivery tiles at whatever path the parent route loads this module
 * under.
 */
import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { DeliveryPage } from './delivery-page';

const routes: Routes = [
  { path: '', component: DeliveryPage, data: { title: 'MENU.DELIVERY_CENTER' } },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class DeliveryPageModule {}
