/*
 * Decides whether the link to the learning site is offered, and holds its address. `isShown`
 * combines the signed-in user, the tenant's settings and traces of the sign-in kept in web
 * storage; a single failed condition hides the link.
 */
import { Service, computed, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { signInFlags } from '../../core/constants/sign-in-flags';
import { storageKeys } from '../../core/constants/storage-keys';
import { isPresent } from '../../core/helpers/blank';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';

/** Staff whose organisation has a learning site may open it, if the site can know them. */
@Service()
export class TutorialAccess {
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);

  /** Address of the learning site, "" without one. */
  readonly link = computed(() => this.settings.getConfigValue(ConfigKeys.talentlmsUrl) ?? '');

  readonly isShown = computed(
    () =>
      !!this.shared.userData() &&
      this.settings.isEnableConfig(ConfigKeys.showTalentlmsTutorial) &&
      isPresent(this.link()) &&
      !this.settings.loggedUserIsPatient() &&
      this.isKnownToSite(),
  );

  /**
   * One of three signs is enough: an Okta sign-in, a single sign-on in this browser session, or a
   * configured `talentlmsIdpId`. Web storage is no signal, so a change there alone doesn't make
   * `isShown` compute again.
   */
  private isKnownToSite(): boolean {
    // The stored Okta entry counts only while the tenant has `enableIDM` switched on.
    const isSignedInByOkta =
      !!localStorage.getItem(storageKeys.oktaLogin) &&
      this.settings.isEnableConfig(ConfigKeys.enableIDM);
    return (
      isSignedInByOkta ||
      sessionStorage.getItem(signInFlags.isSSOLogin) === AppConstants.trueAsString ||
      isPresent(this.settings.getConfigValue(ConfigKeys.talentlmsIdpId))
    );
  }
}
