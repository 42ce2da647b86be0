/*
 * Combines the user record, the tenant's switches and the held privileges into yes-or-no answers
 * for the user interface. Nothing is cached here: the sources are read again on each call, so an
 * answer fits the state at that moment.
 */
import { Service, inject } from '@angular/core';
import { ConfigKeys } from '../constants/config-keys';
import { Privileges } from '../constants/privileges';
import { isPresent } from '../helpers/blank';
import { SharedService } from '../state/shared-service';
import { TenantSettings } from '../state/tenant-settings';
import { PermissionStore } from './permission-store';

/** Answers what the signed-in user may do. */
@Service()
export class PermissionService {
  private readonly shared = inject(SharedService);
  private readonly settings = inject(TenantSettings);
  private readonly store = inject(PermissionStore);

  /** Takes a `Privileges` value. */
  userHasPermission(name: string): boolean {
    return this.store.hasAny(name);
  }

  /** Patients start chats with clinicians only. */
  showNewMessage(): boolean {
    // One privilege of the list is enough for staff. A patient who holds just chatWithPatients
    // gets false, as that name is not looked for in their case.
    const { chatWithClinician, chatWithPatients, chatWithMessageGroups } = Privileges;
    return (
      isPresent(this.shared.userData()?.tenantId) &&
      this.settings.isEnableConfig(ConfigKeys.enableMsgCenter) &&
      this.store.hasAny(
        this.settings.loggedUserIsPatient()
          ? chatWithClinician
          : [chatWithClinician, chatWithPatients, chatWithMessageGroups],
      )
    );
  }

  /**
   * Needs both the switch and a filled field; an empty text or an empty object in nursing_agencies
   * counts as blank.
   */
  isNursingAgencyUser(): boolean {
    return (
      this.settings.isEnableConfig(ConfigKeys.enableNursingAgencies) &&
      isPresent(this.shared.userData()?.nursing_agencies)
    );
  }
}
