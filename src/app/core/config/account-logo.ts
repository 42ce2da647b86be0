import { environment } from '../../../environments/environment';

/** The logo that a clinic has given the platform, which anybody may load. */
export function accountLogoUrl(tenantId: number | string): string {
  // At its end only: the host's name may end in a "c" too.
  const accounts = environment.assetUrl.replace(/c\/$/, 'a/');
  return `${accounts}${tenantId}/img/account-logo-on-white-bg.png`;
}
