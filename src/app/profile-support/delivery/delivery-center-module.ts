/*
 * Splits the delivery centre into parts that are loaded when first visited: its start page, the
 * details of a delivery and the lists by type. Fixed paths come before the open one.
 */
import { NgModule, inject } from '@angular/core';
import { CanActivateFn, Router, RouterModule, Routes } from '@angular/router';
import { deliveryKindOf } from './delivery-kinds';

const loadDetails = () =>
  import('./delivery-details-page-module').then((m) => m.DeliveryDetailsPageModule);

/**
 * Where `deliveryKindOf` finds nothing, the guard returns a URL instead of `true`, and the router
 * goes there without activating the list page.
 */
const isDeliveryType: CanActivateFn = ({ paramMap }) =>
  !!deliveryKindOf(paramMap.get('type')) || inject(Router).parseUrl('/not-found');

const routes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    loadChildren: () => import('./delivery-page-module').then((m) => m.DeliveryPageModule),
  },
  { path: 'delivery-details/:courierTicketNumber/:id', loadChildren: loadDetails },
  { path: 'delivery-details', loadChildren: loadDetails },
  // Last, since it would take the name above for its own.
  {
    path: ':type',
    canActivate: [isDeliveryType],
    data: { title: 'TITLES.DELIVERY_CENTER' },
    loadComponent: () => import('./delivery-list-page').then((m) => m.DeliveryListPage),
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class DeliveryCenterModule {}
