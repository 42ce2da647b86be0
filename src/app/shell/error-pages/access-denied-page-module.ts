/*
 * Binds the access-denied page to the empty child path, so the parent route's address opens it
 * directly.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { AccessDeniedPage } from './access-denied-page';

@NgModule({
  imports: [
    RouterModule.forChild([
      { path: '', component: AccessDeniedPage, data: { title: 'TITLES.ACCESS_DENIED' } },
    ]),
  ],
})
export class AccessDeniedPageModule {}
