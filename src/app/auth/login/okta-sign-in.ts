import { Service } from '@angular/core';

/**
 * Signs in through the identity widget, which then supplies the fields for user name and password.
 * It follows `LoginForm`: what the widget shows, and what was typed into it.
 */
@Service()
export class OktaSignIn {
  /** Draws the widget into the page's element with the id "sign-in-widget". */
  initOktaWidget(): void {}

  clickOktaSignin(): void {}

  /** Draws it anew at the user-name step. */
  renderOktaSignInWidget(): void {}

  /** Opens the widget's own password recovery. */
  customizeForgotPassword(): void {}
}
