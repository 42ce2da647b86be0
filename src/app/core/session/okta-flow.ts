import { environment } from '../../../environments/environment';
import { AppIdentity } from '../config/app-identity';
import { oktaEnabledConfig } from '../config/theme-features';
import { storageKeys } from '../constants/storage-keys';

/** Whether this edition of the app, at these servers, signs people in at the identity service. */
export const hasOktaFlow: boolean =
  environment.oktaFlow && oktaEnabledConfig.enabledApps.includes(AppIdentity.theme);

export function forgetOktaSession(): void {
  const { oktaLogin, oktaTokenExpiry, oktaTokenStorage } = storageKeys;
  for (const key of [oktaTokenStorage, oktaLogin, oktaTokenExpiry]) localStorage.removeItem(key);
}
