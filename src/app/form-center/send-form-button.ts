/*
 * Builds the send button and carries out its tap. Patients get a new-chat button, everybody else a
 * form button whose label depends on the worklist and which is set up with the privilege to fill
 * structured forms. A tap leads either to the page that asks for a flow or straight to the form
 * list, and hands the worklist on in the navigation state.
 */
import { Service, inject } from '@angular/core';
import { AppConstants } from '../core/constants/app-constants';
import { ConfigKeys } from '../core/constants/config-keys';
import { Privileges } from '../core/constants/privileges';
import { RoutePaths } from '../core/constants/route-paths';
import { PermissionService } from '../core/permissions/permission-service';
import { TenantSettings } from '../core/state/tenant-settings';
import { CommonService } from '../core/ui/common-service';
import { NavController } from '../core/ui/nav-controller';
import type { ActionButtonConfig } from '../shared-ui/action-button/action-button-component';

/** The action under the form center's tiles and worklists. `formType` is the worklist, if any. */
@Service()
export class SendFormButton {
  private readonly common = inject(CommonService);
  private readonly navigation = inject(NavController);
  private readonly permissions = inject(PermissionService);
  private readonly settings = inject(TenantSettings);

  /** In a computed it follows the user's privileges. */
  config(formType?: string): ActionButtonConfig {
    if (this.settings.loggedUserIsPatient()) return { type: 'new-chat' };
    const isOffline = formType === AppConstants.formTypes.offline;
    return this.common.setActionButton(
      isOffline ? 'BUTTONS.DOWNLOAD_FORMS' : 'BUTTONS.SEND_FORMS',
      'send-forms.png',
      this.permissions.userHasPermission(Privileges.fillStructuredForms),
    );
  }

  doAction(formType?: string): void {
    // The question comes up only when patient-driven flow is enabled and multi-admissions are not;
    // otherwise the form list opens directly.
    const asksForFlow =
      this.settings.isEnableConfig(ConfigKeys.enablePatientDrievenFlowForms) &&
      !this.settings.isMultiAdmissionsEnabled;
    // An empty formType is left out of the state altogether. FormFlowPage takes forceRefresh as
    // the sign of a fresh entry, so it then drops the worklist it remembered.
    void this.navigation.navigateForward(asksForFlow ? RoutePaths.formFlow : RoutePaths.sendForms, {
      state: { ...(formType && { formType }), forceRefresh: true },
    });
  }
}
