/*
 * Puts the alternate contact list at the empty child path, so the route that loads this module
 * decides its address.
 */
import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { AlternateContactListPage } from './alternate-contact-list-page';

const routes: Routes = [
  { path: '', title: 'TITLES.ALTERNATE_CONTACTS', component: AlternateContactListPage },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class AlternateContactListPageModule {}
