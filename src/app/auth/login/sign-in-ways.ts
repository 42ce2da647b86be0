import { Injector, Service, Type, inject } from '@angular/core';
import { Observable, from, map, tap } from 'rxjs';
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

  okta() {
    return this.load(import('./okta-sign-in').then((file) => file.OktaSignIn));
  }

  /** The page shows nothing else meanwhile, so a lost download leads back to the form. */
  private awaited<T>(way: Promise<Type<T>>): Observable<T> {
    const fail = () => this.form.fail('ERROR_MESSAGES.SIGN_IN_NOT_STARTED');
    return this.load(way).pipe(tap({ error: fail }));
  }

  private load<T>(way: Promise<Type<T>>): Observable<T> {
    return from(way).pipe(map((type) => this.injector.get(type)));
  }
}
