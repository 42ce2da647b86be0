import { Service } from '@angular/core';
import { SsoReturn } from '../../core/state/shared-events';

/** Signs in at the identity provider of the user's own organisation. */
@Service()
export class IdentityProviderSignIn {
  /** @param _appAuthLink the organisation's sign-in link, from the check of the mail domain */
  idpConfigFetch(_appAuthLink: string): void {}

  /** Takes up what the provider sent the user back with. */
  ssoLogin(_returned: Partial<SsoReturn>): void {}
}
