import { Injector, Service, Type, inject } from '@angular/core';
import { LoginForm } from './login-form';

/**
 * The ways to sign in beside the password. Few people take each, so each loads when it is asked for;
 * all of them end in `SignInCompletion`.
 */
@Service()
export class SignInWays {
  private readonly form = inject(LoginForm);
  private readonly injector = inject(Injector);

  partnerLaunch() {
    return this.awaited(import('./partner-launch').then((file) => file.PartnerLaunch));
  }

  identityProvider() {
    return this.awaited(
      import('./identity-provider-sign-in').then((file) => file.IdentityProviderSignIn),
    );
  }

  learningPlatform() {
    return this.awaited(
      import('./learning-platform-sign-in').then((file) => file.LearningPlatformSignIn),
    );
  }

  async okta() {
    return this.injector.get((await import('./okta-sign-in')).OktaSignIn);
  }

  /** The page shows nothing else meanwhile, so a lost download leads back to the form. */
  private async awaited<T>(way: Promise<Type<T>>): Promise<T> {
    try {
      return this.injector.get(await way);
    } catch (error) {
      this.form.fail('ERROR_MESSAGES.SIGN_IN_NOT_STARTED');
      throw error;
    }
  }
}
