import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { isSameId } from '../../core/helpers/ids';
import { mayActForSeveral } from '../../core/people/acts-for-several';
import type { UserData } from '../../core/state/user-data';

/** What a row depends on besides its own record: who looks at it, and what the clinic uses. */
export interface ListViewer {
  userId: unknown;
  tenantId: unknown;
  /** Unset for users of one organisation. */
  crossTenantId: unknown;
  isInPatientGroup: boolean;
  hasPatientRole: boolean;
  mayActForSeveral: boolean;
  privileges: readonly string[];
  isMultiSite: boolean;
  hasAdmissions: boolean;
  isCollaborative: boolean;
  /** Relatives are then contacts of a patient, not recipients in a patient's place. */
  hasAlternateContacts: boolean;
}

export function listViewer(user: UserData | undefined, privileges: readonly string[]): ListViewer {
  const isOn = (key: string): boolean => user?.config?.[key] === AppConstants.configTrue;
  return {
    userId: user?.userId,
    tenantId: user?.tenantId,
    crossTenantId: user?.crossTenantId,
    isInPatientGroup: isSameId(user?.group, AppConstants.patientGroupId),
    hasPatientRole: isSameId(user?.roleId, AppConstants.roleId.patient),
    mayActForSeveral: mayActForSeveral(user),
    privileges,
    isMultiSite: isOn(ConfigKeys.enableMultiSite),
    hasAdmissions: isOn(ConfigKeys.enableMultiAdmissions),
    isCollaborative: isOn(ConfigKeys.enableCollaborateEdit),
    hasAlternateContacts:
      user?.config?.[ConfigKeys.defaultPatientsWorkflow] === AppConstants.workflowAlternateContact,
  };
}
