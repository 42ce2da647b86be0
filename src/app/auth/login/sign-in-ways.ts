import { Injector, Service, inject } from '@angular/core';

/**
 * The ways to sign in beside the password. Few people take each, so each loads when it is asked for;
 * all of them end in `SignInCompletion`.
 */
@Service()
export class SignInWays {
  private readonly injector = inject(Injector);

  async partnerLaunch() {
    return this.injector.get((await import('./partner-launch')).PartnerLaunch);
  }

  async identityProvider() {
    return this.injector.get((await import('./identity-provider-sign-in')).IdentityProviderSignIn);
  }

  async learningPlatform() {
    return this.injector.get((await import('./learning-platform-sign-in')).LearningPlatformSignIn);
  }

  async okta() {
    return this.injector.get((await import('./okta-sign-in')).OktaSignIn);
  }

  async biometric() {
    return this.injector.get((await import('./biometric-sign-in')).BiometricSignIn);
  }
}
