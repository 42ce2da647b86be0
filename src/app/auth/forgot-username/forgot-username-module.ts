/*
 * Routes the module's empty path to the forgot-username page and gives it a translation key as
 * title.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ForgotUsernameComponent } from './forgot-username-component';

@NgModule({
  imports: [
    RouterModule.forChild([
      { path: '', component: ForgotUsernameComponent, data: { title: 'LABELS.FORGOT_USERNAME' } },
    ]),
  ],
})
export class ForgotUsernameModule {}
