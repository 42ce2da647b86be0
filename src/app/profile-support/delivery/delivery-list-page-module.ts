/*
 * Shows the list page at an empty path, which lets it inherit the parent route's parameters, type
 * included.
 */
import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { DeliveryListPage } from './delivery-list-page';

const routes: Routes = [
  { path: '', component: DeliveryListPage, data: { title: 'TITLES.DELIVERY_CENTER' } },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class DeliveryListPageModule {}
