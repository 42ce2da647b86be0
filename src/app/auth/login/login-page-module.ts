import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { LoginPage } from './login-page';

@NgModule({
  imports: [
    RouterModule.forChild([
      { path: '', component: LoginPage, data: { title: 'TITLES.LOGIN' } },
      // The identity service returns here. What it sends along is the login page's to judge.
      { path: 'callback', pathMatch: 'full', redirectTo: '' },
    ]),
  ],
})
export class LoginPageModule {}
