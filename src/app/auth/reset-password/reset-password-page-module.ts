/*
 * Maps the empty child path to the page for replacing a password and gives the route its title
 * key.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ResetPasswordPage } from './reset-password-page';

@NgModule({
  imports: [
    RouterModule.forChild([
      { path: '', component: ResetPasswordPage, data: { title: 'TITLES.RESET_PASSWORD' } },
    ]),
  ],
})
export class ResetPasswordPageModule {}
