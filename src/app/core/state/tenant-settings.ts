import { Service, inject } from '@angular/core';
import { AppIdentity } from '../config/app-identity';
import { StartConstants } from '../constants/start-constants';
import { StartConfigKeys } from '../constants/start-config-keys';
import { storageKeys } from '../constants/storage-keys';
import { PlatformInfo } from '../device/platform-info';
import { isPresent } from '../helpers/blank';
import { SharedService } from './shared-service';

type SiteId = number | string | null | undefined;

/**
 * What the signed-in user's organisation has switched on, and what kind of user this is. Answers
 * follow the user record: called in a template or a computed, they change with it.
 */
@Service()
export class TenantSettings {
  private readonly shared = inject(SharedService);
  private readonly platform = inject(PlatformInfo);

  /** Takes a `ConfigKeys` value; a setting that the organisation lacks is off. */
  isEnableConfig(key: string): boolean {
    return this.getConfigValue(key) === StartConstants.configTrue;
  }

  getConfigValue(key: string): string | undefined {
    return this.shared.userData()?.config?.[key] ?? undefined;
  }

  /** The setting of the user's own site, which many organisations leave out. */
  getSiteConfigValue(key: string): string | undefined {
    return this.shared.userData()?.siteConfigs?.[key] ?? undefined;
  }

  getSiteTenantConfigValue(key: string): string | undefined {
    const ofSite = this.getSiteConfigValue(key);
    return isPresent(ofSite) ? ofSite : this.getConfigValue(key);
  }

  /** Chats, forms and documents then belong to one admission of a patient. */
  get isMultiAdmissionsEnabled(): boolean {
    return this.isEnableConfig(StartConfigKeys.enableMultiAdmissions);
  }

  /** Patients see their own admissions; staff find them with the patient. */
  get showAdmissionTabInProfile(): boolean {
    return this.isMultiAdmissionsEnabled && this.loggedUserIsPatient();
  }

  /**
   * Staff fill forms without a network on the phone only, where the encrypted store is. The form
   * center's own switch does not count: forms already on the phone must stay within reach.
   */
  isOfflineFormsEnabled(): boolean {
    const user = this.shared.userData();
    return this.platform.isNative && !!user && !user.appLessSession && !this.loggedUserIsPatient();
  }

  /** Lists then let their user choose among sites. */
  get hasSeveralSites(): boolean {
    const siteCount = this.shared.userData()?.mySites?.length ?? 0;
    return siteCount > 1 && this.isEnableConfig(StartConfigKeys.enableMultiSite);
  }

  /** The sites that the user may filter by, as records that the caller may mark. */
  getSites(): { id: number; name: string }[] {
    return (this.shared.userData()?.mySites ?? []).map(({ id, name = '' }) => ({ id, name }));
  }

  getSiteAppName(siteId: SiteId): string | undefined {
    const site = this.shared.userData()?.mySites?.find(({ id }) => String(id) === String(siteId));
    return site?.app_name || undefined;
  }

  /**
   * The name under which the people of the chosen sites know the app. Several sites have none in
   * common; `selectedHomeSite` then decides, or the organisation.
   */
  getAppName(selection: { selectedHomeSite?: SiteId; selectedSites?: readonly SiteId[] }): string {
    const { selectedHomeSite, selectedSites = [] } = selection;
    const [onlySite] = selectedSites.length === 1 ? selectedSites : [];
    const ofTenant = this.isEnableConfig(StartConfigKeys.enableSupportWidgetBranding)
      ? this.getConfigValue('app_name')
      : undefined;
    const names = [this.getSiteAppName(selectedHomeSite), this.getSiteAppName(onlySite), ofTenant];
    return names.find(isPresent) ?? AppIdentity.name;
  }

  /** The translation key by which screens name sites. */
  getSiteLabelBasedOnMultiAdmission(kind: 'SITE' | 'SITES'): string {
    const labels = this.isMultiAdmissionsEnabled
      ? { SITE: 'LABELS.ADMISSION_SITE', SITES: 'LABELS.ADMISSION_SITES' }
      : { SITE: 'LABELS.SITE', SITES: 'LABELS.SITES' };
    return labels[kind];
  }

  loggedUserIsPatient(): boolean {
    return this.isInGroup(StartConstants.patientGroupId);
  }

  loggedUserIsPartner(): boolean {
    return this.isInGroup(StartConstants.partnerGroupId);
  }

  /** A link signed a patient in to the home page of links. */
  isAppLessHomeLoggedIn(): boolean {
    return sessionStorage.getItem(storageKeys.appLessHomeLoggedIn) === StartConstants.trueAsString;
  }

  /** Goes by the record that is held, not by a stored token, which may be worth nothing. */
  isUserLoggedIn(): boolean {
    return isPresent(this.shared.userData()?.authenticationToken);
  }

  private isInGroup(group: number): boolean {
    const ofUser = this.shared.userData()?.group;
    return isPresent(ofUser) && Number(ofUser) === group;
  }
}
