/*
 * Gives the enrolment forms the clinic's settings and the current user's data. The computed
 * signals, some of them built by flag and isWorkflow, read the tenant's configuration when
 * evaluated, not when the service is made. allowsPrefilling, appName and clinic are plain calls
 * that read the values at that moment; clinic gathers what the requests of one submission share.
 */
import { Service, computed, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { isPresent } from '../../core/helpers/blank';
import { formatNow } from '../../core/helpers/dates';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import type { Clinic } from './requests';

/** The clinic's settings as the forms ask about them. They follow changes while a form is open. */
@Service()
export class EnrolmentSettings {
  private readonly tenant = inject(TenantSettings);

  /**
   * Read-only, so a form can watch the user data but not set it through this service.
   */
  readonly user = inject(SharedService).userData.asReadonly();
  readonly mySites = computed(() => this.user()?.mySites ?? []);
  readonly isMultiSite = this.flag(ConfigKeys.enableMultiSite);
  readonly isMRNFieldMandatory = this.flag(ConfigKeys.makeMrnFieldMandatoryInPatientInvite);
  /**
   * Both settings count: the mandatory setting has no effect while no code for staff ids is
   * configured.
   */
  readonly isStaffIdMandatory = computed(
    () =>
      isPresent(this.tenant.getConfigValue(ConfigKeys.esiCodeForStaffIdentity)) &&
      this.tenant.getConfigValue(ConfigKeys.makeStaffidFieldMandatoryInStaffInvitePage) ===
        AppConstants.mrnMandatoryValue,
  );

  /** A clinic may have neither workflow. */
  readonly hasAlternateContacts = this.isWorkflow(AppConstants.workflowAlternateContact);
  readonly hasCaregivers = this.isWorkflow(AppConstants.userCaregiver);
  /**
   * Falls to the caregiver even where a clinic has neither workflow, so it tells which kind of
   * contact, not whether there is one.
   */
  readonly contactKind = computed(() =>
    this.hasAlternateContacts() ? AppConstants.alternateContact : AppConstants.userCaregiver,
  );

  allowsPrefilling(key: string = ConfigKeys.allowPrefillingDuringPartialEnrollment): boolean {
    return this.tenant.getConfigValue(key) === AppConstants.allowPrefilling;
  }

  /** The app's name for somebody of these sites. */
  appName({ siteIds, homeSiteIds }: Partial<Record<'siteIds' | 'homeSiteIds', number[]>> = {}) {
    // Just the first home site is passed on; without an argument both values are undefined.
    return this.tenant.getAppName({ selectedHomeSite: homeSiteIds?.[0], selectedSites: siteIds });
  }

  /** What the requests of one submission are built from, besides the form. */
  clinic(): Clinic {
    // A missing or non-numeric code becomes 0 and not NaN.
    const code = (key: string) => Number(this.tenant.getConfigValue(key)) || 0;
    return {
      sites: this.mySites(),
      forcesPartial: this.tenant.isEnableConfig(ConfigKeys.enablePartialInviteInAutoEnrollment),
      hasAlternateContacts: this.hasAlternateContacts(),
      patientSystemId: code(ConfigKeys.esiCodeForPatientIdentity),
      staffSystemId: code(ConfigKeys.esiCodeForStaffIdentity),
      registrationToken: this.tenant.getConfigValue(ConfigKeys.token) ?? '',
      now: formatNow(AppConstants.dateFormat.ymdhms),
    };
  }

  private flag(key: string) {
    return computed(() => this.tenant.isEnableConfig(key));
  }

  private isWorkflow(name: string) {
    return computed(() => this.tenant.getConfigValue(ConfigKeys.defaultPatientsWorkflow) === name);
  }
}
