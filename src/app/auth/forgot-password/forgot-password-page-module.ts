/*
 * Routes the module's empty path to the forgot-password page and gives it a translation key as
 * title.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ForgotPasswordPage } from './forgot-password-page';

@NgModule({
  imports: [
    RouterModule.forChild([
      { path: '', component: ForgotPasswordPage, data: { title: 'TITLES.FORGOT_PASSWORD' } },
    ]),
  ],
})
export class ForgotPasswordPageModule {}
