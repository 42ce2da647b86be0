/*
 * Uses an empty path, so that the page inherits the ticket number and id from the route above it.
 */
import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { DeliveryDetailsPage } from './delivery-details-page';

const routes: Routes = [
  { path: '', component: DeliveryDetailsPage, data: { title: 'TITLES.DELIVERY_DETAILS' } },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class DeliveryDetailsPageModule {}
