/*
 * Registers ManagePage as the one child route, shown under the path that loads this module.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ManagePage } from './manage-page';

@NgModule({
  imports: [
    RouterModule.forChild([
      { path: '', title: 'TITLES.STAFF_AVAIL_MANAGE', component: ManagePage },
    ]),
  ],
})
export class ManagePageModule {}
